/*
 * Draws a band along a row of points as triangles that are built anew at each Draw in a mesh that
 * is kept. Each point gives two vertices, one on either side, and each pair is joined to the one
 * before. The points are in the object's own space.
 */
#include "engine/draw/LineRenderer.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

Bounds LineRenderer::WorldBounds() const {
  if (points.empty()) return {object.Position(), Vector3(0)};
  Vector3 low = points[0], high = low;
  for (Vector3 point : points) {
    low = glm::min(low, point);
    high = glm::max(high, point);
  }
  // Half the width is added in every direction, whichever way the band faces.
  return Bounds{(low + high) / 2.0f, (high - low) / 2.0f + width / 2}.Moved(object.ToWorld());
}

void LineRenderer::Draw(std::vector<DrawItem>& items) {
  if (points.size() < 2) return;
  if (!mesh) mesh = &Mesh::Create("Line");
  mesh->vertices.clear();
  mesh->triangles.clear();
  float whole = 0;
  for (size_t i = 1; i < points.size(); i++) whole += glm::distance(points[i - 1], points[i]);
  // Points that all lie in one place have no direction, and whole divides below.
  if (whole <= 0) return;
  const float tile = tileLength > 0 ? tileLength : std::max(width, 1e-4f);
  // Only the fraction counts, which keeps the texture places small and exact after a long time.
  const float shift = static_cast<float>(std::fmod(Time().now * flow, 1.0));
  float gone = 0;
  for (size_t i = 0; i < points.size(); i++) {
    // Bends are cut in the middle of the angle, so that the band keeps its width.
    Vector3 from = points[i > 0 ? i - 1 : 0], to = points[std::min(i + 1, points.size() - 1)];
    // The first point has no way in and the last no way out; that one is zero, and the other alone
    // decides.
    Vector3 in = Normalized(points[i] - from), out = Normalized(to - points[i]);
    Vector3 way = Normalized(in + out);
    Vector3 across = Normalized(glm::cross(way, facing));
    Vector3 straight = Normalized(glm::cross(in == Vector3(0) ? out : in, facing));
    // At a right angle the dot product is 0.71, so half a width of 1 becomes 1.41. The floor of
    // 0.35 stops sharp bends from growing into long spikes.
    across *= width / 2 / std::max(0.35f, glm::dot(across, straight));
    if (i > 0) gone += glm::distance(points[i - 1], points[i]);
    float place = gone / tile - shift;
    Color color = Mix(startColor, endColor, gone / whole);
    uint32_t next = static_cast<uint32_t>(mesh->vertices.size());
    mesh->vertices.push_back({points[i] + across, {place, 0}, color});
    mesh->vertices.push_back({points[i] - across, {place, 1}, color});
    if (i > 0)
      mesh->triangles.insert(mesh->triangles.end(), {next - 2, next - 1, next + 1, next + 1, next, next - 2});
  }
  mesh->Changed();
  DrawItem item = Item(mesh);
  if (texture) item.texture = texture;
  items.push_back(item);
}

void LineRenderer::OnDestroy() {
  Renderer::OnDestroy();
  DestroyAsset(mesh);
}

void LineRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("points", points);
  fields("width", width);
  fields("startColor", startColor);
  fields("endColor", endColor);
  fields("texture", texture);
  fields("tileLength", tileLength);
  fields("flow", flow);
  fields("facing", facing);
}

}  // namespace Engine
