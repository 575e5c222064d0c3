// From now on no frame ends before the screen would show it: other threads have as much time for their work as in a
// window.
#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/scene/Loop.h"

inline void RunAsInAWindow() {
  Engine::Loop().Add(Engine::Stage::FrameEnd, [next = std::chrono::steady_clock::now()]() mutable {
    next = std::max(next + std::chrono::microseconds(16'667), std::chrono::steady_clock::now());
    std::this_thread::sleep_until(next);
  });
}
