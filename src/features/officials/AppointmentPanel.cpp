// Chooses who holds a post: the player's heroes in a list, and the chosen one in the hall.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroCells.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct AppointmentParts {
  Ref<Label> topInfoLbl, currHeroName, currHeroLvLbl, staminaLbl, currHeroPropertyLbl;
  Ref<Object> currHero, recruitBtn;  // the latter while there is no hero
  RowsOf<HeroIconDataWindow> dataGrid;
  Ref<UITextImageComponent> confirmBtn;
};

class OfficialAppointmentSubPanel
    : public UISubPanel<PanelID::OfficialAppointmentSubPanel, WindowOf<AppointmentParts>> {
  void AddEvent() override {
    OnClick(window->confirmBtn, &OfficialAppointmentSubPanel::Appoint);
    OnClick(window->recruitBtn, [this] {
      PanelUtils::OpenPanel(PanelID::OfficialListPanel,
                            OfficialPanelOpenData{static_cast<CommonOfficial::OfficialFunctionType>(post),
                                                  OpenState::RecruitPanel});
    });
    OnRow(window->dataGrid, &OfficialAppointmentSubPanel::OnHeroTapped);
  }

  void UpdatePanelData() override {
    const auto* opened = OpenData<OfficialPanelOpenData>();
    post = static_cast<int32_t>(opened ? opened->OfficialTypeID : CommonOfficial::OfficialFunctionType::None);
    window->topInfoLbl->SetText(
        LocalizationManager::GetContent("{0}-{1}", LocalizationManager::GetContent("officialBtnAppoint"),
                                        OfficialViewUtils::GetTypeName(post)));

    const auto posts = GameData::Instance().OfficialData->GetAppointedHeros(false);
    auto postOf = [&](const HeroViewModelPtr& hero) {
      return posts.contains(hero->Id) ? posts.at(hero->Id) : 0;
    };
    auto heroes = GameData::Instance().HeroData->GetHeroList();
    for (const HeroViewModelPtr& hero : heroes) hero->IsAppointed = postOf(hero) != 0 && postOf(hero) != post;
    std::ranges::stable_sort(heroes, HeroViewModelOfficialComparer());
    window->dataGrid.Show(heroes);

    auto holder = std::ranges::find(heroes, post, postOf);
    auto first = holder == heroes.end() ? heroes.begin() : holder;
    chosen = first == heroes.end() ? nullptr : *first;
    window->currHero->SetActive(chosen != nullptr);
    if (!chosen) return;
    window->dataGrid->SetSelectIndex(static_cast<int32_t>(first - heroes.begin()));
    ShowHero();
  }

  void OnHeroTapped(HeroViewModel& hero, Object&) {
    chosen = std::make_shared<HeroViewModel>(hero);
    ShowHero();
  }
  // Who serves elsewhere may come all the same, which the button says.
  void ShowHero() {
    const auto* meta = chosen->Meta();
    window->currHeroName->SetText(meta ? LocalizationManager::GetContent(meta->name) : "");
    window->currHeroLvLbl->SetText(Format("Lv.{0}", {chosen->Level}));
    window->staminaLbl->SetText(ToText(chosen->BaseStamina));
    window->currHeroPropertyLbl->SetText(GetBuildingSkills());
    window->confirmBtn->image->SetSpriteName(chosen->IsAppointed ? "buttonSecondary" : "button");
    SetTexts({{window->confirmBtn->label, chosen->IsAppointed ? "officialBtnMove" : "officialBtnAppoint"}});
    OfficaleRoomUtils::LoadOfficial3DModel(chosen->Id);
  }
  // What he brings to a post beside his own attributes.
  std::string GetBuildingSkills() const {
    constexpr int32_t firstAttribute = 20000, lastAttribute = 20005;
    std::string skills;
    if (!chosen->PropData) return skills;
    for (const auto& [id, value] : chosen->PropData->datas) {
      const auto* property = Game::Meta::MetaProperty::Get(id);
      if (!property || (id >= firstAttribute && id <= lastAttribute)) continue;
      skills += Format(skills.empty() ? "{0}+{1}%" : "\n{0}+{1}%", {property->Desc(), value});
    }
    return skills;
  }

  void Appoint() {
    if (!chosen) return NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("officialTextnew"));
    NetManager::Instance().SendOnce(CgOfficialAppoint{.officialId = post, .heroId = chosen->Id});
  }

  int32_t post = 0;
  HeroViewModelPtr chosen;
};

}  // namespace

std::unique_ptr<Processor> MakeAppointmentProcessor() {
  return std::make_unique<UIProcessor<OfficialAppointmentSubPanel>>();
}

}  // namespace HotFix_Project
