// Calls that come later, in game time, on the main thread. A timer belongs to an owner and ends with it: a
// scene object, a component, or any class that derives from Referable or holds one.
//
//   handle.Cancel();
//   handle = CallEvery(this, 1, 1, forever, {this, &Panel::CountDown});
#pragma once

#include <memory>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

namespace Engine {

struct Timer;

// Names a timer; letting go of the handle leaves the timer running.
class TimerHandle {
 public:
  bool IsPending() const;
  void Cancel();   // harmless when there is nothing to cancel; a cancelled timer never calls
  void FireNow();  // due in the next round; repetition goes on

 private:
  friend class Timers;
  std::shared_ptr<Timer> timer;
};

constexpr int32_t forever = 2147483647;

// A delay of zero calls in the next round, never inside this call. The owner may be none.
TimerHandle CallAfter(const Referable* owner, double seconds, Callback<> callback);
// First after `delay`, then every `interval`, `count` times in all; at most once in a frame.
TimerHandle CallEvery(const Referable* owner, double delay, double interval, int32_t count,
                      Callback<> callback);
void CancelTimers(const Referable* owner);
// Every scene switch does this: all handles read idle afterwards.
void CancelAllTimers();

}  // namespace Engine
