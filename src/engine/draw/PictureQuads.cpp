/*
 * Turns a mesh of quads into flat quads on the picture and cuts away parts of them that need no
 * drawing. FindPictureQuads moves the corners through the matrix, straightens those that are
 * almost upright, and notes how many pixels each quad fills and whether it is turned. Both cuts
 * rewrite such a list in place: SharesOf expresses a rectangle as shares from 0 to 1 of a quad,
 * and PartOf builds the piece between two such shares. Turned quads pass through both cuts whole,
 * since shares of width and height describe only upright rectangles.
 */
#include "engine/draw/PictureQuads.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

constexpr float unseen = 1.0f / 64;  // of a pixel

// They follow each other as Mesh::AddQuad leaves them.
bool HasQuadsOnly(const Mesh& mesh) {
  const size_t count = mesh.vertices.size();
  // Four corners and six indices to a quad. The loop then checks that each run of six stays with
  // its own four corners: index 7 at place 9 fits, as 7 / 4 and 9 / 6 are both 1.
  if (count == 0 || count % 4 || mesh.triangles.size() != count / 4 * 6 || mesh.PartCount() > 1) return false;
  for (size_t i = 0; i < mesh.triangles.size(); i++)
    if (mesh.triangles[i] / 4 != i / 6) return false;
  return true;
}

// From `low` to `high` of its width and height.
PictureQuad PartOf(const PictureQuad& quad, Vector2 low, Vector2 high) {
  const auto& [leftBottom, leftTop, rightTop, rightBottom] = quad.corners;
  // What two corners have in common stays the same to the last bit, or the driver doesn't take it for a rectangle.
  // And what isn't cut off stays where the next quad begins.
  auto mix = [](const Vertex& a, const Vertex& b, float share) {
    if (share == 1) return b;
    return Vertex{Mix(a.position, b.position, share), a.texture + (b.texture - a.texture) * share,
                  Mix(a.color, b.color, share)};
  };
  auto corner = [&](float x, float y) {
    return mix(mix(leftBottom, rightBottom, x), mix(leftTop, rightTop, x), y);
  };
  PictureQuad part = quad;
  part.corners = {
      {corner(low.x, low.y), corner(low.x, high.y), corner(high.x, high.y), corner(high.x, low.y)}};
  // Only the area shrinks: half the width and half the height of 4000 pixels leave 1000.
  part.pixels *= (high.x - low.x) * (high.y - low.y);
  return part;
}

// Where a rectangle lies on it, from `low` to `high` of its width and height. It may be mirrored.
std::pair<Vector2, Vector2> SharesOf(const PictureQuad& quad, Vector2 low, Vector2 high) {
  const Vector2 start(quad.corners[0].position), size = Vector2(quad.corners[2].position) - start;
  // A mirrored quad has a negative size, which swaps the two shares; min and max put them in order
  // again. From x = 1 to -1, a rectangle from -0.5 to 0.5 gives 0.75 and 0.25.
  const Vector2 one = (low - start) / size, other = (high - start) / size;
  return {glm::clamp(glm::min(one, other), 0.0f, 1.0f), glm::clamp(glm::max(one, other), 0.0f, 1.0f)};
}

}  // namespace

// The item of the cover is not looked at, so the caller must pass only quads that lie under it.
void CutCovered(std::vector<PictureQuad>& quads, const PictureCover& cover) {
  constexpr float worthACut = 1000;  // pixels
  std::vector<PictureQuad> left;
  for (const PictureQuad& quad : quads) {
    const auto [low, high] = SharesOf(quad, cover.low, cover.high);
    if (quad.isTurned || !((high.x - low.x) * (high.y - low.y) * quad.pixels > worthACut)) {
      left.push_back(quad);
      continue;
    }
    auto keep = [&](Vector2 from, Vector2 to) {
      if (from.x < to.x && from.y < to.y) left.push_back(PartOf(quad, from, to));
    };
    // Strips below, left, right and above the hole, without overlap. A hole from 0.25 to 0.75 both
    // ways in 8000 pixels leaves 2000, 1000, 1000 and 2000. A quad that is wholly covered leaves
    // none.
    keep({0, 0}, {1, low.y});
    keep({0, low.y}, {low.x, high.y});
    keep({high.x, low.y}, {1, high.y});
    keep({0, high.y}, {1, 1});
  }
  quads = std::move(left);
}

