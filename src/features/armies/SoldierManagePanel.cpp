// Where all soldiers are: in the city, with an army or among the wounded. Each place is a row of cards that
// folds.
#include <algorithm>
#include <set>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroUtils.h"
#include "model/GameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

const GameData& Player() { return GameData::Instance(); }

// Soldiers of one kind, or the hero who leads them.
struct ShowData {
  const MetaSoldier* Meta = nullptr;
  int32_t Count = 0;
  HeroViewModelPtr hero;  // or else
  int64_t Power() const {
    // Soldiers count by their number, a hero by his attack; a card with neither has 0. The product
    // is widened first, since it may exceed an int32.
    return Meta ? int64_t{Meta->power} * Count : hero ? HeroGameData::GetAtk(*hero) : 0;
  }
};

struct CardParts {
  Ref<Object> TreatmentCard, HeroCard;
  Ref<SpriteWidget> AvatorSp1, SoliderIcon1, Avator, SoldierIcon, BpSp;
  Ref<Label> NameLabel1, SoliderCount1, ButtonLabel1, Level, NameLb;
};
class CardItemWindow : public RowOf<CardParts, ShowData> {
  void Show(ShowData& card) override {
    // Both halves are switched on every call, so a card shown again with another record keeps
    // nothing of the other sort.
    TreatmentCard->SetActive(!card.hero);
    HeroCard->SetActive(card.hero != nullptr);
    const std::string power = ToText(card.Power());
    if (card.Meta) {
      AvatorSp1->SetSpriteName(card.Meta->icon);
      SoliderIcon1->SetSpriteName("xj_icon" + ToText(card.Meta->type));
      SoliderCount1->SetText(ToText(card.Meta->level));
      ButtonLabel1->SetText(power);
      NameLabel1->SetText(LocalizationManager::GetContent("X{0}", card.Count));
    }
    const MetaHero* meta = card.hero ? card.hero->Meta() : nullptr;
    if (!meta) return;
    Avator->SetSpriteName(meta->icon);
    BpSp->SetSpriteName(HeroUtils::GetHeroNewHeadBG(*meta));
    SoldierIcon->SetSpriteName(HeroUtils::GetHeroTypeIcon(meta->type));
    Level->SetText(ToText(card.hero->Level));
    NameLb->SetText(power);
  }
  void ShowSelected(bool) override {}
};

struct SoldierPlace {
  const char* Desc;
  std::string army;  // its id, where they are with one
  std::vector<ShowData> cards;
  bool IsHide = false;
};
struct SoldierItemParts {
  Ref<Label> Title, Strength, Count;
  Ref<SpriteWidget> ClickBtn;
  RowsOf<CardItemWindow> Heros;
  Ref<Object> HideWidget;
};
class SoldierItemWindow : public RowOf<SoldierItemParts, SoldierPlace> {
  void Show(SoldierPlace& place) override {
    int64_t count = 0, strength = 0;
    for (const ShowData& card : place.cards) {
      // A hero's card has a Count of 1 and his attack as power. He stays out of the place's
      // figures, though Places counts him in AllCount.
      if (card.hero) continue;
      count += card.Count;
      strength += card.Power();
    }
    Title->SetText(LocalizationManager::GetContent(place.Desc));
    Count->SetText(ToText(count));
    Strength->SetText(ToText(strength));
    Heros->SetDataList(MakeDataList(place.cards));
    Fold(place);
  }
  void ShowSelected(bool) override {}
  void OnItemClick() override {
    SoldierPlace* place = ItemRecord();
    if (!place || place->cards.empty()) return;
    // Kept in the record and not only in the widgets, so that OnLoggedInAgain can read it from the
    // list.
    place->IsHide = !place->IsHide;
    Fold(*place);
  }
  void Fold(const SoldierPlace& place) {
    HideWidget->SetActive(!place.IsHide);
    ClickBtn->SetFlip(place.IsHide ? PictureWidget::Flip::Horizontally : PictureWidget::Flip::Vertically);
  }
};

