#include "engine/draw/PictureQuads.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

constexpr float unseen = 1.0f / 64;  // of a pixel

// They follow each other as Mesh::AddQuad leaves them.
bool HasQuadsOnly(const Mesh& mesh) {
  const size_t count = mesh.vertices.size();
  if (count == 0 || count % 4 || mesh.triangles.size() != count / 4 * 6 || mesh.PartCount() > 1) return false;
  for (size_t i = 0; i < mesh.triangles.size(); i++)
    if (mesh.triangles[i] / 4 != i / 6) return false;
  return true;
}

}  // namespace

bool FindPictureQuads(const Mesh& mesh, const Matrix& toPicture, const PictureView& view, Vector2 texels,
                      std::vector<PictureQuad>& quads) {
  quads.clear();
  if (!HasQuadsOnly(mesh)) return false;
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
                  right = Vector2(rightTop.position - leftTop.position) * half;
    quad.isTurned = std::abs(up.x) > unseen || std::abs(right.y) > unseen;
    if (!quad.isTurned) {
      leftTop.position.x = leftBottom.position.x;
      rightTop.position.y = leftTop.position.y;
      rightBottom.position = {rightTop.position.x, leftBottom.position.y, leftBottom.position.z};
    }
    const Vector2 filled = glm::max(high - low, 0.0f) * half;
    quad.pixels = std::min(filled.x * filled.y, std::abs(up.x * right.y - up.y * right.x));
    auto isLarge = [&](const Vertex& from, const Vertex& to, Vector2 way) {
      return glm::length((to.texture - from.texture) * texels) <= 1.9f * glm::length(way);
    };
    quad.isLarge = isLarge(leftBottom, leftTop, up) && isLarge(leftTop, rightTop, right);
    quads.push_back(quad);
  }
  return true;
}

}  // namespace Engine
