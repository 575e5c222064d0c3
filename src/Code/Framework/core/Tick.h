// The framework root's own round of calls, which scene switches don't touch: those of every frame, late ones,
// those of every fixed step, and timed ones that count real time or game time. What a call throws is logged,
// and the others go on.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Event.h"

namespace Frame::Tools {

class Tick {
 public:
  using Action = Engine::Callback<>;

  // An action is in its list once, however often it is added.
  static void AddUpdate(Action action);
  static void RemoveUpdate(const Action& action);
  static void AddLateUpdate(Action action);
  static void RemoveLateUpdate(const Action& action);
  static void AddFixUpdate(Action action);
  static void RemoveFixUpdate(const Action& action);

  // Calls every `interval` seconds, 0 for every round; `repeat` times, 0 for ever. Late calls are not made up
  // for. The number returned removes it again.
  static int32_t AddCallback(Action action, float interval, uint32_t repeat, bool ignoreTimeScale = true);
  static int32_t AddDelayCallback(Action action, float interval, bool ignoreTimeScale = true) {
    return AddCallback(std::move(action), interval, 1, ignoreTimeScale);
  }
  static void RemoveCallback(const Action& action);  // the last equal one
  static void RemoveCallback(int32_t id);

  // How fast game time goes. Throws for 0.
  static void SetTimeScale(float scale);

  // Called by the root.
  static void Update();
  static void LateUpdate();
  static void FixedUpdate();
};

}  // namespace Frame::Tools
