// Which piece of border each corner of a land has, by which of its eight neighbours belong to the same side.
// The pieces are masks that the block's shader reads.
#pragma once

#include <array>

#include "map/grid/MapConfig.h"

namespace Engine {
class Material;
}

namespace HotFix_Project {

enum class MapNodeRelation : int32_t;

// Which neighbours are of the same side, by their LandDirection.
class LandNeighbours {
 public:
  struct Way {
    int32_t direction;
    Engine::Vector2Int step;
  };
  static const std::array<Way, 8> ways;  // column after column, each from below

  bool operator[](int32_t direction) const { return same & 1u << direction; }
  void Set(int32_t direction, bool isSame) {
    same = isSame ? same | 1u << direction : same & ~(1u << direction);
  }

 private:
  uint32_t same = 0;
};

struct BlockDirRenderType {
  static constexpr int32_t None = 1, Inward = 2, Outward = 3, Landscape = 4, Portrait = 5;
};

struct LandDirectionColor {
  Engine::Vector4 leftButtom{0}, leftUp{0}, rightButtom{0}, rightUp{0};
  bool operator==(const LandDirectionColor&) const = default;
};

struct GenerateBlockTool {
  static LandDirectionColor GetColor(const LandNeighbours& neighbours);
  // Of one corner, named by its diagonal; none for other directions.
  static Engine::Vector4 GetCornerColor(const LandNeighbours& neighbours, int32_t corner);
  static Engine::Vector4 TryGetColor(int32_t renderType);
  // For a material that shows the borders by itself.
  static void SetBlockColor(Engine::Material& material, const LandDirectionColor& color);
  // The same by another rule, for eight neighbours clockwise, the upper one first.
  static LandDirectionColor GetBlockColor(const std::array<bool, 8>& neighbours);
  // From the land records around the tile.
  static Engine::Vector4 TryGetDirColorByPosAndRelation(int32_t corner, int32_t x, int32_t y,
                                                        MapNodeRelation relation);
};

}  // namespace HotFix_Project
