#include "boot/ScreenSetting.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace HotFix {

namespace {

// The screens that phones and tablets have: the widest that is drawn as it is, and the widest that slow
// devices draw at the first reduction.
struct Shape {
  double tenthsOfAspect;
  float plainWidth, slowWidth;
};
constexpr Shape shapes[] = {{17, 1334, 1080}, {18, 1334, 1080}, {15, 1280, 960}, {13, 1280, 960}};

}  // namespace

Engine::Vector2Int ScreenSetting::ScreenInch(Engine::Vector2Int screen, bool isSlowDevice) {
  Engine::Vector2 size(screen);
  double tenthsOfAspect = Engine::RoundHalfToEven(size.x / size.y * 10);
  size *= std::min(1.0f, base_height / size.y);
  const Shape* shape = std::ranges::find(shapes, tenthsOfAspect, &Shape::tenthsOfAspect);
  if (shape == std::end(shapes)) return size * resolution_ratio;
  if (size.x <= shape->plainWidth) return screen;
  size *= resolution_ratio;
  if (!isSlowDevice || size.x <= shape->slowWidth) return size;
  size *= resolution_ratio;
  // Some of 16 to 9 are still too wide.
  return tenthsOfAspect >= 17 && size.x > shape->slowWidth ? size * resolution_ratio : size;
}

}  // namespace HotFix
