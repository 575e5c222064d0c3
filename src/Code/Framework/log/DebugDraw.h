// Lines and numbers on the map for developers. A line shows for the frame in which it is drawn, to cameras
// that see the default layer.
#pragma once

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

namespace HotFix_Project {

struct DebugDrawUtil {
  static void DrawLine(Engine::Vector3 from, Engine::Vector3 to, Engine::Color color);
  // On the ground, whatever the height of the center.
  static void DrawCircle(Engine::Vector3 center, float radius, Engine::Color color);
  static void DrawRect(Engine::Vector3 center, float sizeX, float sizeZ, Engine::Color color);
};

// Writes the place of a tile on the text that stands on the same object, where there is one.
class DebugGridPos : public Engine::Component {
 public:
  Engine::Vector2Int gridPos{0};

  void RefreshPos(int32_t x, int32_t y);
  void RefreshColor(Engine::Color color);
};

}  // namespace HotFix_Project

namespace Frame::Utils {

struct GameGizmosUtils {
  static void Rect(Engine::Vector3 center, float width, float height, Engine::Color color) {
    HotFix_Project::DebugDrawUtil::DrawRect(center, width, height, color);
  }
};

}  // namespace Frame::Utils
