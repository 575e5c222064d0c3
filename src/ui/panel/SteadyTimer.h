// One call that comes later in game time, whatever becomes of the scene: switching it cancels all timers,
// which must not leave a window halfway. It ends with its owner.
#pragma once

#include <functional>
#include <utility>

#include "Code/Framework/core/Tick.h"

namespace HotFix_Project {

class SteadyTimer {
 public:
  SteadyTimer() = default;
  SteadyTimer(const SteadyTimer&) = delete;
  ~SteadyTimer() { Cancel(); }

  // Takes the place of a call that is still to come.
  void Call(float seconds, std::function<void()> action) {
    Cancel();
    auto call = [this, action = std::move(action)] {
      id = 0;
      action();
    };
    id = ::Frame::Tools::Tick::AddDelayCallback(call, seconds, false);
  }
  void Cancel() {
    if (id) ::Frame::Tools::Tick::RemoveCallback(std::exchange(id, 0));
  }
  bool IsPending() const { return id != 0; }

 private:
  int32_t id = 0;
};

}  // namespace HotFix_Project
