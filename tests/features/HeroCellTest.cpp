// A hero in a list: his figures in short, as many stars as he has.
#include "features/heroes/HeroCells.h"

#include "config/HeroTables.h"
#include "tests/features/Screen.h"

namespace HotFix_Project {

TEST_F(FeatureScreen, AHeroShowsHisFiguresAndStars) {
  const auto& meta =
      *std::ranges::find_if(Game::Meta::MetaHero::GetAll(), [](const auto& hero) { return hero.type == 3; });
  ItemDataFactory<UIHeroItemData> factory;
  auto item = factory.CreateItem(nullptr);
  auto cell = std::dynamic_pointer_cast<UIHeroItemData>(item);
  ASSERT_TRUE(cell);
  for (int32_t i = 0; i < 5; i++) Engine::Object::Create("Star", &cell->starGroup->object);
  auto shownStars = [&] {
    return std::ranges::count_if(cell->starGroup->object.Children(),
                                 [](const auto* star) { return star->IsActive(); });
  };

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

}  // namespace HotFix_Project
