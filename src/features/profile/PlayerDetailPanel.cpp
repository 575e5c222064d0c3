// The player's card: his portrait before his flag, and how he stands.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/profile/LordInfoGameData.h"
#include "features/profile/PanelID.h"
#include "features/profile/ProfileModules.h"
#include "features/resources/PropertyGameData.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapLeader.h"
#include "model/GameData.h"
#include "net/ServerConfig.h"
#include "schema/messages/player.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// One row of the card: text key, sprite and the function that works out its value. The function is
// a plain pointer, so the lambdas in the tables may capture nothing.
struct Figure {
  const char *name, *icon;
  std::string (*value)();
};
const GameData& Data() { return GameData::Instance(); }
std::string Short(int64_t number) { return ResourceUtils::GetResourceShowStr(number); }
// Takes a share, not a number of percent, and rounds to whole ones: 0.256 becomes "26%".
std::string Percent(double share) { return ToText(int64_t{std::llround(share * 100)}) + "%"; }
std::string Bonus(int32_t property) {
  return "+" + Percent(Data().PropertyData->GetSpecificPlayerData(property));
}
int64_t Soldiers() { return Data().SoldierData->GetAllSoldierCount(); }
int64_t Wounded() { return Data().SoldierData->GetAllWoundSoldierCount(); }

// The rows appear in the order of this table, and the same holds for forces below.
constexpr Figure lordFigures[] = {
    {"setting018", "tower", [] { return ToText(TheServerConfig().SERVER_ID); }},
    {"setting003", "army", [] { return Short(TheMapLeader().TellPlayer().power); }},
    {"setting004", "map",
     [] {
       // There may be no main city, which then counts as no land.
       const MapCityData* city = Data().MapSceneData->MainCityData;
       return Short(TheMapLeader().TellPlayer().Conquests(city ? city->LandCount() : 0));
     }},
    {"setting005", "castle", [] { return Short(Data().MapSelfData->GetSelfCityCount()); }}};
// The two bonuses are shares and are shown as percent, while beds is a plain number, brought into
// the range of int64_t before it is shortened.
constexpr int32_t attackBonus = 10060, defenceBonus = 10061, beds = 11000;  // of the player's properties
constexpr Figure forces[] = {
    {"setting007", "heart",
     [] {
       // The healthy part of all soldiers: 300 healthy and 100 wounded give "75%". Without any
       // soldiers the share is set to 1, so the row says "100%" and nothing is divided by zero.
       const int64_t all = Soldiers() + Wounded();
       return Percent(all > 0 ? static_cast<double>(Soldiers()) / static_cast<double>(all) : 1);
     }},
    {"setting008", "hero", [] { return Short(Data().HeroData->GetSelfHeroCount()); }},
    {"setting009", "flag", [] { return Short(std::ssize(Data().ArmyData->GetArmyVMList())); }},
    {"setting010", "soldier", [] { return Short(Soldiers()); }},
    {"setting011", "march",
     [] {
       // Adds up the soldiers of the armies whose work state is other than NONE. A missing state
       // is read as 0.
       int64_t away = 0;
       for (const ArmyViewModelPtr& army : Data().ArmyData->GetArmyVMList())
         if (army->ArmyData->state.value_or(0) != static_cast<int32_t>(ArmyConfig::ArmyWorkState::NONE))
           away += ArmyGameData::CountSoldiers(army);
       return Short(away);
     }},
    {"setting034", "potion", [] { return Short(Wounded()); }},
    {"setting012", "sword", [] { return Bonus(attackBonus); }},
    {"setting013", "shield", [] { return Bonus(defenceBonus); }},
    {"setting033", "house",
     [] { return Short(SaturateToInt64(Data().PropertyData->GetSpecificPlayerData(beds))); }}};

struct FigureParts {
  Ref<SpriteWidget> icon;
  Ref<Label> nameLbl, valueLbl;
};
class ItemData : public RowOf<FigureParts, Figure> {
  void Show(Figure& figure) override {
    icon->SetSpriteName(figure.icon);
    nameLbl->SetText(LocalizationManager::GetContent(figure.name));
    // The value is worked out whenever the row is shown, so the tables themselves never grow old.
    valueLbl->SetText(figure.value());
  }
};

