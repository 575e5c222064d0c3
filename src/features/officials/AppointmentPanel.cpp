// Chooses who holds a post: the player's heroes in a list, and the chosen one in the hall.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroCells.h"
#include "features/heroes/HeroUtils.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/StarRow.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaProperty;
using FunctionType = CommonOfficial::OfficialFunctionType;

namespace {

// The parts for the post are hidden until ShowHero finds that somebody holds it.
struct AppointmentParts {
  Ref<Label> topInfoLbl;
  RowsOf<HeroIconDataWindow> dataGrid;
  // The chosen one, as he stands in the hall
  Ref<Object> currHero;
  Ref<Label> currHeroName, currHeroLvLbl, staminaLbl;
  // and at this post
  Ref<Object> topHero;
  Ref<SpriteWidget> currHeroAvatar, avatarQuality;
  Ref<StarRow> currHeroStars;
  Ref<Label> currHeroNameLbl, currStaminaLbl, currHeroPropertyLbl;
  Ref<UITextImageComponent> confirmBtn;
};

// ShowHeroes builds the list and settles who is chosen, and ShowHero draws that one. A tap changes
// the choice and draws again, and Appoint sends it to the server.
class OfficialAppointmentSubPanel
    : public UISubPanel<PanelID::OfficialAppointmentSubPanel, WindowOf<AppointmentParts>> {
  void InitLanguage() override { SetTexts({{window->confirmBtn->label, "public001"}}); }
  void AddEvent() override {
    OnClick(window->confirmBtn, &OfficialAppointmentSubPanel::Appoint);
    OnRow(window->dataGrid, &OfficialAppointmentSubPanel::OnHeroTapped);
    OnEvent(window->dataGrid, &UIGridListComponent::OnItemEventAction,
            &OfficialAppointmentSubPanel::OnHeroPressed);
  }

  void UpdatePanelData() override {
    const auto* opened = OpenData<OfficialPanelOpenData>();
    // Opened without data, the panel has no post.
    post = opened ? opened->OfficialTypeID : FunctionType::None;
    window->topInfoLbl->SetText(
        LocalizationManager::GetContent("{0}-{1}", LocalizationManager::GetContent("officialBtnAppoint"),
                                        OfficialViewUtils::GetOfficialString(post)));
    // A new opening forgets the earlier choice, so the post's holder comes first again. A renewed
    // login skips this and thereby keeps the choice.
    chosen = nullptr;
    ShowHeroes();
  }
  void OnLoggedInAgain() override { ShowHeroes(); }

  // Whoever is chosen stays so, else it is who holds the post, or the first one.
  void ShowHeroes() {
    // From a hero's id to his post. A hero who isn't in it gets 0, which stands for no post.
    const auto posts = GameData::Instance().OfficialData->GetAppointedHeros(false);
    auto postOf = [&](const HeroViewModelPtr& hero) {
      return posts.contains(hero->Id) ? posts.at(hero->Id) : 0;
    };
    const auto thisOne = static_cast<int32_t>(post);
    auto heroes = GameData::Instance().HeroData->GetHeroList();
    // Marks those who serve at another post. When post 5 is being filled, the holder of post 3 is
    // marked, but neither the holder of 5 nor a hero without a post. The marks are written before
    // sorting, so the comparer sees the current ones.
    for (const HeroViewModelPtr& hero : heroes)
      hero->IsAppointed = postOf(hero) != 0 && postOf(hero) != thisOne;
    std::ranges::stable_sort(heroes, HeroViewModelOfficialComparer());
    window->dataGrid.Show(heroes);

    // Looks by id and not by pointer, since the chosen hero may be a copy made at a tap, and picks
    // up the list's own entry with its fresh mark.
    auto first = std::ranges::find(heroes, chosen ? chosen->Id : "", &HeroViewModel::Id);
    if (first == heroes.end()) first = std::ranges::find(heroes, thisOne, postOf);
    if (first == heroes.end()) first = heroes.begin();
    // Null when the player has no heroes; then nobody stands in the hall and ShowHero, which needs
    // a chosen one, isn't called.
    chosen = first == heroes.end() ? nullptr : *first;
    window->currHero->SetActive(chosen != nullptr);
    // Hidden first, because ShowHero can show it but never hides it.
    window->topHero->SetActive(false);
    if (!chosen) return;
    // The index counts in the sorted list, the same one the grid has just been given.
    window->dataGrid->SetSelectIndex(static_cast<int32_t>(first - heroes.begin()));
    ShowHero();
  }

  // The mark goes at once. Only a tap chooses another one.
  void OnHeroPressed(IItemData&, int32_t event, const std::any&) {
    if (event == ItemDataConst::ITEM_EVENT_PRESS)
      window->dataGrid->SetSelectIndex(UIGridListComponent::NONE_SELECT_ITEM);
  }
  void OnHeroTapped(HeroViewModel& hero, Object&) {
    // Keeps a copy of the row's hero. Its mark stays as it was at the tap until ShowHeroes finds
    // him in the list again.
    chosen = std::make_shared<HeroViewModel>(hero);
    ShowHero();
  }
  // Who serves elsewhere may come all the same: the server decides.
  void ShowHero() {
    window->confirmBtn->SetImageDisable(chosen->IsAppointed);
    OfficaleRoomUtils::LoadOfficial3DModel(chosen->Id);
    const auto* meta = chosen->Meta();
    // The model and the button need no record, but the texts do. Without one they stay as they
    // were.
    if (!meta) return;
    window->currHeroName->SetText(LocalizationManager::GetContent(meta->name));
    window->currHeroLvLbl->SetText(Format("Lv. {0}", {chosen->Level}));
    window->staminaLbl->SetText(ToText(chosen->BaseStamina));

    const OfficialGameData& officials = *GameData::Instance().OfficialData;
    // A vacant post ends here. The officer's stamina is read through a pointer further down
    // without another check, so this has to stay before it.
    if (!officials.SpecificOfficialHasHero(post)) return;
    window->topHero->SetActive(true);
    window->currHeroAvatar->SetSpriteName(meta->icon);
    window->avatarQuality->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
    window->currHeroStars->Show(chosen->Quality());
    window->currHeroNameLbl->SetText(LocalizationManager::GetContent(meta->name));
    window->currStaminaLbl->SetText(
        ToText(officials.GetOfficerInfoByOfficialType(post)->stamina.value_or(0)));
    window->currHeroPropertyLbl->SetText(GetBuildingSkills());
  }
  // What he brings to a post beside his own attributes.
  std::string GetBuildingSkills() const {
    std::string skills;
    if (!chosen->PropData) return skills;
    for (const auto& [id, value] : chosen->PropData->datas) {
      const auto* property = MetaProperty::Get(id);
      // Leaves out ids without a record and the normal properties, which are his own attributes.
      if (!property || OfficialViewUtils::IsNormalProperty(id)) continue;
      const bool isShare = property->ShowType() == MetaProperty::PropertyShowTypeEnum::Percent;
      // The line break goes before each entry but the first, so the text neither starts nor ends
      // with an empty line. Each pattern has a form for gains and one for losses, so that the sign
      // is written in both cases.
      skills += Format(skills.empty() ? "{0}{1}" : "\n{0}{1}",
                       {property->Desc(), FormatNumber(value, isShare ? "+0.##%;-0.##%" : "+0.##;-0.##")});
    }
    return skills;
  }

  void Appoint() {
    if (!chosen) return NoticeUtils::Tell("officialTextnew");
    // Asks the current officials, while the mark may date from the last time the list was built.
    const bool serves = GameData::Instance().OfficialData->GetOfficerInfoByHeroId(chosen->Id) != nullptr;
    // This notice doesn't stop anything: the request below is sent in either case.
    if (chosen->IsAppointed && !serves) NoticeUtils::Tell("troopToastOther");
    // Nothing is changed on this side; the post and the list stay as they are when the request
    // goes out.
    NetManager::Instance().SendOrTell(
        CgOfficialAppoint{.officialId = static_cast<int32_t>(post), .heroId = chosen->Id});
  }

  FunctionType post = FunctionType::None;
  // Null before the first ShowHeroes and while there are no heroes, which is why Appoint checks
  // it.
  HeroViewModelPtr chosen;
};

}  // namespace

std::unique_ptr<Processor> MakeAppointmentProcessor() {
  return std::make_unique<UIProcessor<OfficialAppointmentSubPanel>>();
}

}  // namespace HotFix_Project
