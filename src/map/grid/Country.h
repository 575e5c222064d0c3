// Where rivers, lakes, roads and peaks lie on the server's map. The build of the terrain asks, so that nobody
// can own a lake, and so does the map's picture. It is the same for the same place, always.
//
// Cities stand in the middle of blocks of ten by ten lands. Roads lead from middle to middle, rivers run
// where blocks meet, so that neither ever crosses a city.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/base/Math.h"

namespace HotFix_Project::Country {

using Engine::Vector2Int;

// What the terrain says of a land that nobody can own, in the place of a row of its table.
enum Wild : int32_t { None, Water, Peak, Thicket };

constexpr int32_t side = 1500, block = 10, middle = 4, corner = 9;  // the last two in a block

// From 0 on, below 1.
inline float Chance(int32_t x, int32_t z, uint32_t seed) {
  uint32_t hash =
      static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(z) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash = (hash ^ hash >> 12) * 0x297A2D39u;
  return static_cast<float>((hash ^ hash >> 15) >> 8) / (1 << 24);
}

// Changes slowly, over so many lands.
inline float Hills(int32_t x, int32_t z, float size, uint32_t seed) {
  float right = static_cast<float>(x) / size, up = static_cast<float>(z) / size;
  float left = std::floor(right), low = std::floor(up);
  auto ease = [](float share) { return share * share * (3 - 2 * share); };
  auto i = static_cast<int32_t>(left), j = static_cast<int32_t>(low);
  right = ease(right - left);
  up = ease(up - low);
  return Engine::Mix(Engine::Mix(Chance(i, j, seed), Chance(i + 1, j, seed), right),
                     Engine::Mix(Chance(i, j + 1, seed), Chance(i + 1, j + 1, seed), right), up);
}

// The country, from 0 to 9 each.
inline int32_t Digit(float share) { return std::clamp(static_cast<int32_t>((share - 0.5f) * 13 + 5), 0, 9); }
inline int32_t High(int32_t x, int32_t z) {
  return Digit(Hills(x, z, 12, 401) * 0.75f + Hills(x, z, 5, 402) * 0.25f);
}
inline int32_t Wet(int32_t x, int32_t z) {
  return Digit(Hills(x, z, 10, 403) * 0.75f + Hills(x, z, 4, 404) * 0.25f);
}

inline int32_t BlockOf(int32_t land) { return (land >= 0 ? land : land - block + 1) / block; }

// Whether a land is on a winding way between two neighbouring nodes of a grid, whose first one is at (first,
// first).
template <class Runs>
bool IsOnWay(int32_t x, int32_t z, int32_t first, uint32_t seed, Runs runs) {
  for (bool upwards : {false, true}) {
    int32_t along = (upwards ? z : x) - first, across = (upwards ? x : z) - first;
    int32_t node = BlockOf(along), line = BlockOf(across + block / 2);
    Vector2Int from = upwards ? Vector2Int(line, node) : Vector2Int(node, line);
    const auto bend =
        static_cast<float>(static_cast<int32_t>(Chance(from.x, from.y, seed + upwards) * 5) - 2);
    auto wayAt = [&](int32_t step) {
      return static_cast<int32_t>(std::lround(bend * std::sin(static_cast<float>(step) * 0.31415927f)));
    };
    int32_t step = along - node * block, away = across - line * block, now = wayAt(step),
            next = wayAt(step + 1);
    if (away >= std::min(now, next) && away <= std::max(now, next) && runs(from, upwards)) return true;
  }
  return false;
}

inline bool IsRoad(int32_t x, int32_t z) {
  return IsOnWay(x, z, middle, 10,
                 [](Vector2Int node, bool upwards) { return Chance(node.x, node.y, 12 + upwards) < 0.5f; });
}

// Rivers are the borders of old countries, which are many blocks large: so they never end.
inline bool IsRiver(int32_t x, int32_t z) {
  return IsOnWay(x, z, corner, 20, [](Vector2Int node, bool upwards) {
    auto country = [](int32_t i, int32_t j) { return Hills(i, j, 4.3f, 22) > 0.5f; };
    return country(node.x + 1, node.y + 1) !=
           (upwards ? country(node.x, node.y + 1) : country(node.x + 1, node.y));
  });
}

inline bool IsLake(int32_t x, int32_t z) {
  int32_t i = BlockOf(x - corner + block / 2), j = BlockOf(z - corner + block / 2);
  if (Chance(i, j, 30) > 0.2f) return false;
  auto right = static_cast<float>(x - corner - i * block), up = static_cast<float>(z - corner - j * block);
  return std::hypot(right, up * 1.2f) + Hills(x, z, 2.5f, 31) * 2 < 2.2f + 2.4f * Chance(i, j, 32);
}

inline bool IsSea(int32_t x, int32_t z) {
  auto toEdge = static_cast<float>(std::min({x, z, side - 1 - x, side - 1 - z}));
  return toEdge < 8 + 30 * Hills(x, z, 31, 40) + 8 * Hills(x, z, 7, 41);
}

// The lands on which a city may come to stand.
inline bool IsSite(int32_t x, int32_t z) {
  return std::abs(x - BlockOf(x) * block - middle) <= 1 && std::abs(z - BlockOf(z) * block - middle) <= 1;
}

inline Wild WildAt(int32_t x, int32_t z) {
  if (IsSea(x, z) || IsRiver(x, z)) return Water;
  if (IsSite(x, z) || IsRoad(x, z)) return None;
  if (IsLake(x, z)) return Water;
  int32_t high = High(x, z);
  return high == 9 ? Peak : high < 8 && Wet(x, z) == 9 ? Thicket : None;
}

}  // namespace HotFix_Project::Country
