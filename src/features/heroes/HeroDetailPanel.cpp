// One hero: he himself, and beside him what he is worth, what he wears and what he knows. From here he grows,
// or leaves.
#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/SettingTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "features/heroes/HeroCells.h"
#include "features/heroes/HeroDialogs.h"
#include "features/heroes/HeroModules.h"
#include "features/heroes/HeroStage.h"
#include "features/heroes/HeroTabs.h"
#include "features/heroes/HeroTriumph.h"
#include "features/heroes/HeroUtils.h"
#include "features/heroes/PanelID.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/heroes.h"
#include "schema/messages/items.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/StarRow.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaHero, Game::Meta::MetaLevel, Game::Meta::MetaProperty, Game::Meta::MetaSetting;

namespace {

// One of his attributes, and how far it can grow with his present stars.
struct HeroAttribute {
  const MetaProperty* meta = nullptr;
  int64_t value = 0;
  // The unrounded value divided by the most that GetDetailMax grants; 1, a full bar, where that
  // most is 0 or less.
  float share = 0;
};
struct HeroAttributeParts {
  Ref<SpriteWidget> icon;
  Ref<Label> name, value;
  Ref<ProgressBar> bar;
};
class HeroAttributeRow : public RowOf<HeroAttributeParts, HeroAttribute> {
  // The row reads meta without a test: ShowFigures leaves out a property that has no table row, so
  // none arrives here as null.
  void Show(HeroAttribute& attribute) override {
    icon->SetSpriteName(attribute.meta->icon);
    name->SetText(attribute.meta->Desc());
    value->SetText(ToText(attribute.value));
    bar->SetValue(attribute.share);
  }
  void ShowSelected(bool) override {}
};

struct HeroDetailParts {
  Ref<Object> modelClick, leftBtn, rightBtn;
  Ref<Label> title, heroName, powerIcon, powerLabel, physicalPowerLabel, heroSoldierLabel;
  Ref<SpriteWidget> heroTypeIcon, heroQualitySprite;
  Ref<StarRow> stars;
  // ShowHero fills as many of these as the hero has and hides the rest; what exceeds their number
  // is not shown.
  std::vector<Ref<Label>> heroLabel;
  Ref<UITextImageScaleComponent> rankUpBtn, resolveBtn, levelUpBtn, levelUpBtn2;
  Ref<UIToggleGroup> tabs;
  Ref<Object> detailPanel, equipPanel, skillPanel, levelUpBg;
  // The first page
  Ref<Label> levelName, levelNum, levelCount, expName;
  Ref<ProgressComponent> levelProgress;
  // Above the books, so that he is seen to learn
  Ref<Label> readerLevel;
  // Gets the same share and text as levelProgress, since detailPanel is hidden while the books are
  // open.
  Ref<ProgressComponent> readerProgress;
  RowsOf<HeroAttributeRow> attributes;
};

// The screen of the selected hero. FindHero fetches him anew when an answer may have changed him,
// ShowHero draws all of him, and ShowFigures only what his level, his stars and his equipment
// decide. The handlers that celebrate a gain put the old level or power aside first, because
// FindHero and ShowFigures replace them.
class HeroDetailPanel : public UIPanel<PanelID::HeroDetailPanel, WindowOf<HeroDetailParts>> {
  // The values are the places of the pages in the toggle group, and the titles in InitLanguage
  // must follow the same order.
  enum Tab { Attributes, Equipment, Skills };

  void InitLanguage() override {
    SetTexts({{window->powerIcon, "commanderDetails011"},
              {window->title, "英雄"},
              {window->levelName, "territoryMng003"},
              {window->expName, "uiHeroUpgradeTextExp"},
              {window->resolveBtn->label, "rongheTitle"},
              {window->rankUpBtn->label, "uiHeroRankUp"},
              {window->levelUpBtn2->label, "collect008"}});
    const char* pages[] = {"heroInfoAttribute", "heroBtn009", "heroInfoPageSkill"};
    for (int32_t i = 0; i < 3; i++) window->tabs->SetTitle(i, LocalizationManager::GetContent(pages[i]));
    equipment->Init(window->equipPanel);
    skills->Init(window->skillPanel);
    books->Init(window->levelUpBg);
    triumph.InitShow(window->modelClick);
  }

