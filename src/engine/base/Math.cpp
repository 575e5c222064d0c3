/*
 * Does the arithmetic for colours, planes, rotations and poses on top of glm. Vectors pass through
 * Normalized where a unit length is needed, so that degenerate input gives zero or a fallback
 * instead of NaN.
 */
#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Color Mix(const Color& from, const Color& to, float share) {
  return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share),
          Mix(from.a, to.a, share)};
}

Plane Plane::Through(Vector3 normal, Vector3 point) {
  normal = Normalized(normal);
  return {normal, -glm::dot(normal, point)};
}

// Points on the plane satisfy dot(point, normal) + distance = 0. For a plane through (0, 2, 0)
// facing up, distance is -2; a ray from (0, 5, 0) straight down gives (-5 + 2) / -1 = 3.
float Plane::Hit(const Ray& ray) const {
  float approach = glm::dot(ray.direction, normal);
  if (std::fabs(approach) < 1e-7f) return 0;
  return (-glm::dot(ray.origin, normal) - distance) / approach;
}

Vector3 Normalized(Vector3 vector) {
  float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector3(0);
}

Vector2 Normalized(Vector2 vector) {
  float length = glm::length(vector);
  return length > 1e-5f ? vector / length : Vector2(0);
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
  return glm::angleAxis(glm::radians(degrees), Normalized(axis));
}

Quaternion FromEuler(Vector3 degrees) {
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

Vector3 ToEuler(const Quaternion& rotation) {
  glm::mat3 m = glm::mat3_cast(rotation);
  // Rounding can carry the sine a little past 1, where asin gives NaN.
  float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
  Vector3 radians(std::asin(sine), 0, 0);
  if (std::fabs(sine) < 0.99999f) {
    radians.y = std::atan2(m[2][0], m[2][2]);
    radians.z = std::atan2(m[0][1], m[1][1]);
  } else {
    // Looking straight up or down, y and z turn about the same line, so z stays 0 and y takes the
    // whole turn.
    radians.y = std::atan2(-m[0][2], m[0][0]);
  }
  Vector3 degrees = glm::degrees(radians);
  for (int i = 0; i < 3; i++) {
    if (degrees[i] < 0) degrees[i] += 360;
    // A tiny negative angle plus 360 rounds to 360 itself, which has to become 0.
    if (degrees[i] >= 360) degrees[i] -= 360;
  }
  return degrees;
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
  forward = Normalized(forward);
  if (forward == Vector3(0)) return Quaternion(1, 0, 0, 0);
  Vector3 right = Normalized(glm::cross(up, forward));
  if (right == Vector3(0)) right = Normalized(glm::cross(Vector3(0, 0, forward.y > 0 ? -1 : 1), forward));
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Matrix PoseMatrix(Vector3 position, const Quaternion& rotation, Vector3 scale) {
  Matrix matrix = glm::mat4_cast(rotation);
  // Scaling the columns of the rotation scales first and turns afterwards.
  matrix[0] *= scale.x;
  matrix[1] *= scale.y;
  matrix[2] *= scale.z;
  matrix[3] = Vector4(position, 1);
  return matrix;
}

}  // namespace Engine
