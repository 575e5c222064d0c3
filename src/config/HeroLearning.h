// What a book teaches a hero.
#pragma once

#include <string>

#include "config/HeroTables.h"
#include "config/ItemTables.h"

namespace Game::Meta {

const MetaHeroSkill* SkillIn(const MetaItem& item);  // none where it isn't a book that teaches one
std::string EffectOf(const MetaHeroSkill& skill);
// Ends the description of such a book; empty for anything else.
std::string LessonOf(const MetaItem& item);

}  // namespace Game::Meta
