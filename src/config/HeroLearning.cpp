#include "config/HeroLearning.h"

#include <algorithm>

#include "config/CityTables.h"
#include "engine/base/Text.h"

namespace Game::Meta {

int32_t HighestLevel(const Learner& hero) {
  const MetaLevel* row = MetaLevel::Get(hero.stars);
  return row ? row->heroStarLevel : hero.level;
}

int64_t ExperienceToHighestLevel(const Learner& hero) {
  int64_t missing = -hero.experience;
  for (int32_t level = hero.level; level < HighestLevel(hero); level++)
    if (const MetaLevel* step = MetaLevel::Get(level)) missing += step->heroLvlExp;
  return std::max<int64_t>(missing, 0);
}

int32_t BooksToHighestLevel(const Learner& hero, const MetaItem& book) {
  const int64_t each = std::max<int64_t>(Engine::ParseInt64(book.param1).value_or(0), 1);
  const int64_t books = (ExperienceToHighestLevel(hero) + each - 1) / each;
  return static_cast<int32_t>(std::min<int64_t>(books, INT32_MAX));
}

}  // namespace Game::Meta
