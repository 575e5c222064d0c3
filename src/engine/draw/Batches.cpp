/*
 * Sorts draw items into batches while keeping their order. Each item gets a state from its shader,
 * material and own values. A large, lit or mirrored mesh, or one with second texture points, gets
 * a batch to itself; the others are moved into shared vertices and triangles, where a neighbour
 * with an equal state extends the last batch. Where the whole picture is known, covers are found
 * first, so that rectangles and triangles under them can be left out. Finding covers and gathering
 * both overwrite the same quads.
 */
#include "engine/draw/Batches.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Material.h"
#include "engine/draw/Texture.h"

namespace Engine {

namespace {

constexpr size_t largestGatheredMesh = 1024;  // vertices

bool HasAny(const PropertyBlock& values) {
  return !values.vectors.Empty() || !values.floats.Empty() || !values.textures.Empty();
}

// Later sources win: the shader's cutoff, the material's values, the item's values, then the
// item's own texture. A color among the item's values thus replaces the material's, and only the
// winner is multiplied into tint. The state keeps pointers to value blocks and a view of the
// clips, which have to live as long as the batches.
BatchState StateOf(const DrawItem& item, Color& tint) {
  BatchState state;
  static const std::string sprite = "Sprite";
  state.shader = &Shader::Find(item.material ? item.material->shader : sprite);
  state.cutoff = state.shader->cutoff;
  state.clips = item.clips.first(std::min<size_t>(item.clips.size(), 4));
  Color own;
  auto read = [&](const PropertyBlock& block) {
    for (const auto& [name, value] : block.vectors) {
      if (name == "color") own = {value.r, value.g, value.b, value.a};
      if (name == "textureArea") state.textureArea = value;
    }
    for (const auto& [name, value] : block.floats) {
      if (name == "grey") state.grey = value;
      if (name == "highlight") state.highlight = value;
      if (name == "cutoff") state.cutoff = value;
    }
    for (const auto& [name, value] : block.textures) {
      if (name == "mainTexture") state.texture = value;
      if (name == "alphaTexture") state.alphaTexture = value;
    }
  };
  if (item.material) read(item.material->values);
  if (item.values) read(*item.values);
  if (item.texture) state.texture = item.texture;
  state.receivesShadow = item.receivesShadow && state.shader->lit;
  if (item.lightMap) {
    state.lightMap = item.lightMap;
    state.lightMapArea = item.lightMapArea;
  }
  // Blocks are compared by address, so they are set only for a shader with values of its own. With
  // others, two materials that come to the same texture and numbers can still share a batch.
  if (HasAny(state.shader->values)) {
    state.materialValues = &item.material->values;
    if (item.values && HasAny(*item.values)) state.values = item.values;
  }
  tint = tint * own;
  return state;
}

Vector2 TexelsOf(const BatchState& state) {
  return state.texture ? Vector2(state.textureArea) * Vector2(state.texture->width, state.texture->height)
                       : Vector2(0);
}

}  // namespace

// receivesShadow is left out because only a lit shader can set it, and lit items never come to
// BatchFor.
bool BatchState::operator==(const BatchState& other) const {
  return shader == other.shader && texture == other.texture && alphaTexture == other.alphaTexture &&
         lightMap == other.lightMap && textureArea == other.textureArea &&
         lightMapArea == other.lightMapArea && grey == other.grey && highlight == other.highlight &&
         cutoff == other.cutoff && isOnPicture == other.isOnPicture && isBare == other.isBare &&
         isTurned == other.isTurned && values == other.values && materialValues == other.materialValues &&
         std::ranges::equal(clips, other.clips);
}

void Batches::Gather(std::span<const DrawItem* const> items, const Matrix* toPicture,
                     const PictureView& view) {
  batches.clear();
  vertices.clear();
  triangles.clear();
  std::vector<PictureCover> covers;
  if (toPicture) covers = FindCovers(items, *toPicture, view);
  // Covers stand in the order of the items. Each is dropped when its own item is reached, before
  // that item can be skipped, so that coming holds only what is drawn later. It looks into the
  // local covers and is valid only during this call.
  coming = covers;
  for (const DrawItem* item : items) {
    if (!coming.empty() && coming[0].item == item) coming = coming.subspan(1);
    const Mesh& mesh = *item->mesh;
    std::span<const uint32_t> part = mesh.Part(item->part);
    if (part.empty()) continue;
    Color tint = item->tint;
    BatchState state = StateOf(*item, tint);
    uint32_t count = static_cast<uint32_t>(part.size());
    bool isMirrored = !state.shader->twoSided && glm::determinant(glm::mat3(item->toWorld)) < 0;
    // Gathered vertices get one texture point each, so second ones would be lost. Mirroring turns
    // the corners of a triangle the other way round, which matters to a shader that isn't
    // two-sided.
    if (mesh.vertices.size() > largestGatheredMesh || !mesh.secondTexture.empty() || isMirrored ||
        state.shader->lit) {
      uint32_t first = static_cast<uint32_t>(part.data() - mesh.triangles.data());
      state.isOnPicture = state.isBare = toPicture && state.shader->blend == Shader::Blend::Copy;
      batches.push_back({state, &mesh, item->toWorld, tint, first, count});
      continue;
    }
    if (toPicture && GatherQuads(*item, state, tint, *toPicture, view)) continue;
    Batch& batch = BatchFor(state);
    uint32_t first = static_cast<uint32_t>(vertices.size());
    for (const Vertex& vertex : mesh.vertices)
      vertices.push_back(
          {TransformPoint(item->toWorld, vertex.position), vertex.texture, vertex.color * tint});
    const bool mayBeHidden = !coming.empty() && FindHidden(mesh, *toPicture * item->toWorld);
    for (size_t i = 0; i < part.size(); i += 3) {
      const uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
      // Corners marked 01, 11 and 01 leave 01: one cover lies over all three, and a rectangle that
      // holds the corners holds the triangle. 01, 10 and 11 leave 0, so that triangle is drawn.
      // The vertices of a dropped one stay, as the others are numbered from first.
      if (mayBeHidden && (hidden[a] & hidden[b] & hidden[c])) continue;
      triangles.insert(triangles.end(), {first + a, first + b, first + c});
    }
    batch.count = static_cast<uint32_t>(triangles.size()) - batch.first;
  }
}

bool Batches::FindHidden(const Mesh& mesh, const Matrix& toPicture) {
  auto placeOf = [&](Vector3 corner) {
    const Vector4 seen = toPicture * Vector4(corner, 1);
    return seen.w > 0 ? Vector2(seen) / seen.w : Vector2(INFINITY);  // nothing hides what is behind the eye
  };
  const Bounds& bounds = mesh.KnownBounds();
  Vector2 low(INFINITY), high(-INFINITY);
  for (int i = 0; i < 8; i++) {
    const Vector3 way(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
    const Vector2 corner = placeOf(bounds.center + bounds.extents * way);
    low = glm::min(low, corner);
    high = glm::max(high, corner);
  }
  std::vector<const PictureCover*> over;
  // A corner has 32 bits, one for each cover. Passing over further covers only means drawing more
  // than needed.
  for (const PictureCover& cover : coming)
    if (over.size() < 32 && cover.low.x < high.x && cover.low.y < high.y && cover.high.x > low.x &&
        cover.high.y > low.y)
      over.push_back(&cover);
  if (over.empty()) return false;
  hidden.clear();
  for (const Vertex& vertex : mesh.vertices) {
    const Vector2 corner = placeOf(vertex.position);
    uint32_t& marks = hidden.emplace_back(0);
    for (size_t i = 0; i < over.size(); i++) {
      const auto& [item, start, end] = *over[i];
      marks |= uint32_t{corner.x >= start.x && corner.y >= start.y && corner.x <= end.x && corner.y <= end.y}
               << i;
    }
  }
  return true;
}

// False leaves the item to the ordinary path, with nothing gathered yet. True may also mean that
// the cuts left nothing to draw.
bool Batches::GatherQuads(const DrawItem& item, BatchState state, const Color& tint, const Matrix& toPicture,
                          const PictureView& view) {
  const Shader& shader = *state.shader;
  if (!shader.surface.empty() || !shader.twoSided || !state.clips.empty()) return false;
  if (!FindPictureQuads(*item.mesh, toPicture * item.toWorld, view, TexelsOf(state), quads)) return false;
  CutBeyondPicture(quads);
  for (const PictureCover& cover : coming) CutCovered(quads, cover);
  const bool mayBeBare = (shader.blend == Shader::Blend::Normal || shader.blend == Shader::Blend::Add) &&
                         !shader.writesDepth && !state.alphaTexture && !state.lightMap && state.grey == 0 &&
                         state.highlight == 0 && state.cutoff <= 0;
  state.isOnPicture = true;
  Batch* batch = nullptr;
  for (PictureQuad& quad : quads) {
    bool isTinted = false;
    // Each corner has to be multiplied, so this is |= and not ||, which would stop at the first
    // tinted one.
    for (Vertex& corner : quad.corners) isTinted |= (corner.color = corner.color * tint) != Color();
    // Only size above worthAChange sets a turned quad apart: 400 by 300 pixels are 120 000 and do,
    // 300 by 300 are 90 000 and do not.
    const bool isBare = mayBeBare && quad.isLarge && (!isTinted || mayTint),
               isTurned = quad.isTurned && quad.pixels > worthAChange;
    if (!batch || isBare != state.isBare || isTurned != state.isTurned) {
      state.isBare = isBare;
      state.isTurned = isTurned;
      batch = &BatchFor(state);
    }
    batch->isTinted |= isTinted;
    batch->pixels += quad.pixels;
    batch->count += 6;
    const uint32_t first = static_cast<uint32_t>(vertices.size());
    for (uint32_t corner : {0, 1, 2, 2, 3, 0}) triangles.push_back(first + corner);
    vertices.insert(vertices.end(), quad.corners.begin(), quad.corners.end());
  }
  return true;
}

std::vector<PictureCover> Batches::FindCovers(std::span<const DrawItem* const> items, const Matrix& toPicture,
                                              const PictureView& view) {
  std::vector<PictureCover> covers;
  for (const DrawItem* item : items) {
    if (item->solid == Vector4(0) || !item->clips.empty()) continue;
    Color tint = item->tint;
    const BatchState state = StateOf(*item, tint);
    const Shader& shader = *state.shader;
    // What is clear by now, or may itself be hidden, hides nothing.
    if (tint.a < 1 || shader.testsDepth || shader.blend != Shader::Blend::Normal || !shader.surface.empty())
      continue;
    if (!FindPictureQuads(*item->mesh, toPicture * item->toWorld, view, TexelsOf(state), quads)) continue;
    if (quads.size() != 1 || quads[0].isTurned || !quads[0].isLarge) continue;
    const Vector2 start(quads[0].corners[0].position);
    const Vector2 size = Vector2(quads[0].corners[2].position) - start;
    // solid holds two opposite corners as shares of the quad. On a quad from -1 to 1, shares of
    // 0.1 and 0.9 give -0.8 and 0.8; at 1000 pixels across a pixel is 0.002, so the cover runs
    // from -0.798 to 0.798. The size can be negative, hence min and max.
    const Vector2 one = start + size * Vector2(item->solid);
    const Vector2 other = start + size * Vector2(item->solid.z, item->solid.w);
    const Vector2 pixel = 2.0f / view.size;  // what is filtered at the edge may let something through
    covers.push_back({item, glm::min(one, other) + pixel, glm::max(one, other) - pixel});
  }
  return covers;
}

// Joining an earlier batch would change the order of drawing, so only the last can be extended:
// states A, B, A make three batches. Place and tint are already in the gathered vertices, hence
// the plain matrix and colour.
Batch& Batches::BatchFor(const BatchState& state) {
  if (batches.empty() || batches.back().mesh || !(batches.back().state == state))
    batches.push_back({state, nullptr, Matrix(1), Color(), static_cast<uint32_t>(triangles.size()), 0});
  return batches.back();
}

}  // namespace Engine
