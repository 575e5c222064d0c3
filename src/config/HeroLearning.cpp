#include "config/HeroLearning.h"

#include <algorithm>

#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "engine/base/Text.h"

namespace Game::Meta {

int32_t HighestLevel(const Learner& hero) {
  const MetaLevel* row = MetaLevel::Get(hero.stars);
  return row ? row->heroStarLevel : hero.level;
}

static int64_t ExperienceToHighestLevel(const Learner& hero) {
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

const MetaHeroSkill* SkillIn(const MetaItem& item) {
  return item.IsFunctionMatch(MetaItem::ItemFunctionTypeEnum::Hero_Skill)
             ? MetaHeroSkill::Get(Engine::ParseInt32(item.param1).value_or(0))
             : nullptr;
}
std::string EffectOf(const MetaHeroSkill& skill) {
  constexpr int32_t percentage = 2;
  const auto* effect = MetaFightEffect::Get(skill.param1);
  const auto* property = effect ? MetaProperty::Get(effect->param1) : nullptr;
  double value = effect ? effect->param2 : 0;
  if (property && property->showType == percentage) value *= 100;
  return ::Frame::Localization::LocalizationManager::GetContent(skill.desc,
                                                                Engine::FormatNumber(value, "0.##"));
}
std::string LessonOf(const MetaItem& item) {
  const MetaHeroSkill* skill = SkillIn(item);
  return skill ? "\n" + EffectOf(*skill) : "";
}

}  // namespace Game::Meta
