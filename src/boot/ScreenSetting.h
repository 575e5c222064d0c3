// How many pixels a device draws: fewer than its screen has, which then makes them larger.
#pragma once

#include "engine/base/Math.h"

namespace HotFix {

struct ScreenSetting {
  static constexpr float resolution_ratio = 0.75f, base_height = 1080;

  // For a screen of that size; the same size when all of it is drawn.
  static Engine::Vector2Int ScreenInch(Engine::Vector2Int screen, bool isSlowDevice);
};

}  // namespace HotFix
