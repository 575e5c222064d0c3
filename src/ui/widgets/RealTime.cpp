/*
 * Measures real time from a start that the whole program shares and Reset renews.
 */
#include "ui/widgets/RealTime.h"

#include "engine/base/Global.h"

namespace HotFix_Project {

namespace {

struct Stopwatch {
  double start = Engine::Time().RealTime();
};
constinit Engine::Global<Stopwatch> watcher;

}  // namespace

void RealTime::Reset() { *watcher = Stopwatch(); }
double RealTime::ElapsedSeconds() {
  // Read before the clock: the first access creates the stopwatch, and a time taken earlier than
  // its start would give a negative result.
  double start = watcher->start;
  return Engine::Time().RealTime() - start;
}

}  // namespace HotFix_Project