struct SoldierManageParts {
  Ref<Label> TopLabel, AllCount, AllCountLb, ExpeditionLb, Expedition;
  RowsOf<SoldierItemWindow> ListGrid;
  Ref<Object> noSoldiers;  // what a new lord sees
};
// Makes one place for the city, one for each army and one for the wounded, each with its cards.
// Places rebuilds them from the player's state and sets the totals along the way; the rows only
// draw and fold what they are given.
class SoliderManagePanel : public UIPanel<PanelID::SoldierManage, WindowOf<SoldierManageParts>> {
  void InitLanguage() override {
    SetTexts({{window->TopLabel, "public1097"},
              {window->AllCountLb, "士兵总数"},
              {window->ExpeditionLb, "出征总计"}});
  }

  void UpdatePanelData() override { window->ListGrid.Show(Places()); }
  void OnLoggedInAgain() override {
    // Places makes new records, all unfolded, so the folds are carried over by name and army id.
    // The position would not do, since armies may have come or gone. The city and the wounded have
    // no id and are found by name alone.
    std::set<std::string> folded;
    for (const Datum& datum : *window->ListGrid->DataList())
      if (const auto* place = datum.As<SoldierPlace>(); place->IsHide)
        folded.insert(place->Desc + place->army);
    std::vector<SoldierPlace> places = Places();
    for (SoldierPlace& place : places) place.IsHide = folded.contains(place.Desc + place.army);
    window->ListGrid.Show(places);
  }

  // Counts them, too.
  std::vector<SoldierPlace> Places() {
    // The city stands first even without soldiers; the test for noSoldiers below relies on it.
    std::vector<SoldierPlace> places{{"城堡"}};
    Add(Player().SoldierData->GetAllSoldier(), places[0]);
    int64_t marching = 0, room = 0, countedTwice = 0;
    for (const ArmyViewModelPtr& army : Player().ArmyData->GetArmyVMList()) {
      SoldierPlace place{"出征部队", army->ArmyData->id.value_or("")};
      // The city's soldiers have those of an army at home among them. Where it has fewer of a kind than the army,
      // they are others, and both count.
      const bool isHome =
          army->ArmyData->state.value_or(0) == static_cast<int32_t>(ArmyConfig::ArmyWorkState::NONE);
      if (auto hero = Player().HeroData->GetHeroById(army->ArmyData->heroId.value_or(""))) {
        // An army whose hero is not found adds nothing to the room, but its soldiers still get
        // their cards.
        room += HeroGameData::GetHeroSoldierMax(*hero);
        place.cards.push_back({.Count = 1, .hero = hero});
      }
      if (army->ArmyData->soldiers)
        for (const auto& [kind, count] : army->ArmyData->soldiers->datas)
          if (const MetaSoldier* meta = MetaSoldier::Get(kind)) {
            place.cards.push_back({meta, count});
            // With 100 in the city and 40 of them in an army at home, the cards add up to 140 and
            // 40 come off again. With 30 in the city and 40 in the army nothing comes off, and all
            // 70 count.
            if (isHome && InCity(kind) >= count) countedTwice += count;
          }
      marching += ArmyGameData::CountSoldiers(army);
      places.push_back(std::move(place));
    }
    SoldierPlace wounded{"伤兵"};
    Add(Player().SoldierData->GetAllWoundSoldier(), wounded);
    if (!wounded.cards.empty()) places.push_back(std::move(wounded));

    // Starts below zero to take off the doubles. A hero's card adds 1, so a hero with 40 soldiers
    // makes 41.
    int64_t all = -countedTwice;
    for (const SoldierPlace& place : places)
      for (const ShowData& card : place.cards) all += card.Count;
    window->AllCount->SetText(ToText(all));
    window->Expedition->SetText(Format("{0}/{1}", {marching, room}));
    // One place means the city alone: no army and no wounded, and here no cards either.
    window->noSoldiers->SetActive(places.size() == 1 && places[0].cards.empty());
    return places;
  }
  static int32_t InCity(int32_t kind) {
    const auto soldiers = Player().SoldierData->GetSoldierDataByID(kind);
    // No record counts as 0, so what an army at home has of that kind counts as others.
    return soldiers ? soldiers->count.value_or(0) : 0;
  }
  static void Add(const auto& soldiers, SoldierPlace& place) {
    // Kinds without a table row are dropped, for a card without Meta would be drawn as soldiers
    // with nothing to show.
    for (const auto& one : soldiers)
      if (one->meta) place.cards.push_back({one->meta, one->count});
  }
};

}  // namespace

ProcessorList SoliderManageModule::ListProcessors() { return New<UIProcessor<SoliderManagePanel>>(); }

}  // namespace HotFix_Project
