/*
 * Builds the basic shapes, measures meshes and splits them into parts. Shape makes each basic mesh
 * on the first request and then returns that same one, so a change to it would show wherever it is
 * used. Flat shapes are put together from AddSide, round ones from AddTurned, which turns an
 * outline about the y axis.
 */
#include "engine/draw/Mesh.h"

#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/base/Global.h"

namespace Engine {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

constinit Global<std::array<Ref<Mesh>, 6>> shapes;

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
  // With right along x and up along y this gives (0, 0, -1), so Quad looks towards negative z;
  // Plane, with up along z, gets (0, 1, 0).
  Vector3 normal = glm::cross(up, right);
  auto corner = [&](float x, float y) {
    return Vertex{normal * out + right * (x - 0.5f) + up * (y - 0.5f), {x, y}};
  };
  mesh.AddQuad(corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0));
  // AddQuad adds no normals, so four follow here to keep one for each vertex.
  mesh.normals.insert(mesh.normals.end(), 4, normal);
}

// What a point of an outline becomes when it is turned about the y axis; both from the axis out, and up.
struct TurnedPoint {
  Vector2 place, normal;
};

// Needs an outline of at least two points, as the texture's height divides by their count less
// one. The points run from the bottom up along the outside; the other way round, the triangles
// would face inwards.
void AddTurned(Mesh& mesh, const std::vector<TurnedPoint>& outline) {
  constexpr uint32_t around = 24;
  for (size_t row = 0; row < outline.size(); row++) {
    // One column more than there are steps: the last lies on the first, but has 1 instead of 0
    // across the texture, so the picture closes without running backwards.
    for (uint32_t column = 0; column <= around; column++) {
      float share = static_cast<float>(column) / around;
      Vector3 out(std::sin(share * 2 * pi), 0, -std::cos(share * 2 * pi));
      const auto& [place, normal] = outline[row];
      // Counted from the vertices already there, so several outlines can go into one mesh. The
      // vertex above lies a whole row of 25 further on.
      uint32_t low = static_cast<uint32_t>(mesh.vertices.size()), high = low + around + 1;
      mesh.vertices.push_back(
          {out * place.x + Vector3(0, place.y, 0), {share, static_cast<float>(row) / (outline.size() - 1)}});
      mesh.normals.push_back(out * normal.x + Vector3(0, normal.y, 0));
      if (row + 1 == outline.size() || column == around) continue;
      mesh.triangles.insert(mesh.triangles.end(), {low, high, high + 1, high + 1, low + 1, low});
    }
  }
}

}  // namespace

Bounds Bounds::Moved(const Matrix& matrix) const {
  Vector3 reach(0);
  // Adds up how far each turned axis reaches. A box with extents of 1, turned by 45 degrees about
  // y, reaches about 1.41 along x and z.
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
    constexpr int rings = 12;
    std::vector<TurnedPoint> outline;
    for (int i = 0; i <= rings; i++) {
      float angle = pi * i / rings;
      Vector2 out(std::sin(angle), -std::cos(angle));
      outline.push_back({out * 0.5f, out});
    }
    AddTurned(mesh, outline);
  });
}

Mesh& Mesh::Cylinder() {
  return Shape(4, "Cylinder", [](Mesh& mesh) {
    // Bottom, wall and top are separate outlines, so that the vertices on the rim are doubled and
    // each keeps the normal of its own surface.
    AddTurned(mesh, {{{0, -0.5f}, {0, -1}}, {{0.5f, -0.5f}, {0, -1}}});
    AddTurned(mesh, {{{0.5f, -0.5f}, {1, 0}}, {{0.5f, 0.5f}, {1, 0}}});
    AddTurned(mesh, {{{0.5f, 0.5f}, {0, 1}}, {{0, 0.5f}, {0, 1}}});
  });
}

Mesh& Mesh::Cone() {
  return Shape(5, "Cone", [](Mesh& mesh) {
    // The wall goes in by 0.5 while it rises by 1; (2, 1) is at right angles to that, and its
    // length is the root of 5.
    const Vector2 out = Vector2(2, 1) / std::sqrt(5.0f);
    AddTurned(mesh, {{{0, -0.5f}, {0, -1}}, {{0.5f, -0.5f}, {0, -1}}});
    AddTurned(mesh, {{{0.5f, -0.5f}, out}, {{0, 0.5f}, out}});
  });
}

const Bounds& Mesh::KnownBounds() const {
  // Notes the current version and compares the one before in a single step. `measured` starts at 0
  // and `version` at 1, so the first call measures.
  if (std::exchange(measured, version) != version) bounds = MeasureBounds();
  return bounds;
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
  // Starts count entries of `triangles`, not whole triangles, and must ascend. With 12 entries and
  // partStarts {6}, part 0 is entries 0 to 5 and part 1 is 6 to 11.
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
