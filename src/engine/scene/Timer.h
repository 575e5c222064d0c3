// Calls that come later, in game time, on the main thread. A timer belongs to an owner and ends with it.
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

namespace Engine {

class TimerHandle {
 public:
  bool IsPending() const;
  void Cancel();   // harmless when there is nothing to cancel; a cancelled timer never calls
  void FireNow();  // due in the next round; repetition goes on

 private:
  friend class Timers;
  int64_t id = 0;
};

constexpr int32_t forever = 2147483647;

// A delay of zero calls in the next round, never inside this call. The owner may be none.
TimerHandle CallAfter(const Referable* owner, double seconds, Callback<> callback);
// First after `delay`, then every `interval`, `count` times in all.
TimerHandle CallEvery(const Referable* owner, double delay, double interval, int32_t count,
                      Callback<> callback);
void CancelTimers(const Referable* owner);
// Every scene switch does this: all handles read idle afterwards.
void CancelAllTimers();

}  // namespace Engine