struct PlayerDetailParts {
  Ref<SpriteWidget> headTexture, flag;
  Ref<Label> titleLabel, allianceName, landCountLabel, infoTitle, stateTitle;
  Ref<Object> changeHeadTexture, renameBtn;
  Ref<UITextImageComponent> settingBtn;
  RowsOf<ItemData> PlayerDetailInfo, PlayerDetailState;
  Ref<Object> infoShow, stateShow;  // a touch folds what is below
  Ref<SpriteWidget> infoFold, stateFold;
};

// The card hides the resource display while it is open and brings it back on closing. Its upper
// part comes from ShowLord, its two lists from the tables of figures, and its buttons lead to the
// other profile windows.
class PlayerDetailPanel : public UIPanel<PanelID::PlayerDetail, WindowOf<PlayerDetailParts>> {
 public:
  void Close() override {
    // Has to be read before the base class closes the panel. A Close on a panel that was not open
    // then sends no event, and the display stays as others have set it.
    const bool hidResources = isOpen;
    UIPanel::Close();
    if (hidResources) GameFrame::DispatchEvent(ME_ResourceControl{.isShow = true});
  }

 private:
  void InitLanguage() override {
    SetTexts({{window->titleLabel, "个人信息"},
              {window->infoTitle, "setting006"},
              {window->stateTitle, "public2146"},
              {window->settingBtn->label, "设置"}});
  }
  void AddEvent() override {
    const std::pair<Object*, int32_t> ways[] = {{&window->flag->object, PanelID::PlayerFlag},
                                                {window->changeHeadTexture, PanelID::ChangeAvator},
                                                {window->renameBtn, PanelID::ChangeName},
                                                {&window->settingBtn->object, PanelID::PlayerSetting}};
    // The lambda takes its own copy of the panel's number, because the array is gone by the time
    // of a click.
    for (const auto& [button, panel] : ways)
      OnClick(Ref(button), [this, panel = panel] { OpenOtherPanel(panel); });
    // The assignment inside the call flips one list and passes its new state on, while the other
    // keeps its own.
    OnClick(window->infoShow, [this] { Fold(infoOpen = !infoOpen, stateOpen); });
    OnClick(window->stateShow, [this] { Fold(infoOpen, stateOpen = !stateOpen); });
    // A changed name, flag or portrait redraws only the upper part; the figures below stay as they
    // were.
    OnMessage<GcChangePlayerInfo>(&PlayerDetailPanel::ShowLord);
  }
  void UpdatePanelData() override {
    // The counterpart is in Close, which sends the same event with true.
    GameFrame::DispatchEvent(ME_ResourceControl{.isShow = false});
    ShowLord();
    window->PlayerDetailInfo.Show(lordFigures);
    window->PlayerDetailState.Show(forces);
    // Filling the lists does not settle whether they are folded, so the state left by the last
    // touch is applied again.
    Fold(infoOpen, stateOpen);
  }
  // Sets both lists each time, whichever was touched, so that rows and arrow always agree. An open
  // list has its arrow flipped vertically, a folded one horizontally.
  void Fold(bool showsInfo, bool showsState) {
    for (const auto& [rows, arrow, isShown] :
         {std::tuple{&window->PlayerDetailInfo->object, window->infoFold.Get(), showsInfo},
          {&window->PlayerDetailState->object, window->stateFold.Get(), showsState}}) {
      rows->SetActive(isShown);
      arrow->SetFlip(isShown ? PictureWidget::Flip::Vertically : PictureWidget::Flip::Horizontally);
    }
  }
  void ShowLord() {
    const LordInfoGameData& lord = *Data().LordInfoData;
    window->headTexture->SetSpriteName(lord.Head());
    window->flag->SetSpriteName(lord.Country());
    // Despite the labels' names, the first takes the player's own name and the next one his level.
    window->allianceName->SetText(lord.Name());
    window->landCountLabel->SetText(ToText(lord.Level()));
  }

  bool infoOpen = true, stateOpen = true;  // also the next time
};

}  // namespace

// The second processor holds the small windows for flag, portrait and name that the card's buttons
// open, so the two belong in the same module.
ProcessorList PlayerDetailModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<PlayerDetailPanel>>()),
             MakeLordChangesProcessor());
}

}  // namespace HotFix_Project
