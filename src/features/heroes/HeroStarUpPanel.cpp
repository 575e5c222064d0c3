// A hero's next star. Others are given up for it: whoever is picked shines in the stars that he would bring.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "features/heroes/HeroCells.h"
#include "features/heroes/HeroModules.h"
#include "features/heroes/HeroStage.h"
#include "features/heroes/HeroTriumph.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "schema/messages/heroes.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

struct HeroStarUpParts {
  Ref<Label> title, selectHeroName, selectHeroLevel, expName, expLabel, powerIconLabel, powerLabel;
  // One for each place, from the first star on; how many there are is up to the template.
  std::vector<Ref<SpriteWidget>> star;
  Ref<SpriteWidget> selectHeroIcon, selectHeroBg, heroType;
  Ref<ProgressBar> expPro, expDarkBar;  // as it is, and as it would be
  RowsOf<HeroIconRenderWindow> heroGrid;
  Ref<UITextImageScaleComponent> rankUpBtn;
  Ref<Object> stage;
};

class HeroStarUpPanel : public UIPanel<PanelID::HeroStarUpPanel, WindowOf<HeroStarUpParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "uiHeroRankUp"},
              {window->powerIconLabel, "commanderDetails011"},
              {window->expName, "uiHeroUpgradeTextExp"},
              {window->rankUpBtn->label, "public001"}});
    // window->stage is an object of the template, not the HeroStage member called stage, which
    // shows the figure.
    triumph.InitShow(window->stage);
  }
  void AddEvent() override {
    OnRow(window->heroGrid, &HeroStarUpPanel::OnFoodTapped);
    OnClick(window->rankUpBtn, &HeroStarUpPanel::RankUp);
    OnMessage<GcHeroStarAddExp>(&HeroStarUpPanel::OnRisen);
  }
  void UpdatePanelData() override { ShowHero(); }
  void OnPanelAnimHideBefore() override {
    // The picks live in HeroGameData and would outlast the panel if they were not cleared here.
    Heroes().SelectRankHeroList.clear();
    stage.Leave();
  }

  void ShowHero() {
    // Taken from the state at this moment. The other methods work with this copy until ShowHero
    // runs again, and it may be null after the panel has hidden itself.
    hero = Heroes().SelectHero();
    if (!hero || !hero->Meta()) return HidePanel();
    // Ended before powerLabel gets its new text, because the triumph is given that same label to
    // work with.
    triumph.End();
    stage.Show(hero->Id);
    window->selectHeroName->SetText(LocalizationManager::GetContent(hero->Meta()->name));
    window->selectHeroIcon->SetSpriteName(hero->Meta()->icon);
    window->selectHeroBg->SetSpriteName(HeroUtils::GetEquipQuality(hero->Quality()));
    window->heroType->SetSpriteName(HeroUtils::GetHeroTypeIcon(hero->Meta()->type));
    window->selectHeroLevel->SetText(ToText(hero->Level));
    // Kept as a number, so that OnRisen still has the old power when the new one arrives.
    shownPower = HeroGameData::GetAtk(*hero);
    window->powerLabel->SetText(ToText(shownPower));
    // Cleared before ShowStarsToCome, so the bars start without picks.
    Heroes().SelectRankHeroList.clear();
    window->heroGrid->SetDataList(MakeDataList(Heroes().GetCanEatHeroById(hero->Id)));
    ShowStarsToCome();
  }

  void OnRisen() {
    const std::string id = hero ? hero->Id : "";
    // Copied before ShowHero replaces both. If he goes from 2 stars and 1000 power to 3 and 1200,
    // the triumph gets 3, 1000 and 1200.
    const auto [stars, power] = std::pair(hero ? hero->Star : 0, shownPower);
    ShowHero();
    // Experience that brings no new star is shown by the bars alone. A hero other than the one
    // before gets no triumph either, as his stars cannot be compared.
    if (!hero || !hero->Meta() || hero->Id != id || hero->Star <= stars) return;
    triumph.Play(LocalizationManager::GetContent("heroStarsReached", hero->Star), *window->powerLabel, power,
                 shownPower);
    stage.Greet();
  }

  // Whoever is picked stays so.
  void OnLoggedInAgain() override {
    if (!hero || !Heroes().HasHero(hero->Id)) return HidePanel();
    // Taken before ShowHero, which empties the list. Given also drops those who may no longer be
    // given up.
    const std::vector<std::string> picked = Given();
    ShowHero();
    Heroes().SelectRankHeroList = picked;
    // ShowHero has drawn the bars without picks, so they are drawn once more with the restored
    // ones.
    ShowStarsToCome();
  }

  void OnFoodTapped(HeroViewModel& eaten, Object&) {
    auto& picked = Heroes().SelectRankHeroList;
    // A tap takes back a pick or makes one. With A and B picked, a tap on A erases one entry and
    // stops there; the next tap erases none, so A is added behind B, provided the player still has
    // him.
    if (std::erase(picked, eaten.Id) == 0 && Heroes().HasHero(eaten.Id)) picked.push_back(eaten.Id);
    window->heroGrid->Refresh(-1);
    ShowStarsToCome();
  }

  // The bars say how far it is to the next star: now, and with whoever is picked.
  void ShowStarsToCome() {
    const HeroStars now = HeroGameData::GetStars(*hero, hero->StarExp);
    const HeroStars then = HeroGameData::GetStars(*hero, Heroes().GetAllEatHeroExp(*hero));
    for (size_t i = 0; i < window->star.size(); i++) {
      auto place = static_cast<int32_t>(i);
      // then.count is the whole number of stars, not the gain. A hero with 2 stars whose picks
      // lead to 4 has places 0 and 1 in the first picture, 2 and 3 in the second, and the rest in
      // the third.
      window->star[i]->SetSpriteName(place < hero->Star   ? "general_common_img_star"
                                     : place < then.count ? "general_common_img_star_2"
                                                          : "general_common_img_star_1");
    }
    // When a star would be gained, the dark bar belongs to a later star and the present share
    // would mislead, so it drops to 0. At 30 of 100 with picks leading to 80 of 100, the bars show
    // 0.3 and 0.8; if they lead past the star to 50 of 200, they show 0 and 0.25.
    window->expPro->SetValue(then.count > hero->Star ? 0 : now.Share());
    window->expDarkBar->SetValue(Heroes().SelectRankHeroList.empty() ? 0 : then.Share());
    // No need means no further star: the numbers vanish, while Share gives 1 and the bar is full.
    window->expLabel->SetText(now.need > 0 ? Format("{0}/{1}", {now.experience, now.need}) : "");
    window->rankUpBtn->SetImageDisable(Heroes().SelectRankHeroList.empty());
  }

  // Of those who are picked.
  std::vector<std::string> Given() const {
    // Keeps the order of picking, and asks again who may be given up, since the state can change
    // after a tap.
    std::vector<std::string> given;
    const auto allowed = Heroes().GetCanEatHeroById(hero->Id);
    for (const std::string& id : Heroes().SelectRankHeroList)
      if (std::ranges::any_of(allowed, [&](const auto& one) { return one->Id == id; })) given.push_back(id);
    return given;
  }
  void RankUp() {
    const std::vector<std::string> given = Given();
    if (given.empty()) return NoticeUtils::Refuse("能吞噬的英雄小于1个，请前往招募");
    // The separator goes before each name but the first. A hero without a row in the tables is
    // missing from the text but is still sent.
    std::string names;
    for (const std::string& id : given)
      if (const auto* meta = Heroes().GetMetaHeroByID(id))
        names += (names.empty() ? "" : LocalizationManager::GetContent("listComma")) +
                 LocalizationManager::GetContent(meta->name);
    const std::string name = LocalizationManager::GetContent(hero->Meta()->name);
    const HeroStars then = HeroGameData::GetStars(*hero, Heroes().GetAllEatHeroExp(*hero));
    // The dialog's action holds its own copies of the hero's id and the picks, so what is sent is
    // what was asked about, even if the picks change meanwhile. Nothing is changed here on
    // agreement: the screen follows when GcHeroStarAddExp arrives and OnRisen runs.
    ShowDialog<ME_ConfirmPopup>(
        {.title = LocalizationManager::GetContent("uiHeroRankUp"),
         .content = then.count > hero->Star
                        ? LocalizationManager::GetContent("uiHeroRankUpSure", names, name)
                        : LocalizationManager::GetContent("uiHeroRankUpNotYet", names, name, then.experience,
                                                          then.need),
         .okBtn = "uiHeroRankUp",
         .isDangerous = true,
         .OnOkAction = [heroId = hero->Id, given](const std::any&) {
           NetManager::Instance().SendOrTell(CgHeroStarAddExp{.heroId = heroId, .costHeroId = given});
         }});
  }
  void OnClickReturnBtnOrMaskAction() override { HidePanel(); }

  HeroViewModelPtr hero;
  // The power now on powerLabel, for OnRisen to compare with the next.
  int64_t shownPower = 0;
  HeroStage stage;
  HeroTriumph triumph;
};

}  // namespace

ProcessorList HeroStarUpModule::ListProcessors() { return New<UIProcessor<HeroStarUpPanel>>(); }

}  // namespace HotFix_Project
