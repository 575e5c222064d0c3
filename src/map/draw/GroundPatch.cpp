/*
 * Makes the pictures that describe the ground of one square patch of lands. The constructor copies
 * the grounds of the patch and of a rim around it, so that later questions can reach past the
 * edge. Inside measures how far a land is from a change of ground, Shade turns that into a colour,
 * and Shapes and Grounds store the results in channels. CellsNear marks the parts of the patch
 * that are near some ground. Bend reads none of this and makes a picture of smooth noise.
 */
#include "map/draw/GroundPatch.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "map/data/MapSceneGameData.h"
#include "map/grid/Country.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Image;
using Engine::Vector2Int;

namespace {

bool IsSea(Ground ground) { return ground == Ground::Sea; }

}  // namespace

Image GroundPatch::Bend() {
  constexpr int32_t side = 256;
  Image image(side, side);
  auto hills = [](int32_t x, int32_t z, int32_t size, uint32_t seed) {
    auto ease = [size](int32_t place) {
      float part = static_cast<float>(place % size) / static_cast<float>(size);
      // Flat at both ends, so neighbouring squares meet without a crease.
      return part * part * (3 - 2 * part);
    };
    const int32_t period = side / size;
    auto at = [&](int32_t right, int32_t up) {
      // The corners wrap around, so the picture repeats without a seam: at size 8 there are 32,
      // and the one after 31 is 0 again. This needs sizes that divide the side.
      return Country::Chance((x / size + right) % period, (z / size + up) % period, seed);
    };
    return Engine::Mix(Engine::Mix(at(0, 0), at(1, 0), ease(x)), Engine::Mix(at(0, 1), at(1, 1), ease(x)),
                       ease(z));
  };
  // The two weights in each channel add up to 1, which keeps the sum within the range of Chance.
  // The last row holds z 0.
  for (int32_t x = 0; x < side; x++)
    for (int32_t z = 0; z < side; z++)
      image.Set(x, side - 1 - z,
                {hills(x, z, 8, 61) * 0.75f + hills(x, z, 4, 62) * 0.25f,
                 hills(x, z, 8, 63) * 0.75f + hills(x, z, 4, 64) * 0.25f,
                 hills(x, z, 16, 65) * 0.65f + hills(x, z, 8, 66) * 0.35f, 1});
  return image;
}

GroundPatch::GroundPatch(const Countryside& country, Vector2Int patch) : first(patch * lands) {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // The rim is as wide as the furthest step, so Inside stays within the array for every land of
  // the patch.
  for (int32_t x = -reach; x < lands + reach; x++)
    for (int32_t z = -reach; z < lands + reach; z++)
      around[PlaceOf(x, z)] = country.At(scene, first.x + x, first.y + z).ground;
}

const std::vector<GroundPatch::Step>& GroundPatch::Steps() {
  static const std::vector<Step> steps = [] {
    std::vector<Step> all;
    // Middles are 2 apart and the edge lies 1 before the next middle: a straight neighbour is 1
    // away, a diagonal one about 1.83.
    for (int32_t x = -reach; x <= reach; x++)
      for (int32_t z = -reach; z <= reach; z++)
        if (x || z) all.push_back({x, z, 2 * std::hypot(static_cast<float>(x), static_cast<float>(z)) - 1});
    // Nearest first, so that Inside can stop at the first land that differs.
    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.units < b.units; });
    return all;
  }();
  return steps;
}

// How far a land's middle lies inside the ground that belongs, or, negative, outside: 1 for one at the edge, since
// a land is 2 wide.
template <class Test>
float GroundPatch::Inside(int32_t x, int32_t z, float most, Test belongs) const {
  const bool is = belongs(At(x, z));
  for (const Step& step : Steps()) {
    if (step.units >= most) break;
    if (belongs(At(x + step.x, z + step.z)) != is) return is ? step.units : -step.units;
  }
  return is ? most : -most;
}

// The same as a colour: a half is the edge.
float GroundPatch::Shade(int32_t x, int32_t z, Ground ground) const {
  // The limit of 2 maps to 0 and 1. A land just inside gets 0.75 and one just outside 0.25, which
  // puts the half between them.
  return Inside(x, z, 2, [ground](Ground is) { return is == ground; }) / 4 + 0.5f;
}

Image GroundPatch::Shapes() const {
  Image image(lands, lands);
  for (int32_t x = 0; x < lands; x++)
    for (int32_t z = 0; z < lands; z++)
      image.Set(x, lands - 1 - z,
                {1 - Shade(x, z, Ground::Sea), Shade(x, z, Ground::Wood), Shade(x, z, Ground::Field), 1});
  return image;
}

Image GroundPatch::Grounds() const {
  Image image(lands, lands);
  for (int32_t x = 0; x < lands; x++) {
    for (int32_t z = 0; z < lands; z++) {
      // A bridge is both road and sea.
      const Vector2Int land = first + Vector2Int(x, z);
      // At calls such a land sea, so Shade would put it outside the road. It gets 0.75 instead,
      // like a road land at the edge. The open sea is excepted.
      const bool isBridge = IsSea(At(x, z)) && Country::IsRoad(land.x, land.y) &&
                            Country::IsRiver(land.x, land.y) && !Country::IsSea(land.x, land.y);
      const float road = isBridge ? 0.75f : Shade(x, z, Ground::Road);
      // Blue grows with the distance from the shore: 0 on the first land ashore, 0.4 on the first
      // of the sea, and 1 where no shore is nearer than 4.
      image.Set(x, lands - 1 - z, {Shade(x, z, Ground::Rock), road, (Inside(x, z, 4, IsSea) + 1) / 5, 1});
    }
  }
  return image;
}

// Those that have such ground in them or so many lands around them.
template <class Test>
uint32_t GroundPatch::CellsNear(int32_t distance, Test belongs) const {
  uint32_t found = 0;
  for (int32_t cell = 0; cell < cells * cells; cell++) {
    // Cells count upwards within a column, then to the right. Each has one bit, so there can be at
    // most 32, and the distance must not exceed the rim.
    const int32_t left = cell / cells * cellLands, low = cell % cells * cellLands;
    for (int32_t x = left - distance; x < left + cellLands + distance; x++)
      for (int32_t z = low - distance; z < low + cellLands + distance; z++)
        if (belongs(At(x, z))) found |= 1u << cell;
  }
  return found;
}

uint32_t GroundPatch::WetCells() const { return CellsNear(1, IsSea); }
// The board's side reaches into the sea below the coast, so land counts from further away.
uint32_t GroundPatch::DryCells() const { return CellsNear(2, std::not_fn(IsSea)); }

}  // namespace HotFix_Project
