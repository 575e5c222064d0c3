/*
 * Puts the strength of a skill into words. The skill leads to its fight effect, and the effect to
 * the property that decides how the number is shown; the number then fills the description of the
 * skill or of its book.
 */
#include "config/HeroLearning.h"

#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "engine/base/Text.h"

namespace Game::Meta {

using ::Frame::Localization::LocalizationManager;

namespace {

std::string ValueOf(const MetaHeroSkill& skill) {
  constexpr int32_t percentage = 2;
  const auto* effect = MetaFightEffect::Get(skill.param1);
  const auto* property = effect ? MetaProperty::Get(effect->param1) : nullptr;
  double value = effect ? effect->param2 : 0;
  // A stored 0.125 becomes 12.5; the sign itself is not added here.
  if (property && property->showType == percentage) value *= 100;
  return Engine::FormatNumber(value, "0.##");
}

}  // namespace

const MetaHeroSkill* SkillIn(const MetaItem& item) {
  // A param1 that is no number is looked up as id 0.
  return item.IsFunctionMatch(MetaItem::ItemFunctionTypeEnum::Hero_Skill)
             ? MetaHeroSkill::Get(Engine::ParseInt32(item.param1).value_or(0))
             : nullptr;
}
std::string EffectOf(const MetaHeroSkill& skill) {
  return LocalizationManager::GetContent(skill.desc, ValueOf(skill));
}
std::string DescOf(const MetaItem& item) {
  const MetaHeroSkill* skill = SkillIn(item);
  return skill ? LocalizationManager::GetContent(item.desc, ValueOf(*skill)) : item.itemDesc;
}

}  // namespace Game::Meta
