// Time that no pause and no slow motion touches, and the game's one stopwatch.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Clock.h"

namespace HotFix_Project {

struct RealTime {
  static double Now() { return Engine::Time().unscaledNow; }  // in seconds, as of this frame

  static void Reset();
  // Since the last Reset, or else since they were first asked for.
  static double ElapsedSeconds();
  static int64_t ElapsedMilliseconds() { return static_cast<int64_t>(ElapsedSeconds() * 1000); }
};

}  // namespace HotFix_Project
