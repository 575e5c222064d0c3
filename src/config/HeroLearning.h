// How far a hero can learn, and what it takes: more than that is lost on him.
#pragma once

#include <cstdint>

#include "config/ItemTables.h"

namespace Game::Meta {

struct Learner {
  int32_t level = 1, stars = 1;
  int64_t experience = 0;  // on his level
};

int32_t HighestLevel(const Learner& hero);  // with his stars
int64_t ExperienceToHighestLevel(const Learner& hero);
int32_t BooksToHighestLevel(const Learner& hero, const MetaItem& book);

}  // namespace Game::Meta