  void AddEvent() override {
    OnClick(window->leftBtn, [this] { Browse(-1); });
    OnClick(window->rightBtn, [this] { Browse(1); });
    OnClick(window->modelClick, [this] { stage.Greet(); });
    OnClick(window->rankUpBtn, &HeroDetailPanel::OpenStars);
    OnClick(window->resolveBtn, &HeroDetailPanel::OfferDismissal);
    OnClick(window->levelUpBtn, &HeroDetailPanel::ShowBooks);
    OnClick(window->levelUpBtn2, &HeroDetailPanel::CloseBooks);
    OnEvent(window->tabs, &UIToggleGroup::onSelect, &HeroDetailPanel::OnTab);
    // The row of stars is drawn in ShowHero and not in ShowFigures, so this answer needs the whole
    // screen drawn again.
    OnMessage<GcHeroStarAddExp>(&HeroDetailPanel::ShowHero);
    OnMessage<GcHeroAddExp>(&HeroDetailPanel::OnGrown);
    // No message is named here: the handler's parameters say that it hears the refusal of a
    // CgHeroAddExp.
    OnMessage(&HeroDetailPanel::OnBookRefused);
    OnMessage<GcLearnSkill>(&HeroDetailPanel::OnTaught);
    OnMessage<GcPutOnEquip>(&HeroDetailPanel::OnDressed);
    OnMessage<GcTakeOffEquip>(&HeroDetailPanel::OnDressed);
    OnMessage<GcItemBuy>(&HeroDetailPanel::OnBought);
    OnState({State::Player::heroModule, State::HeroModule::heroMap, State::Any}, &HeroDetailPanel::OnParted);
    // Before the map is there he would read a book again that has done its work.
    OnMessage<ME_PlayerDataInitFinish>(&HeroDetailPanel::GoOnAfterLogin);
  }
  void UpdatePanelData() override { ShowHero(); }
  // With the books open, the key closes only them; with levelUpBg inactive it goes on to the base
  // class and acts on the whole panel.
  bool OnBackKey() override {
    if (!window->levelUpBg->IsActive()) return UIPanel::OnBackKey();
    CloseBooks();
    return true;
  }
  void OnPanelAnimHideBefore() override {
    books->Leave();
    stage.Leave();
  }

  // He himself

  // False when he has left the player meanwhile: the screen goes, too, and knows him until then.
  bool FindHero() {
    const HeroViewModelPtr found = Heroes().SelectHero();
    if (found)
      hero = found;
    else
      HidePanel();
    return found != nullptr;
  }
  void ShowHero() {
    if (!FindHero()) return;
    const MetaHero* meta = hero->Meta();
    if (!meta) return HidePanel();
    // What was being celebrated belongs to the former state of the screen, perhaps to another
    // hero, so it ends before this one is drawn.
    triumph.End();
    stage.Show(hero->Id);
    window->heroName->SetText(LocalizationManager::GetContent(meta->name));
    window->heroTypeIcon->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
    window->heroQualitySprite->SetSpriteName(HeroUtils::GetHeroQualityOnDetailPanel(meta->quality));
    window->stars->Show(hero->Star, HeroGameData::MostStars(*hero));
    const auto labels = Split(meta->label, "|");
    // With "a|b" and three labels on the screen, the first two get their texts and the third is
    // hidden.
    for (size_t i = 0; i < window->heroLabel.size(); i++) {
      window->heroLabel[i]->object.SetActive(i < labels.size());
      if (i < labels.size()) window->heroLabel[i]->SetText(LocalizationManager::GetContent(labels[i]));
    }
    ShowFigures();
    CloseBooks();
    window->tabs->SetOption(Attributes, false);
  }

  // Brings back the page that was open. ShowHero closes the books and goes to the first tab, so
  // both must be read before it is called.
  void OnLoggedInAgain() override {
    if (!Heroes().HasHero(hero->Id)) return HidePanel();
    const bool isReading = window->levelUpBg->IsActive();
    const int32_t tab = window->tabs->Current();
    ShowHero();
    // ShowBooks picks the first tab by itself, so the remembered one is not needed here.
    if (isReading) return ShowBooks();
    window->tabs->SetOption(tab, false);
    // Comes after the tab is set again, because CloseBooks shows detailPanel or hides it by the
    // current tab.
    CloseBooks();
    if (tab == Equipment) equipment->ShowAgain();
    if (tab == Skills) skills->ShowAgain();
  }

