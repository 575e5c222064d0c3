// Numbers from 0 on, below 1, that look like chance and are the same in every build.
#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/base/Math.h"

namespace Content {

inline float Chance(int32_t x, int32_t z, uint32_t seed) {
  uint32_t hash = (static_cast<uint32_t>(x) * 0x9E3779B1u) ^ (static_cast<uint32_t>(z) * 0x85EBCA77u) ^ seed;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash = (hash ^ hash >> 12) * 0x297A2D39u;
  return static_cast<float>((hash ^ hash >> 15) >> 8) / (1 << 24);
}

// Changes slowly from place to place, over a distance of about 1.
inline float Hills(Engine::Vector2 place, uint32_t seed) {
  Engine::Vector2 cell = glm::floor(place), share = place - cell;
  share = share * share * (3.0f - 2.0f * share);
  auto x = static_cast<int32_t>(cell.x), z = static_cast<int32_t>(cell.y);
  return Engine::Mix(Engine::Mix(Chance(x, z, seed), Chance(x + 1, z, seed), share.x),
                     Engine::Mix(Chance(x, z + 1, seed), Chance(x + 1, z + 1, seed), share.x), share.y);
}

// From 0 to 1 on the way between two values, without corners.
inline float SmoothStep(float from, float to, float value) {
  float share = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
  return share * share * (3 - 2 * share);
}

}  // namespace Content