void CutBeyondPicture(std::vector<PictureQuad>& quads) {
  const Vector2 edge(1);
  size_t count = 0;
  for (PictureQuad& quad : quads) {
    const auto [low, high] = SharesOf(quad, -edge, edge);
    if (!quad.isTurned && !(low.x < high.x && low.y < high.y)) continue;
    if (!quad.isTurned && (low != Vector2(0) || high != Vector2(1))) {
      // Only the corners are taken: FindPictureQuads has already counted just the pixels inside
      // the drawn part.
      quad.corners = PartOf(quad, low, high).corners;
      // Mixing may round a corner to slightly past the edge.
      for (Vertex& corner : quad.corners)
        corner.position = Vector3(glm::clamp(Vector2(corner.position), -edge, edge), corner.position.z);
    }
    quads[count++] = quad;
  }
  quads.resize(count);
}

// When this returns false, the list may still hold quads found before the failure, so it counts
// only with true.
bool FindPictureQuads(const Mesh& mesh, const Matrix& toPicture, const PictureView& view, Vector2 texels,
                      std::vector<PictureQuad>& quads) {
  quads.clear();
  if (!HasQuadsOnly(mesh)) return false;
  // The picture runs from -1 to 1, so half its size is the pixels to one unit, and the margin is
  // one pixel.
  const Vector2 half = view.size / 2.0f, margin = 1.0f / half;
  for (size_t i = 0; i < mesh.vertices.size(); i += 4) {
    PictureQuad quad;
    Vector2 low(1e9f), high(-1e9f);
    float depth = 0;
    for (size_t k = 0; k < 4; k++) {
      quad.corners[k] = mesh.vertices[i + k];
      const Vector4 seen = toPicture * Vector4(quad.corners[k].position, 1);
      if (k == 0) depth = seen.w;
      // One side is nearer to the eye, or behind it.
      if (seen.w <= 0 || std::abs(seen.w - depth) > depth * 1e-4f) return false;
      quad.corners[k].position = Vector3(seen) / depth;
      low = glm::min(low, Vector2(quad.corners[k].position));
      high = glm::max(high, Vector2(quad.corners[k].position));
    }
    low = glm::max(low, view.low);
    high = glm::min(high, view.high);
    if (low.x > high.x + margin.x || low.y > high.y + margin.y) continue;

    auto& [leftBottom, leftTop, rightTop, rightBottom] = quad.corners;
    const Vector2 up = Vector2(leftTop.position - leftBottom.position) * half,
                  right = Vector2(rightTop.position - leftTop.position) * half,
                  skew = Vector2(rightBottom.position - leftBottom.position) * half - right;
    // For a rectangle, the left edge has no sideways part, the top edge no rise, and the bottom
    // edge equals the top one.
    quad.isTurned = std::max({std::abs(up.x), std::abs(right.y), glm::length(skew)}) > unseen;
    if (!quad.isTurned) {
      leftTop.position.x = leftBottom.position.x;
      rightTop.position.y = leftTop.position.y;
      rightBottom.position = {rightTop.position.x, leftBottom.position.y, leftBottom.position.z};
    }
    const Vector2 filled = glm::max(high - low, 0.0f) * half;
    // The box is too large for a turned quad, and the cross product counts what lies outside the
    // view, so the smaller wins. A square of side 100 turned by 45 degrees has a box of 20000
    // pixels but fills 10000.
    quad.pixels = std::min(filled.x * filled.y, std::abs(up.x * right.y - up.y * right.x));
    auto isLarge = [&](const Vertex& from, const Vertex& to, Vector2 way) {
      // 256 texels along 200 pixels are 1.28 to a pixel and pass; along 128 pixels they are 2 and
      // don't.
      return glm::length((to.texture - from.texture) * texels) <= 1.9f * glm::length(way);
    };
    quad.isLarge = isLarge(leftBottom, leftTop, up) && isLarge(leftTop, rightTop, right);
    quads.push_back(quad);
  }
  return true;
}

}  // namespace Engine
