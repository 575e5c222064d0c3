#include "engine/draw/Mesh.h"

namespace Engine {

Mesh& Mesh::Create(std::string name) {
  Mesh& mesh = *new Mesh();
  mesh.name = std::move(name);
  return mesh;
}

Bounds Mesh::MeasureBounds() const {
  if (vertices.empty()) return {};
  Vector3 lowest = vertices[0].position, highest = lowest;
  for (const Vertex& vertex : vertices) {
    lowest = glm::min(lowest, vertex.position);
    highest = glm::max(highest, vertex.position);
  }
  return {(lowest + highest) / 2.0f, (highest - lowest) / 2.0f};
}

void Mesh::AddQuad(const Vertex& leftBottom, const Vertex& leftTop, const Vertex& rightTop,
                   const Vertex& rightBottom) {
  uint32_t first = static_cast<uint32_t>(vertices.size());
  vertices.insert(vertices.end(), {leftBottom, leftTop, rightTop, rightBottom});
  triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

}  // namespace Engine
