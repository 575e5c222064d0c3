// All heroes of the player as a grid, and the chosen one beside it in person. A second tap on him, or one on
// his figure, leads to all that there is to know of him.
#include <algorithm>

#include "Code/Framework/scene/GameInstance.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "features/heroes/HeroCells.h"
#include "features/heroes/HeroModules.h"
#include "features/heroes/HeroStage.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "features/officials/OfficialViewUtils.h"
#include "schema/messages/heroes.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/StarRow.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using HeroOrder = HeroGameData::HeroOrder;

namespace {

// One cell of the grid, filled anew by HeroInfoItemWindow::Show whenever the grid draws it.
struct HeroInfoParts {
  Ref<Object> isSelect, haveOfficial;
  Ref<Label> levelLabel, heroName;
  Ref<SpriteWidget> heroHead, heroIcon, heroBG, officeIcon;
  Ref<StarRow> stars;
};

class HeroInfoItemWindow : public RowOf<HeroInfoParts, HeroViewModel> {
  void Show(HeroViewModel& hero) override {
    const auto* meta = hero.Meta();
    // The row holds a picture of the hero from when the list was made, so the player's state is
    // asked again. A hero who has gone since, or whom the tables lack, leaves the cell as it was,
    // because nothing has been set yet.
    if (!meta || !Heroes().HasHero(hero.Id)) return;
    levelLabel->SetText(ToText(hero.Level));
    heroName->SetText(LocalizationManager::GetContent(meta->name));
    heroHead->SetSpriteName(meta->icon);
    heroIcon->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
    heroBG->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
    const int32_t office = HeroGameData::OfficeOf(hero.Id);
    haveOfficial->SetActive(office != 0);
    officeIcon->SetSpriteName(OfficialViewUtils::GetTypeSpr(office));
    // Read from the shared choice at each drawing, so ShowSelected can move the mark by refreshing
    // the grid, without a new list.
    isSelect->SetActive(hero.Id == Heroes().selectHeroID);
    stars->Show(hero.Star);
  }
  void ShowSelected(bool) override {}  // the screen says who is chosen
};

struct HeroListParts {
  Ref<Object> person, modelClick, dowenPanel;  // person: all that is said of the chosen one
  Ref<Label> title, heroName, screenLabel, clickLabel;
  Ref<SpriteWidget> screenBtn, heroType;
  Ref<StarRow> stars;
  Ref<UIKeyValueTextComponent> power;
  RowsOf<HeroInfoItemWindow> heroGrid;
  std::vector<Ref<UITextImageComponent>> screenGrid;  // a kind of heroes each
};

class HeroListPanel : public UIPanel<PanelID::HeroListPanel, WindowOf<HeroListParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "英雄"},
              {window->clickLabel, "heroText021"},
              {window->power->keyText, "commanderDetails011"}});
    // The place of a button decides its kind through KindAt, both here for the name and in
    // AddEvent for the tap.
    for (size_t i = 0; i < window->screenGrid.size(); i++)
      window->screenGrid[i]->label->SetText(HeroUtils::GetOrderName(KindAt(i)));
  }

  void AddEvent() override {
    OnClick(window->screenBtn, &HeroListPanel::ShowOrHideKinds);
    // The place is captured by value, so each button keeps its own kind after the loop has ended.
    for (size_t i = 0; i < window->screenGrid.size(); i++)
      OnClick(window->screenGrid[i], [this, i] { ChooseKind(KindAt(i)); });
    OnRow(window->heroGrid, &HeroListPanel::OnHeroTapped);
    OnClick(window->modelClick, &HeroListPanel::OpenHero);
    // Another hero is chosen but the list is the same, so only the marks and the side with the
    // figure are drawn again.
    OnMessage<ME_HeroSelected>(&HeroListPanel::ShowSelected);
    OnMessage<GcDecomposeHero>(&HeroListPanel::ShowHeroes);
    OnMessage<GcHeroStarAddExp>(&HeroListPanel::OnStarRaised);
    // Changes of the heroes may come while the kinds are open, so they go through ShowNews.
    // ShowHeroes alone would close the kinds under the player's hand.
    OnState({State::Player::heroModule, State::HeroModule::heroMap, State::Any}, &HeroListPanel::ShowNews);
  }

  // A visit begins with the first one.
  void UpdatePanelData() override {
    if (Object* hand = GameInstance::HandAnimLayer()) hand->SetActive(false);
    // Cleared before ShowHeroes, which then finds nobody chosen and takes the first of the list.
    // The order is left alone, so the kind from the last visit still filters.
    Heroes().selectHeroID.clear();
    ShowHeroes();
  }
  void OnLoggedInAgain() override { ShowNews(); }
  bool OnBackKey() override {
    // The back key first closes the kinds, if they are open, and counts as used. Only with them
    // closed does it reach the panel's own handling.
    if (!window->dowenPanel->IsActive()) return UIPanel::OnBackKey();
    ShowOrHideKinds();
    return true;
  }
  void OnPanelAnimHideBefore() override { stage.Leave(); }

  void ShowHeroes() {
    window->dowenPanel->SetActive(false);
    HeroGameData& data = Heroes();
    auto heroes = data.GetHeroListInOrder(data.order);
    // A kind without heroes falls back to the full list, with a notice. If Killer is chosen and
    // the last of them has been given up, order goes from 4 to 1 and the list is fetched again.
    // When Default itself is empty there is no notice, and the rest must cope with an empty list.
    if (heroes.empty() && data.order != HeroOrder::Default) {
      NoticeUtils::Refuse("这个类型没有英雄");
      data.order = HeroOrder::Default;
      heroes = data.GetHeroListInOrder(data.order);
    }
    // The chosen one may have gone or may not belong to this kind. Then the first row takes his
    // place, and heroes[0] is read only when there is one.
    bool isThere =
        std::ranges::any_of(heroes, [&](const auto& hero) { return hero->Id == data.selectHeroID; });
    if (!isThere) data.selectHeroID = heroes.empty() ? "" : heroes[0]->Id;
    window->heroGrid->SetDataList(MakeDataList(heroes));
    window->screenLabel->SetText(HeroUtils::GetOrderName(data.order));
    // Comes last: it reads the id settled above and refreshes the grid that has just received its
    // list.
    ShowSelected();
  }

  // Whoever is about to choose a kind goes on with that.
  void ShowNews() {
    // Must be read before ShowHeroes, which hides the kinds. ShowOrHideKinds then finds them
    // hidden and opens them again.
    const bool isChoosing = window->dowenPanel->IsActive();
    ShowHeroes();
    if (isChoosing) ShowOrHideKinds();
  }

  void ShowSelected() {
    HeroViewModelPtr hero = Heroes().SelectHero();
    window->person->SetActive(hero != nullptr);
    // Before the way out below, so that the marks in the cells are right even when nobody is
    // chosen.
    window->heroGrid->Refresh(-1);
    if (!hero) return stage.Leave();
    stage.Show(hero->Id);
    const auto* meta = hero->Meta();
    // Name and type come from the tables and stay blank without a row there.
    window->heroName->SetText(meta ? LocalizationManager::GetContent(meta->name) : "");
    window->heroType->SetSpriteName(meta ? HeroUtils::GetHeroTypeIcon(meta->type) : "");
    window->stars->Show(hero->Star, HeroGameData::MostStars(*hero));
    window->power->valueText->SetText(ToText(HeroGameData::GetAtk(*hero)));
  }

  void OnHeroTapped(HeroViewModel& hero, Object&) {
    // The tapped row may show a hero who has been given up since the list was made. Choosing him
    // would leave the screen without a hero.
    if (!Heroes().HasHero(hero.Id)) return;
    if (hero.Id == Heroes().selectHeroID) return OpenHero();
    Heroes().selectHeroID = hero.Id;
    ShowSelected();
  }
  void OpenHero() {
    if (Heroes().SelectHero()) OpenOtherPanel(PanelID::HeroDetailPanel);
  }

  // While another screen lies over this one, the hero whom it raises must stay the chosen one.
  void OnStarRaised() {
    // With this screen on top the choice is dropped, and ShowHeroes moves on to the first of the
    // newly ordered list.
    if (PanelManager::Instance().IsTopPanelPopup(*window)) Heroes().selectHeroID.clear();
    ShowHeroes();
  }

  // Kinds of heroes

  static HeroOrder KindAt(size_t place) { return static_cast<HeroOrder>(place + 1); }
  void ShowOrHideKinds() {
    // A switch, not a setter: callers must know whether the kinds are open. The buttons are
    // painted on each call, so the current kind is marked whenever they open.
    window->dowenPanel->SetActive(!window->dowenPanel->IsActive());
    for (size_t i = 0; i < window->screenGrid.size(); i++)
      window->screenGrid[i]->image->SetSpriteName(KindAt(i) == Heroes().order ? "button" : "buttonSecondary");
  }
  void ChooseKind(HeroOrder kind) {
    Heroes().order = kind;
    // Without this a hero who also belongs to the new kind would stay chosen. So the first of the
    // kind is taken.
    Heroes().selectHeroID.clear();
    ShowHeroes();
  }

  // Its address is the panel's entry in the shared scene, and its destructor leaves the scene if
  // the panel goes without hiding.
  HeroStage stage;
};

}  // namespace

ProcessorList HeroListModule::ListProcessors() { return New<UIProcessor<HeroListPanel>>(); }

}  // namespace HotFix_Project
