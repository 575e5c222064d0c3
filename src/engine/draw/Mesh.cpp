#include "engine/draw/Mesh.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/base/Global.h"

namespace Engine {

namespace {

constinit Global<std::array<Ref<Mesh>, 4>> shapes;

Mesh& Shape(size_t number, const char* name, void (*fill)(Mesh& mesh)) {
  Ref<Mesh>& shape = (*shapes)[number];
  if (!shape) {
    shape = &Mesh::Create(name);
    fill(*shape);
  }
  return *shape;
}

// A square that looks back along `normal`, half a unit out when `out` is 0.5.
void AddSide(Mesh& mesh, Vector3 right, Vector3 up, float out) {
  Vector3 normal = glm::cross(up, right);
  auto corner = [&](float x, float y) {
    return Vertex{normal * out + right * (x - 0.5f) + up * (y - 0.5f), {x, y}};
  };
  mesh.AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
  mesh.normals.insert(mesh.normals.end(), 4, normal);
}

}  // namespace

Bounds Bounds::Moved(const Matrix& matrix) const {
  Vector3 reach(0);
  for (int i = 0; i < 3; i++) reach += glm::abs(Vector3(matrix[i])) * extents[i];
  return {TransformPoint(matrix, center), reach};
}

Mesh& Mesh::Create(std::string name) {
  Mesh& mesh = *new Mesh();
  mesh.name = std::move(name);
  return mesh;
}

Mesh& Mesh::Quad() {
  return Shape(0, "Quad", [](Mesh& mesh) { AddSide(mesh, {1, 0, 0}, {0, 1, 0}, 0); });
}

Mesh& Mesh::Plane() {
  return Shape(1, "Plane", [](Mesh& mesh) { AddSide(mesh, {1, 0, 0}, {0, 0, 1}, 0); });
}

Mesh& Mesh::Cube() {
  return Shape(2, "Cube", [](Mesh& mesh) {
    const Vector3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    const Vector3 sides[][2] = {{x, y}, {-x, y}, {z, y}, {-z, y}, {x, z}, {x, -z}};
    for (const auto& [right, up] : sides) AddSide(mesh, right, up, 0.5f);
  });
}

Mesh& Mesh::Sphere() {
  return Shape(3, "Sphere", [](Mesh& mesh) {
    constexpr uint32_t around = 24, down = 12;
    constexpr float pi = std::numbers::pi_v<float>;
    for (uint32_t row = 0; row <= down; row++) {
      for (uint32_t column = 0; column <= around; column++) {
        Vector2 share(float(column) / around, float(row) / down);
        float ring = std::sin(share.y * pi);
        Vector3 normal(std::sin(share.x * 2 * pi) * ring, -std::cos(share.y * pi),
                       -std::cos(share.x * 2 * pi) * ring);
        mesh.vertices.push_back({normal * 0.5f, share});
        mesh.normals.push_back(normal);
        if (row == down || column == around) continue;
        uint32_t low = row * (around + 1) + column, high = low + around + 1;
        mesh.triangles.insert(mesh.triangles.end(), {low, high, high + 1, high + 1, low + 1, low});
      }
    }
  });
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

std::span<const uint32_t> Mesh::Part(int32_t index) const {
  if (index < 0 || index >= PartCount()) return {};
  size_t start = index == 0 ? 0 : partStarts[index - 1];
  size_t end = index + 1 == PartCount() ? triangles.size() : partStarts[index];
  return std::span(triangles).subspan(start, end - start);
}

void Mesh::AddQuad(const Vertex& leftBottom, const Vertex& leftTop, const Vertex& rightTop,
                   const Vertex& rightBottom) {
  uint32_t first = static_cast<uint32_t>(vertices.size());
  vertices.insert(vertices.end(), {leftBottom, leftTop, rightTop, rightBottom});
  triangles.insert(triangles.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

}  // namespace Engine
