// The game code's own round of calls, once in every frame and once more when all updates are over. The calls
// come in the order in which they were added, each as often as it was added. What one throws reaches the
// frame loop when the round is over.
#pragma once

#include "engine/base/Event.h"

namespace HotFix_Project {

class UpdateManager {
 public:
  using Action = Engine::Callback<>;

  // None is ignored. Removing takes away the last equal one.
  static void AddUpdate(Action action);
  static void RemoveUpdate(const Action& action);
  static void AddLateUpdate(Action action);
  static void RemoveLateUpdate(const Action& action);

  static float deltaTime();  // of the frame, in seconds of game time

  static void Update();
  static void LateUpdate();
  static void ClearAll();
};

}  // namespace HotFix_Project
