// The player's card: his portrait before his flag, and how he stands.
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
#include "features/profile/ProfileModules.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/flow/MapLeader.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct Figure {
  const char *name, *icon;
  int64_t (*value)();
};
const GameData& Data() { return GameData::Instance(); }
constexpr Figure lordFigures[] = {
    {"setting003", "army", [] { return TheMapLeader().TellPlayer().power; }},
    {"setting004", "map",
     [] {
       const MapCityData* city = Data().MapSceneData->MainCityData;
       return int64_t{TheMapLeader().TellPlayer().lands.value_or(city ? city->LandCount() : 0)};
     }},
    {"setting005", "castle", [] { return int64_t{Data().MapSelfData->GetSelfCityCount()}; }}};
constexpr Figure forces[] = {
    {"英雄", "hero", [] { return int64_t{Data().HeroData->GetSelfHeroCount()}; }},
    {"uiArmySelectionTitle", "march",
     [] { return static_cast<int64_t>(Data().ArmyData->GetArmyVMList().size()); }},
    {"士兵", "soldier", [] { return int64_t{Data().SoldierData->GetAllSoldierCount()}; }},
    {"伤兵", "potion", [] { return int64_t{Data().SoldierData->GetAllWoundSoldierCount()}; }}};

struct FigureParts {
  Ref<SpriteWidget> icon;
  Ref<Label> nameLbl, valueLbl;
};
class ItemData : public RowOf<FigureParts, Figure> {
  void Show(Figure& figure) override {
    icon->SetSpriteName(figure.icon);
    nameLbl->SetText(LocalizationManager::GetContent(figure.name));
    valueLbl->SetText(ResourceUtils::GetResourceShowStr(figure.value()));
  }
};

struct PlayerDetailParts {
  Ref<SpriteWidget> headTexture, flag;
  Ref<Label> titleLabel, allianceName, landCountLabel, infoTitle, stateTitle;
  Ref<Object> changeHeadTexture, renameBtn;
  Ref<UITextImageComponent> settingBtn;
  RowsOf<ItemData> PlayerDetailInfo, PlayerDetailState;
};

class PlayerDetailPanel : public UIPanel<PanelID::PlayerDetail, WindowOf<PlayerDetailParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleLabel, "个人信息"},
              {window->infoTitle, "setting006"},
              {window->stateTitle, "兵力"},
              {window->settingBtn->label, "设置"}});
  }
  void AddEvent() override {
    const std::pair<Object*, int32_t> ways[] = {{&window->flag->object, PanelID::PlayerFlag},
                                                {window->changeHeadTexture, PanelID::ChangeAvator},
                                                {window->renameBtn, PanelID::ChangeName},
                                                {&window->settingBtn->object, PanelID::PlayerSetting}};
    for (const auto& [button, panel] : ways)
      OnClick(Ref(button), [this, panel = panel] { OpenOtherPanel(panel); });
    OnMessage<GcChangePlayerInfo>(&PlayerDetailPanel::ShowLord);
  }
  void UpdatePanelData() override {
    ShowLord();
    window->PlayerDetailInfo.Show(lordFigures);
    window->PlayerDetailState.Show(forces);
  }
  void ShowLord() {
    const LordInfoGameData& lord = *Data().LordInfoData;
    window->headTexture->SetSpriteName(lord.Head());
    window->flag->SetSpriteName(lord.Country());
    window->allianceName->SetText(lord.Name());
    window->landCountLabel->SetText(Format("Lv. {0}", {lord.Level()}));
  }
};

}  // namespace

ProcessorList PlayerDetailModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<PlayerDetailPanel>>()),
             MakeLordChangesProcessor());
}

}  // namespace HotFix_Project
