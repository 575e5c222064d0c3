// Vectors, colours and rectangles, as the whole client uses them. Space is left-handed: x to the right, y up,
// z forward, away from a camera that is not turned. Angles are degrees.
#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cstdint>
#include <string_view>

namespace Engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Vector2Int = glm::ivec2;
using Quaternion = glm::quat;
using Matrix = glm::mat4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static Color FromBytes(int r, int g, int b, int a = 255) {
    return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
  }
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  bool operator==(const Color&) const = default;
};
Color Mix(const Color& from, const Color& to, float share);

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vector2 point) const {
    return point.x >= x && point.x < Right() && point.y >= y && point.y < Top();
  }
  bool operator==(const Rect&) const = default;
};

struct Ray {
  Vector3 origin{0}, direction{0, 0, 1};
  Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
  Vector3 normal{0, 1, 0};
  float distance = 0;  // of the origin, along the normal

  static Plane Through(Vector3 normal, Vector3 point);
  // How far along the ray it is hit: negative behind the origin, 0 when they run side by side.
  float Hit(const Ray& ray) const;
};

// A zero vector stays zero, where glm's own gives no number.
Vector3 Normalized(Vector3 vector);
Vector2 Normalized(Vector2 vector);
// Turned about z first, then x, then y.
Quaternion FromEuler(Vector3 degrees);
Vector3 ToEuler(const Quaternion& rotation);  // each in [0, 360)
Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
Quaternion AngleAxis(float degrees, Vector3 axis);
Matrix PoseMatrix(Vector3 position, const Quaternion& rotation, Vector3 scale);
inline Vector3 TransformPoint(const Matrix& matrix, Vector3 point) {
  return Vector3(matrix * Vector4(point, 1));
}
inline Vector3 TransformDirection(const Matrix& matrix, Vector3 direction) {
  return Vector3(matrix * Vector4(direction, 0));
}
inline float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
inline float Mix(float from, float to, float share) { return from + (to - from) * share; }
inline Vector3 Mix(Vector3 from, Vector3 to, float share) { return from + (to - from) * share; }

}  // namespace Engine
