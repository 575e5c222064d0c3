// Distances on the ground, rounding, matrices, and the neighbours of a map tile.
#pragma once

#include <array>
#include <cmath>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

struct MathUtil {
  static bool IsApproximatelyEqualTo(double a, double b, double maximumDifferenceAllowed = 0.00001) {
    return std::fabs(a - b) < maximumDifferenceAllowed;
  }

  // The ground is the plane y = 0; the interface lies in x and y.
  static Engine::Vector3 GetXZPosition(Engine::Vector3 p) { return {p.x, 0, p.z}; }
  static float DistanceXZ(Engine::Vector3 from, Engine::Vector3 to) {
    return std::sqrt(SqrDistanceXZ(from, to));
  }
  static float SqrDistanceXZ(Engine::Vector3 from, Engine::Vector3 to) {
    return (from.x - to.x) * (from.x - to.x) + (from.z - to.z) * (from.z - to.z);
  }
  static float SqrDistanceUI(Engine::Vector3 from, Engine::Vector3 to) {
    return (from.x - to.x) * (from.x - to.x) + (from.y - to.y) * (from.y - to.y);
  }
  static float Distance2D(float x1, float y1, float x2, float y2) { return std::hypot(x1 - x2, y1 - y2); }
  static Engine::Quaternion LookRotationXZ(Engine::Vector3 direction) {
    return Engine::LookRotation(GetXZPosition(direction));
  }
  // From the middle of a rectangle to its edge, in the direction of an angle (in radians, from the right
  // upwards). The center is half the size.
  static Engine::Vector2 FindPointOnRectangle(Engine::Vector2 center, Engine::Vector2 size, float radius);
  static void ReverseXY(Engine::Vector2Int& vector) { std::swap(vector.x, vector.y); }

  // Halves go away from zero.
  static int32_t RoundToInt(float value);
  static int64_t RoundToLong(double value);

  static Engine::Vector3 ExtractTranslationFromMatrix(const Engine::Matrix& m) {
    return Engine::Vector3(m[3]);
  }
  static Engine::Quaternion ExtractRotationFromMatrix(const Engine::Matrix& m) {
    return Engine::LookRotation(Engine::Vector3(m[2]), Engine::Vector3(m[1]));
  }
  static Engine::Vector3 ExtractScaleFromMatrix(const Engine::Matrix& m) {
    return {glm::length(m[0]), glm::length(m[1]), glm::length(m[2])};
  }
  static void SetTransformFromMatrix(Engine::Object& object, const Engine::Matrix& m);
  static Engine::Matrix TranslationMatrix(Engine::Vector3 offset) {
    return Engine::PoseMatrix(offset, Engine::Quaternion(1, 0, 0, 0), Engine::Vector3(1));
  }
};

struct MathExtensions {
  static Engine::Vector3 Add(Engine::Vector3 point, Engine::Vector2 offset) {
    return point + Engine::Vector3(offset, 0);
  }
  static Engine::Vector3 Subtract(Engine::Vector3 point, Engine::Vector2 offset) {
    return point - Engine::Vector3(offset, 0);
  }
};

}  // namespace HotFix_Project

namespace Frame::Utils {

struct FloatExtend {
  static bool FloatEqual(float f1, float f2, float precision) { return std::fabs(f1 - f2) <= precision; }
};

struct GameCommonUtils {
  // The eight neighbours of a tile, for an even and for an odd x: first the six that touch it where odd
  // columns stand half a tile higher, then the two that are left.
  static constexpr std::array<std::array<std::array<int32_t, 2>, 8>, 2> Tile_OFFSET{
      {{{{1, 0}, {0, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {-1, 1}, {1, 1}}},
       {{{1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {0, -1}, {1, 0}, {-1, -1}, {1, -1}}}}};
  // Of the table for this parity, this neighbour: 0 its x, 1 its y.
  static int32_t GetTileOffsetVal(int32_t parity, int32_t neighbour, int32_t axis) {
    return Tile_OFFSET.at(static_cast<size_t>(parity))
        .at(static_cast<size_t>(neighbour))
        .at(static_cast<size_t>(axis));
  }
};

}  // namespace Frame::Utils
