/*
 * Chooses a border piece for each of a land's four corners, as a mask with at most one channel
 * set. GetCornerColor holds the main rule; GetColor applies it to all four corners, and
 * TryGetDirColorByPosAndRelation first gathers the neighbours from the land records. GetBlockColor
 * has a table of its own. All of them get their masks from TryGetColor, and SetBlockColor hands
 * four of them to a material.
 */
#include "map/draw/GenerateBlockTool.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Material.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Three neighbours decide a corner: the one across it and the two that share an edge with the land
// on either side of it.
struct Corner {
  int32_t diagonal, vertical, horizontal;
};
constexpr Corner corners[] = {{LandDirection::LeftDown, LandDirection::Down, LandDirection::Left},
                              {LandDirection::LeftUp, LandDirection::Up, LandDirection::Left},
                              {LandDirection::RightDown, LandDirection::Down, LandDirection::Right},
                              {LandDirection::RightUp, LandDirection::Up, LandDirection::Right}};

// Gives null for the four straight directions, which the callers answer with an empty mask.
const Corner* FindCorner(int32_t diagonal) {
  for (const Corner& corner : corners)
    if (corner.diagonal == diagonal) return &corner;
  return nullptr;
}

}  // namespace

const std::array<LandNeighbours::Way, 8> LandNeighbours::ways{{{LandDirection::LeftDown, {-1, -1}},
                                                               {LandDirection::Left, {-1, 0}},
                                                               {LandDirection::LeftUp, {-1, 1}},
                                                               {LandDirection::Down, {0, -1}},
                                                               {LandDirection::Up, {0, 1}},
                                                               {LandDirection::RightDown, {1, -1}},
                                                               {LandDirection::Right, {1, 0}},
                                                               {LandDirection::RightUp, {1, 1}}}};

Vector4 GenerateBlockTool::TryGetColor(int32_t renderType) {
  // In the order of BlockDirRenderType, which starts at 1. The last two are not in channel order:
  // Landscape is w and Portrait is z.
  constexpr Vector4 masks[] = {{0, 0, 0, 0}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}, {0, 0, 1, 0}};
  if (renderType >= BlockDirRenderType::None && renderType <= BlockDirRenderType::Portrait)
    return masks[renderType - 1];
  // An unknown type is logged and then looks like None.
  LogError("TryGetColor error type===============" + ToText(renderType));
  return masks[0];
}

Vector4 GenerateBlockTool::GetCornerColor(const LandNeighbours& neighbours, int32_t diagonal) {
  const Corner* corner = FindCorner(diagonal);
  if (!corner) return Vector4(0);
  bool vertical = neighbours[corner->vertical], horizontal = neighbours[corner->horizontal];
  // Inward stays when neither straight neighbour belongs, whatever the diagonal one is. The
  // diagonal counts only when both do: with it there is no border, without it the piece is
  // Outward.
  int32_t type = BlockDirRenderType::Inward;
  if (vertical && horizontal) {
    type = neighbours[diagonal] ? BlockDirRenderType::None : BlockDirRenderType::Outward;
  } else if (vertical) {
    type = BlockDirRenderType::Portrait;
  } else if (horizontal) {
    type = BlockDirRenderType::Landscape;
  }
  return TryGetColor(type);
}

LandDirectionColor GenerateBlockTool::GetColor(const LandNeighbours& neighbours) {
  return {GetCornerColor(neighbours, LandDirection::LeftDown),
          GetCornerColor(neighbours, LandDirection::LeftUp),
          GetCornerColor(neighbours, LandDirection::RightDown),
          GetCornerColor(neighbours, LandDirection::RightUp)};
}

LandDirectionColor GenerateBlockTool::GetBlockColor(const std::array<bool, 8>& neighbours) {
  // By the vertical neighbour, twice the horizontal one, and four times the one between them.
  constexpr int32_t types[] = {BlockDirRenderType::Inward,   BlockDirRenderType::Landscape,
                               BlockDirRenderType::Portrait, BlockDirRenderType::Outward,
                               BlockDirRenderType::Inward,   BlockDirRenderType::Landscape,
                               BlockDirRenderType::Portrait, BlockDirRenderType::None};
  auto corner = [&](size_t horizontal, size_t vertical, size_t diagonal) {
    // With only the vertical neighbour the index is 1, or 5 with the diagonal one, and both give
    // Landscape. GetCornerColor gives Portrait there, so the two rules cannot replace each other.
    return TryGetColor(types[neighbours[vertical] + 2 * neighbours[horizontal] + 4 * neighbours[diagonal]]);
  };
  // Clockwise from the upper one, 0 is up, 2 right, 4 down and 6 left, with the diagonals between
  // them. The corners follow the order of the fields in LandDirectionColor.
  return {corner(6, 4, 5), corner(6, 0, 7), corner(2, 4, 3), corner(2, 0, 1)};
}

void GenerateBlockTool::SetBlockColor(Material& material, const LandDirectionColor& color) {
  // The names are the shader's properties, so their spelling has to match it.
  material.values.vectors.Set("_LeftButtom", color.leftButtom);
  material.values.vectors.Set("_LeftUp", color.leftUp);
  material.values.vectors.Set("_RightButtom", color.rightButtom);
  material.values.vectors.Set("_RightUp", color.rightUp);
}

Vector4 GenerateBlockTool::TryGetDirColorByPosAndRelation(int32_t diagonal, int32_t x, int32_t y,
                                                          MapNodeRelation relation) {
  const Corner* corner = FindCorner(diagonal);
  if (!corner) return Vector4(0);
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  LandNeighbours neighbours;
  for (const auto& [direction, step] : LandNeighbours::ways) {
    // Only the three that touch the corner are looked up. The others stay unset, which does no
    // harm because GetCornerColor does not read them for this diagonal.
    if (direction != diagonal && direction != corner->vertical && direction != corner->horizontal) continue;
    MapLandNodeData* land = scene.GetMapLandTileDataByPos(x + step.x, y + step.y);
    // A tile without a record counts as another side, so the border is drawn towards it.
    neighbours.Set(direction, land && land->Relation() == relation);
  }
  return GetCornerColor(neighbours, diagonal);
}

}  // namespace HotFix_Project
