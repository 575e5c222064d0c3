// What a new lord of the server's world learns, one thing after the other: the steward says what there is to do, and a
// finger leads there until it is done. What he has found out by himself is left out. A restart goes on where he was.
#pragma once

#include <functional>

#include "engine/base/Math.h"

namespace HotFix_Project {

struct FirstLessons {
  using FindLand = std::function<Engine::Vector2Int()>;  // that he would win most easily, or (0, 0)
  static void Begin(FindLand easiestLand);               // nothing for whoever knows the game
};

}  // namespace HotFix_Project
