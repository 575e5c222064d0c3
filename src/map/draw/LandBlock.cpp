#include "map/draw/LandBlock.h"

#include "engine/base/Global.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "map/data/MapNodeData.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// A quarter of a land, in its corner, for each kind of border. Its place on the texture tells the shader how
// far the edges are: both ways, or from a corner that the border goes round.
constexpr float beyond = 2;  // added to places of the second kind, which are negative

Mesh& MakeQuarter(Vector2 corner, int32_t piece) {
  Mesh& mesh = Mesh::Create("LandBlock");
  auto vertex = [&](float x, float z) {
    Vector2 toEdge = 1.0f - Vector2(x, z);  // at most 1
    if (piece == BlockDirRenderType::Landscape) toEdge.x = 1;
    if (piece == BlockDirRenderType::Portrait) toEdge.y = 1;
    if (piece == BlockDirRenderType::Outward) toEdge.x = -toEdge.x - beyond;
    if (piece == BlockDirRenderType::None) toEdge = Vector2(1);
    return Vertex{{x * corner.x, 0, z * corner.y}, toEdge};
  };
  mesh.AddQuad(vertex(0, 0), vertex(0, 1), vertex(1, 1), vertex(1, 0));
  return mesh;
}

struct Quarters {
  Ref<Mesh> meshes[4][6];  // by corner and piece
};
constinit Global<Quarters> quarters;

const Mesh& Quarter(int32_t corner, int32_t piece) {
  constexpr Vector2 ways[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
  Ref<Mesh>& mesh = quarters->meshes[corner][piece];
  if (!mesh) mesh = &MakeQuarter(ways[corner], piece);
  return *mesh;
}

int32_t PieceOf(Vector4 mask) {
  for (int32_t piece : {BlockDirRenderType::Inward, BlockDirRenderType::Outward,
                        BlockDirRenderType::Landscape, BlockDirRenderType::Portrait})
    if (mask == GenerateBlockTool::TryGetColor(piece)) return piece;
  return BlockDirRenderType::None;
}

}  // namespace

void LandBlock::SetRelation(MapNodeRelation relation) {
  constexpr auto tone = [](uint32_t value, float alpha) {
    return Color(static_cast<float>(value >> 16) / 255, static_cast<float>(value >> 8 & 255) / 255,
                 static_cast<float>(value & 255) / 255, alpha);
  };
  switch (relation) {
    case MapNodeRelation::SELF:
      color = tone(0xFFE08A, 1);
      fill = tone(0xFFE08A, 0);
      break;
    case MapNodeRelation::FRIEND:
      color = tone(0xBFDAD6, 1);
      fill = tone(0x7FB0B0, 0.12f);
      break;
    case MapNodeRelation::ENEMY:
    case MapNodeRelation::NPC:
      color = tone(0xDB6048, 1);
      fill = tone(0xA8322A, 0.14f);
      break;
    default:
      color = tone(0xF8EBCB, 0.5f);
      fill = {0, 0, 0, 0};
  }
}

Bounds LandBlock::WorldBounds() const { return Bounds{{0, 0, 0}, {1, 0, 1}}.Moved(object.ToWorld()); }

void LandBlock::Draw(std::vector<DrawItem>& items) {
  const Vector4 masks[] = {borders.leftButtom, borders.leftUp, borders.rightButtom, borders.rightUp};
  for (int32_t corner = 0; corner < 4; corner++) {
    int32_t piece = PieceOf(masks[corner]);
    if (fill.a > 0) {
      items.push_back(Item(&Quarter(corner, BlockDirRenderType::None)));
      items.back().tint = fill;
    }
    if (piece == BlockDirRenderType::None) continue;
    items.push_back(Item(&Quarter(corner, piece)));
    items.back().tint = color;
  }
}

void LandBlock::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("leftButtom", borders.leftButtom);
  fields("leftUp", borders.leftUp);
  fields("rightButtom", borders.rightButtom);
  fields("rightUp", borders.rightUp);
  fields("color", color);
  fields("fill", fill);
}

}  // namespace HotFix_Project
