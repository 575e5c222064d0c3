// What a hero can learn: how far, and what it takes, as more than that is lost on him; and what a book teaches.
#pragma once

#include <cstdint>
#include <string>

#include "config/HeroTables.h"
#include "config/ItemTables.h"

namespace Game::Meta {

struct Learner {
  int32_t level = 1, stars = 1;
  int64_t experience = 0;  // on his level
};

int32_t HighestLevel(const Learner& hero);  // with his stars
int32_t BooksToHighestLevel(const Learner& hero, const MetaItem& book);

const MetaHeroSkill* SkillIn(const MetaItem& item);  // none where it isn't a book that teaches one
std::string EffectOf(const MetaHeroSkill& skill);
// Ends the description of such a book; empty for anything else.
std::string LessonOf(const MetaItem& item);

}  // namespace Game::Meta
