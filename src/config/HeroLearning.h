// What a book teaches a hero.
#pragma once

#include <string>

#include "config/HeroTables.h"
#include "config/ItemTables.h"

namespace Game::Meta {

const MetaHeroSkill* SkillIn(const MetaItem& item);  // none where it isn't a book that teaches one
std::string EffectOf(const MetaHeroSkill& skill);
std::string DescOf(const MetaItem& item);  // what is said of it: in a book's words, with how much it brings

}  // namespace Game::Meta
