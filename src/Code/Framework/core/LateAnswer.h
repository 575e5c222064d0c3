// A touch has asked the game server for something, and the answer takes long. It is told once it does, and again when
// the wait is over, however it ended.
#pragma once

#include "Code/Framework/core/ModuleEvent.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

struct ME_LateAnswer : ModuleEvent {
  Engine::Vector2 touched{0};  // a point of the screen
  bool isAwaited = true;
};

// Whether a link has ended before such an answer came. Then nobody knows whether the server has heard of it. Tells so
// once.
bool TakeLostAnswer();

}  // namespace HotFix_Project
