// Distances and angles as the map's rules take them, and the part of a line that a rectangle shows.
#pragma once

#include "Code/Framework/utilities/MathUtil.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

struct Vector3Utils {
  static float XOZDistance(Engine::Vector3 p1, Engine::Vector3 p2);  // on the ground
  static float YDistance(Engine::Vector3 p1, Engine::Vector3 p2) { return std::abs(p1.y - p2.y); }
  static float Distance(Engine::Vector3 p1, Engine::Vector3 p2) { return glm::distance(p1, p2); }
  static bool IsInRaduisRange(Engine::Vector3 p1, Engine::Vector3 p2, float radius);
  static float Angle(Engine::Vector3 a, Engine::Vector3 b);  // in degrees; 90 to a zero vector
};

using ::Frame::Utils::FloatExtend;

struct RectLine {
  float minX = 0, minY = 0, maxX = 0, maxY = 0;

  void CheckRectPos();  // puts swapped sides right
  bool IsRectContainPoint(float x, float y) const { return minX <= x && x <= maxX && minY <= y && y <= maxY; }
  // Cuts off what lies outside. False, and nothing changed, when all of it does; a line along an edge does.
  bool UpdateShowLineInfo(float& x0, float& y0, float& x1, float& y1) const;

  static bool IsZero(float v) { return -0.000001f < v && v < 0.000001f; }
  // One edge's say on which part of a line is left, from the share tE of its way to tL; false: none is.
  static bool ClipSurplus(float num, float denom, float& tE, float& tL);
};

}  // namespace HotFix_Project
