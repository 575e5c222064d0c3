/*
 * Turns the borders and fills of lands into triangles and draws them in batches. A block joins the
 * shared LandBlocks when it is enabled and leaves it when disabled. On each Draw the present look
 * of the listed blocks is compared with the one last built; a difference, a newcomer or a leaver
 * makes Build fill the meshes again. The vertices are put in world coordinates there, so one mesh
 * for a material can hold blocks from many places. AddTo makes the triangles of a single land and
 * needs no block, so other meshes can use it too.
 */
#include "map/draw/LandBlock.h"

#include <algorithm>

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

// Here x and z run from 0 in the middle of the land to 1 at its outer edge, and the signs in
// corner choose the quarter. The texture place is 1 minus that: 0 at the edge, 1 in the middle. A
// straight border holds one of the two at 1, so that no edge is near in that direction; a fill
// holds both there.
void AddQuarter(Mesh& mesh, const Matrix& place, Vector2 corner, int32_t piece, Color color) {
  auto vertex = [&](float x, float z) {
    Vector2 toEdge = 1.0f - Vector2(x, z);  // at most 1
    if (piece == BlockDirRenderType::Landscape) toEdge.x = 1;
    if (piece == BlockDirRenderType::Portrait) toEdge.y = 1;
    // Turns the range 0 to 1 into -2 to -3: at the edge -0 - 2 = -2, in the middle -1 - 2 = -3.
    // The other pieces stay at 0 or above, so the sign alone tells this kind apart.
    if (piece == BlockDirRenderType::Outward) toEdge.x = -toEdge.x - beyond;
    if (piece == BlockDirRenderType::None) toEdge = Vector2(1);
    return Vertex{TransformPoint(place, {x * corner.x, 0, z * corner.y}), toEdge, color};
  };
  mesh.AddQuad(vertex(0, 0), vertex(0, 1), vertex(1, 1), vertex(1, 0));
}

// The masks are compared exactly, so they must be the very colours that GenerateBlockTool gives.
// Any other value counts as no border.
int32_t PieceOf(Vector4 mask) {
  for (int32_t piece : {BlockDirRenderType::Inward, BlockDirRenderType::Outward,
                        BlockDirRenderType::Landscape, BlockDirRenderType::Portrait})
    if (mask == GenerateBlockTool::TryGetColor(piece)) return piece;
  return BlockDirRenderType::None;
}

}  // namespace

// All blocks of a material are one mesh, which is made anew when one of them changes.
class LandBlocks : DrawSource {
 public:
  LandBlocks() { AddDrawSource(*this); }
  ~LandBlocks() override { RemoveDrawSource(*this); }
  void Add(LandBlock& block) {
    blocks.push_back(&block);
    isBuilt = false;
  }
  void Remove(LandBlock& block) {
    std::erase(blocks, &block);
    isBuilt = false;
  }

 private:
  // A part stays with its mesh when its material is no longer used, and is filled again if the
  // material returns. Until then first is null and Draw passes over it.
  struct Part {
    const Material* material;
    Ref<Mesh> mesh;
    LandBlock* first = nullptr;  // tells where in the picture it comes
  };

  void Draw(std::vector<DrawItem>& items) override {
    // The looks are compared here because borders, color and fill are public and the object may
    // move, none of which reports a change. The loop must end before Build, which reads the stored
    // looks and not the blocks themselves.
    for (LandBlock* block : blocks) {
      LandBlock::Look look{block->SharedMaterial(), block->object.ToWorld(), block->borders, block->color,
                           block->fill};
      if (look == block->shown) continue;
      block->shown = look;
      isBuilt = false;
    }
    if (!std::exchange(isBuilt, true)) Build();
    for (const Part& part : parts) {
      if (!part.first) continue;
      // The item comes from the first block but shows the mesh of all. Its matrix is replaced by
      // the identity because the vertices are placed already; the block's own would move them a
      // second time.
      DrawItem& item = items.emplace_back(part.first->Item(part.mesh));
      item.toWorld = Matrix(1);
    }
  }

  void Build() {
    // Empties the parts of unused materials as well, or the triangles of blocks that have left
    // would stay in them.
    for (Part& part : parts) {
      part.first = nullptr;
      part.mesh->vertices.clear();
      part.mesh->triangles.clear();
      part.mesh->Changed();
    }
    for (LandBlock* block : blocks) {
      const LandBlock::Look& look = block->shown;
      auto part = std::ranges::find(parts, look.material, &Part::material);
      if (part == parts.end()) part = parts.insert(part, {look.material, &Mesh::Create("Territory")});
      if (!part->first) part->first = block;
      LandBlock::AddTo(*part->mesh, look.place, look.borders, look.color, look.fill);
    }
  }

  std::vector<LandBlock*> blocks;  // that are shown
  std::vector<Part> parts;
  bool isBuilt = false;
};

namespace {
constinit Global<LandBlocks> allBlocks;
}

void LandBlock::OnEnable() { allBlocks->Add(*this); }
void LandBlock::OnDisable() {
  // A block may be disabled when the shared list does not exist, and then there is nothing to
  // leave.
  if (allBlocks.Exists()) allBlocks->Remove(*this);
}

// The numbers are red, green and blue with eight bits each: 0xFFE08A gives 255, 224 and 138, each
// divided by 255. A fill with alpha 0, as for the player's own land, makes AddTo leave the ground
// out.
LandBlock::Colors LandBlock::ColorsOf(MapNodeRelation relation) {
  constexpr auto tone = [](uint32_t value, float alpha) {
    return Color(static_cast<float>(value >> 16) / 255, static_cast<float>(value >> 8 & 255) / 255,
                 static_cast<float>(value & 255) / 255, alpha);
  };
  switch (relation) {
    case MapNodeRelation::SELF:
      return {tone(0xFFE08A, 1), tone(0xFFE08A, 0)};
    case MapNodeRelation::FRIEND:
      return {tone(0xBFDAD6, 1), tone(0x7FB0B0, 0.12f)};
    case MapNodeRelation::ENEMY:
    case MapNodeRelation::NPC:
      return {tone(0xDB6048, 1), tone(0xA8322A, 0.14f)};
    default:
      return {tone(0xF8EBCB, 0.5f), {0, 0, 0, 0}};
  }
}

void LandBlock::SetRelation(MapNodeRelation relation) {
  const Colors colors = ColorsOf(relation);
  color = colors.border;
  fill = colors.fill;
}

Bounds LandBlock::WorldBounds() const { return Bounds{{0, 0, 0}, {1, 0, 1}}.Moved(object.ToWorld()); }

void LandBlock::AddTo(Mesh& mesh, const Matrix& place, const LandDirectionColor& borders, Color color,
                      Color fill) {
  // Corners and masks go together by index, so both lists must keep the same order: left lower,
  // left upper, right lower, right upper.
  constexpr Vector2 corners[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
  const Vector4 masks[] = {borders.leftButtom, borders.leftUp, borders.rightButtom, borders.rightUp};
  for (int32_t i = 0; i < 4; i++) {
    const int32_t piece = PieceOf(masks[i]);
    // The fill is added before the border of the same quarter, so the border comes later in the
    // mesh. A land adds at most eight quads, two for each quarter.
    if (fill.a > 0) AddQuarter(mesh, place, corners[i], BlockDirRenderType::None, fill);
    if (piece != BlockDirRenderType::None) AddQuarter(mesh, place, corners[i], piece, color);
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
