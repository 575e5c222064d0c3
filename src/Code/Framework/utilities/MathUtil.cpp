/*
 * Rounds floating numbers to integers, applies a matrix to an object's local pose and finds where
 * a direction meets the border of a rectangle.
 */
#include "Code/Framework/utilities/MathUtil.h"

#include "engine/base/Text.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

// Halves go away from zero, 2.5 to 3 and -2.5 to -3, unlike the rounding to even in
// CollectionExtensions.
int32_t MathUtil::RoundToInt(float value) { return Engine::SaturateToInt32(std::round(value)); }
int64_t MathUtil::RoundToLong(double value) { return Engine::SaturateToInt64(std::round(value)); }

void MathUtil::SetTransformFromMatrix(Engine::Object& object, const Engine::Matrix& m) {
  object.SetLocalPosition(ExtractTranslationFromMatrix(m));
  object.SetLocalRotation(ExtractRotationFromMatrix(m));
  object.SetLocalScale(ExtractScaleFromMatrix(m));
}

Engine::Vector2 MathUtil::FindPointOnRectangle(Engine::Vector2 center, Engine::Vector2 size, float radius) {
  constexpr float pi = glm::pi<float>();
  while (radius < -pi) radius += 2 * pi;
  // The angle of the upper right corner separates the sides. For size (4, 2) it is about 0.46, so
  // the angle 0 meets the right side at (2, 0) and pi / 4 the top at (1, 1), both seen from the
  // middle.
  float corner = std::atan2(size.y, size.x), slope = std::tan(radius);
  Engine::Vector2 half = size / 2.0f, edge;
  if (radius > -corner && radius <= corner) {
    edge = {half.x, half.x * slope};
  } else if (radius > corner && radius <= pi - corner) {
    // Dividing by the slope keeps x near 0 where the tangent grows huge, around pi / 2.
    edge = {half.y / slope, half.y};
  } else if (radius > corner - pi && radius <= -corner) {
    edge = {-half.y / slope, -half.y};
  } else {
    edge = {-half.x, -half.x * slope};
  }
  return edge + half - center;
}

}  // namespace HotFix_Project