  // All that follows from his level, his stars and what he wears.
  void ShowFigures() {
    // Kept as a number beside the label, so that OnDressed and OnGrown can tell how much he has
    // gained.
    shownPower = HeroGameData::GetAtk(*hero);
    triumph.StopCounting();
    window->powerLabel->SetText(ToText(shownPower));
    window->physicalPowerLabel->SetText(HeroGameData::GetHeroPhy(*hero));
    window->heroSoldierLabel->SetText(ToText(HeroGameData::GetHeroSoldierMax(*hero)));
    window->levelNum->SetText(ToText(hero->Level));
    window->levelCount->SetText(Format("/{0}", {HighestLevel()}));
    // The highest level depends on his stars. At level 20 of 20 with star 2 of 5 he cannot learn
    // but can rise, and the button says that he needs a star; with star 5 of 5 it says that he
    // knows all.
    const bool canLearn = hero->Level < HighestLevel(), canRise = hero->Star < HeroGameData::MostStars(*hero);
    window->levelUpBtn->SetImageDisable(!canLearn);
    SetTexts({{window->levelUpBtn->label, canLearn  ? "uiHeroLevelUp"
                                          : canRise ? "uiHeroNeedsStar"
                                                    : "uiHeroKnowsAll"}});
    // With 30 of 120 points the bars stand at 0.25 and read "30/120". Without a table row, or with
    // a need of 0, they are full and carry no text, which also avoids a division by zero.
    const MetaLevel* level = MetaLevel::Get(hero->Level);
    const int64_t need = level ? level->heroLvlExp : 0;
    window->readerLevel->SetText(LocalizationManager::GetContent("LV.{0}", hero->Level));
    for (const Ref<ProgressComponent>& bar : {window->levelProgress, window->readerProgress})
      bar->SetVaule(need > 0 ? static_cast<float>(hero->LevelExp) / static_cast<float>(need) : 1,
                    need > 0 ? Format("{0}/{1}", {hero->LevelExp, need}) : "");
    std::vector<HeroAttribute> attributes;
    const auto& shown = MetaSetting::Inst()->heroValueShow;
    for (size_t i = 0; i < shown.size(); i++) {
      // An unknown property is skipped, but i still counts it: GetDetailMax wants the place in
      // heroValueShow, not the one in attributes.
      const MetaProperty* property = MetaProperty::Get(shown[i].a);
      if (!property) continue;
      double value = hero->GetHeroProp(property->id);
      float most = HeroGameData::GetDetailMax(*hero, i);
      // Only the printed figure is rounded; the share is taken from the exact value. For 2.5 of 10
      // the row prints 2, as halves go to the even number, and the bar stands at 0.25.
      attributes.push_back({property, SaturateToInt64(RoundHalfToEven(value)),
                            most > 0 ? static_cast<float>(value) / most : 1});
    }
    window->attributes->SetDataList(MakeDataList(attributes));
  }
  int32_t HighestLevel() const { return HeroGameData::HighestLevel(*hero); }

  // Steps through the same order and filter that Heroes().order holds, without going round: from
  // place 0 a step of -1 gives -1 and is refused, and so is a step past the last one.
  void Browse(int32_t step) {
    const auto heroes = Heroes().GetHeroListInOrder(Heroes().order);
    auto found = std::ranges::find(heroes, Heroes().selectHeroID, [](const auto& one) { return one->Id; });
    // The selected hero need not be in the filtered list; then he has no neighbours and nothing
    // happens.
    if (found == heroes.end()) return;
    auto place = found - heroes.begin() + step;
    if (place < 0) return NoticeUtils::Refuse("当前已经是第一个英雄了");
    if (place >= std::ssize(heroes)) return NoticeUtils::Refuse("当前已经是最后一个英雄了");
    // Must be changed before the event and ShowHero, as the selection decides whom FindHero finds.
    Heroes().selectHeroID = heroes[place]->Id;
    GameFrame::DispatchEvent(ME_HeroSelected());
    ShowHero();
    stage.Greet();
  }

  // Pages

