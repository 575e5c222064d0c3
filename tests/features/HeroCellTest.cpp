// Heroes and soldiers in lists: their figures in short, and what they are busy with.
#include "features/heroes/HeroCells.h"

#include "config/HeroTables.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmySoldierItemData.h"
#include "model/GameData.h"
#include "tests/features/Screen.h"
#include "tests/ui/panel/BareTemplate.h"

namespace HotFix_Project {

// Feeds cells of lists with heroes and soldiers and reads their labels and sprites. Drawn builds a
// bare object from the bindings a row type names, and the factory makes a cell of it, which comes
// back as a common type and is cast to its own. SetData then has to fill in the figures, icons and
// stars, also when a cell gets new data. Each test gives its cell back to the factory at the end.
template <class Row>
Engine::Object* Drawn() {
  return MakeBareTemplate("Row", Row::bindings).original;
}

TEST_F(FeatureScreen, AHeroShowsHisFiguresAndStars) {
  const auto& meta =
      *std::ranges::find_if(Game::Meta::MetaHero::GetAll(), [](const auto& hero) { return hero.type == 3; });
  ItemDataFactory<UIHeroItemData> factory;
  auto item = factory.CreateItem(Drawn<UIHeroItemData>());
  auto cell = std::dynamic_pointer_cast<UIHeroItemData>(item);
  ASSERT_TRUE(cell);
  // The bare row is given five stars here, and SetData has to switch on as many as the hero has:
  // three first, then five in the same cell.
  for (int32_t i = 0; i < 5; i++) Engine::Object::Create("Star", &cell->starGroup->object);
  auto shownStars = [&] {
    return std::ranges::count_if(cell->starGroup->object.Children(),
                                 [](const auto* star) { return star->IsActive(); });
  };

  // The numbers are power, level and stars. Large power is shortened: 12345 is 12.345 thousands
  // and reads 12.3K, while 999 below stays whole.
  cell->SetData(std::make_shared<HeroViewModel>(meta, 12345, 7, 3));
  EXPECT_EQ(cell->levelText->Text(), "7");
  EXPECT_EQ(cell->powerLbl->Text(), "12.3K");
  EXPECT_EQ(cell->underIcon->SpriteName(), "soilder_common_icon_10");
  EXPECT_EQ(cell->heroIcon->SpriteName(), meta.icon);
  EXPECT_EQ(shownStars(), 3);
  cell->SetData(std::make_shared<HeroViewModel>(meta, 999, 8, 5));
  EXPECT_EQ(cell->powerLbl->Text(), "999");
  EXPECT_EQ(shownStars(), 5);
  factory.DestroyItem(item);
}

TEST_F(FeatureScreen, AHeroForAPostShowsHisQualityInStars) {
  using Game::Meta::MetaHero;
  const MetaHero& best = *std::ranges::max_element(MetaHero::GetAll(), {}, &MetaHero::quality);
  ItemDataFactory<HeroIconDataWindow> factory;
  auto item = factory.CreateItem(Drawn<HeroIconDataWindow>());
  auto cell = std::dynamic_pointer_cast<HeroIconDataWindow>(item);
  ASSERT_TRUE(cell);
  for (int32_t i = 0; i < 7; i++) Engine::Object::Create("Star", &cell->starAreaGrid->object);
  // He has one star but the highest quality, so the row of stars must follow the quality.
  cell->SetData(std::make_shared<HeroViewModel>(best, 999, 8, 1));
  EXPECT_EQ(std::ranges::count_if(cell->starAreaGrid->object.Children(),
                                  [](const auto* star) { return star->IsActive(); }),
            best.quality);
  factory.DestroyItem(item);
}

TEST_F(FeatureScreen, AHeroForAnArmyShowsWhatHeIsBusyWith) {
  UpdateState(R"({
    "heroModule": {"heroMap": {"datas": {
      "free": {"id": "free", "metaId": 1001, "level": 3}, "trainer": {"id": "trainer", "metaId": 1002},
      "leader": {"id": "leader", "metaId": 1004}}}},
    "officialModule": {"officialMap": {"datas": {"3": {"id": 3, "heroId": "trainer"}, "2": {"id": 2, "heroId": "leader"}}}},
    "armyModule": {"armyMap": {"datas": {"a": {"id": "a", "heroId": "leader"}}}}})");
  GameData::Instance().ArmyData->InitArmyVM();
  ItemDataFactory<HeroIconItemWindow> factory;
  auto item = factory.CreateItem(Drawn<HeroIconItemWindow>());
  auto cell = std::dynamic_pointer_cast<HeroIconItemWindow>(item);
  ASSERT_TRUE(cell);
  // Answers with the sprite of the duty, or none where its sign is hidden. The last two arguments
  // say that he is chosen, which hides the sign, and that armies don't count, which leaves a
  // leader his office.
  auto duty = [&](const char* id, bool select = false, bool notShowArmy = false) {
    auto choice =
        ChooseArmyHeroViewModel{GameData::Instance().HeroData->GetHeroById(id), select, notShowArmy};
    cell->SetData(std::make_shared<ChooseArmyHeroViewModel>(choice));
    return cell->officaleObj->IsActive() ? cell->officaleTypeSpr->SpriteName() : "none";
  };
  EXPECT_EQ(duty("free"), "none");
  EXPECT_EQ(cell->levelLabel->Text(), "Lv.3");
  EXPECT_EQ(duty("trainer"), "gz_txt_train");
  EXPECT_EQ(duty("trainer", true), "none");
  EXPECT_EQ(duty("leader"), "gz_txt_army") << "the army counts, not the office";
  EXPECT_EQ(duty("leader", false, true), "gz_txt_recruit");
  factory.DestroyItem(item);
}

TEST_F(FeatureScreen, SoldiersOfAnArmyShowTheirStrengthInWholeNumbers) {
  ItemDataFactory<ArmySoldierItemData> factory;
  auto item = factory.CreateItem(Drawn<ArmySoldierItemData>());
  auto row = std::dynamic_pointer_cast<ArmySoldierItemData>(item);
  ASSERT_TRUE(row);
  auto soldiers = std::make_shared<SoldierViewModel>(103, 1200);
  // A half is rounded away from zero: 2.5 gives 3 and -2.5 gives -3. The same soldiers are changed
  // and given again, so SetData must read them anew although the pointer is the same.
  for (auto [power, text] : {std::pair(2.5f, "3"), {-2.5f, "-3"}, {18400.0f, "18.4K"}}) {
    soldiers->power = power;
    row->SetData(soldiers);
    EXPECT_EQ(row->armyPower->Text(), text);
  }
  EXPECT_EQ(row->armyCount->Text() + " " + row->armyLevel->Text(), "1200 III");
  EXPECT_EQ(row->armyTexture->SpriteName(), "infantry3");
  factory.DestroyItem(item);
}

}  // namespace HotFix_Project
