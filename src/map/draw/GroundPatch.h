// Paints the ground of a server's map for its shader: a piece of it at a time, with one pixel for each land. The
// colours tell where woods, fields, roads and waters are, and how far their edges.
#pragma once

#include <array>
#include <vector>

#include "engine/draw/Texture.h"
#include "map/draw/Countryside.h"

namespace HotFix_Project {

class GroundPatch {
 public:
  static constexpr int32_t lands = 16;     // both ways
  static constexpr int32_t cellLands = 4;  // drawn as land, sea or both
  static constexpr int32_t cells = lands / cellLands;

  GroundPatch(const Countryside& country, Engine::Vector2Int patch);

  Engine::Image Shapes() const;   // solid ground, woods and fields
  Engine::Image Grounds() const;  // rocks, roads, and how far out at sea it is
  // A bit for each cell that has water near, or land.
  uint32_t WetCells() const;
  uint32_t DryCells() const;

  // How the edges of woods, fields and waters wind: to the right in red, upwards in green; blue is a slow
  // change of tone. It repeats after 32 lands, without a seam.
  static Engine::Image Bend();

 private:
  static constexpr int32_t reach = 3, wide = lands + 2 * reach;
  struct Step {
    int32_t x, z;
    float units;
  };
  static size_t PlaceOf(int32_t x, int32_t z) { return static_cast<size_t>((x + reach) * wide + z + reach); }
  static const std::vector<Step>& Steps();  // to the lands around one, nearest first
  // Places count from the patch's first land.
  Ground At(int32_t x, int32_t z) const { return around[PlaceOf(x, z)]; }
  template <class Test>
  float Inside(int32_t x, int32_t z, float most, Test belongs) const;
  float Shade(int32_t x, int32_t z, Ground ground) const;
  template <class Test>
  uint32_t CellsNear(int32_t distance, Test belongs) const;

  Engine::Vector2Int first;
  std::array<Ground, static_cast<size_t>(wide* wide)> around;
};

}  // namespace HotFix_Project