  void OnTab(Object&, int32_t tab, bool) {
    // Leaving a page also ends the reading. The first page needs no call of its own: ShowFigures
    // has filled it, and CloseBooks makes it visible.
    CloseBooks();
    if (tab == Equipment) equipment->Show();
    if (tab == Skills) skills->Show();
  }
  void OnTaught() {
    if (!FindHero()) return;
    skills->Show();
    stage.Greet();
  }
  void OnDressed() {
    // Taken before ShowFigures overwrites it. From 1000 to 1200 the triumph names 200 and receives
    // both ends for the label; when the power falls or stays, the new figures simply appear.
    const int64_t power = shownPower;
    if (!FindHero()) return;
    ShowFigures();
    if (shownPower > power)
      triumph.Play(LocalizationManager::GetContent("heroPowerGained", shownPower - power),
                   *window->powerLabel, power, shownPower);
    equipment->Show();
  }

  // Also whenever he has read one, or some were bought. They stay open until he has learnt all that he can.
  void ShowBooks() {
    window->tabs->SetOption(Attributes, false);
    // OnGrown comes here after each book, so the one that brings him to his highest level closes
    // the books and tells the player why.
    if (hero->Level >= HighestLevel()) {
      CloseBooks();
      return NoticeUtils::Refuse("已到达等级上限，无法升级");
    }
    window->levelUpBg->SetActive(true);
    window->detailPanel->SetActive(false);
    books->Show();
  }
  // May be called when no books are open, as ShowHero does. The first page returns only if its tab
  // is the current one, otherwise it would lie over another page.
  void CloseBooks() {
    books->Leave();
    window->levelUpBg->SetActive(false);
    window->detailPanel->SetActive(window->tabs->Current() == Attributes);
  }
  void OnGrown() {
    // Copies, not references: the next two calls replace hero and shownPower. A book that brings
    // experience but no level moves the bars and is not celebrated.
    const auto [level, power] = std::pair(hero->Level, shownPower);
    if (!FindHero()) return;
    ShowFigures();
    if (hero->Level > level) {
      triumph.Play(LocalizationManager::GetContent("heroLevelReached", hero->Level), *window->powerLabel,
                   power, shownPower);
      stage.Greet();
      GameSounds::Play(AudioConst::HERO_STAR_UP);
    }
    ShowBooks();
  }
  // Runs at any change of the hero map, also before a first hero was shown, hence the test for
  // null. A dismissal that succeeds in ResolvePanel closes this screen by this way.
  void OnParted() {
    if (hero && !Heroes().HasHero(hero->Id)) HidePanel();
  }
  // Unlike CloseBooks this leaves levelUpBg active, so the player still sees the books after a
  // refusal.
  void OnBookRefused(const BizReqError&, const CgHeroAddExp&) { books->Leave(); }
  void OnBought() {
    if (FindHero()) ShowBooks();
  }

  // What can become of him

  void OpenStars() {
    if (hero->Star < HeroGameData::MostStars(*hero))
      OpenOtherPanel(PanelID::HeroStarUpPanel);
    else
      NoticeUtils::Refuse("已经满星级了，无法升星");
  }
  void OfferDismissal() {
    if (Heroes().GetSelfHeroCount() < 2) return NoticeUtils::Refuse("当前英雄是最后一个英雄，无法分解");
    // OfficeOf gives 0 for a hero without an office; any other number keeps him from being
    // dismissed.
    if (HeroGameData::OfficeOf(hero->Id) != 0) return NoticeUtils::Refuse("当前英雄已上任，无法分解");
    OpenOtherPanel(PanelID::ResolvePanel);
  }

  // Null until FindHero succeeds for the first time; afterwards it keeps the last one found, even
  // when he has gone.
  HeroViewModelPtr hero;
  // The power as ShowFigures last wrote it, not as a running count may show it.
  int64_t shownPower = 0;
  HeroStage stage;
  HeroTriumph triumph;
  // Made together with the panel, but usable only after InitLanguage has given each its part of
  // the window.
  std::unique_ptr<HeroTab> equipment = MakeHeroEquipment(), skills = MakeHeroSkills(),
                           books = MakeHeroBooks();
};

}  // namespace

// The first one is converted by hand, so that all five arguments are a unique_ptr to Processor
// like those from the Make functions.
ProcessorList HeroDetailModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<HeroDetailPanel>>()), MakeHeroSkillPop(),
             MakeHeroEquipPop(), MakeResolve(), MakeBuyExpBook());
}

}  // namespace HotFix_Project
