// Triangles. Widgets, sprites, particles and 3D models are all drawn from this.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Math.h"

namespace Engine {

struct Vertex {
  Vector3 position{0};
  Vector2 texture{0};
  Color color;
};

struct Bounds {
  Vector3 center{0}, extents{0};
  Vector3 Minimum() const { return center - extents; }
  Vector3 Maximum() const { return center + extents; }
  Bounds Moved(const Matrix& matrix) const;  // around the moved box
};

class Mesh : public Asset {
 public:
  static Mesh& Create(std::string name = "");
  // One unit large, about the origin. Quad and Plane lie in x and y, and in x and z.
  static Mesh& Quad();
  static Mesh& Plane();
  static Mesh& Cube();
  static Mesh& Sphere();
  static Mesh& Cylinder();
  static Mesh& Cone();

  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;     // three to each, seen from the side where they go clockwise
  std::vector<uint32_t> partStarts;    // in triangles, of every part after the first; each has its material
  std::vector<Vector3> normals;        // none, or one for each vertex
  std::vector<Vector2> secondTexture;  // the same; for light maps, or what the shader makes of it
  // Of a body: the names of its bones, and for each vertex the one that it hangs on.
  std::vector<std::string> bones;
  std::vector<uint16_t> boneOfVertex;

  // Call after changing any of the above, so that the picture follows.
  void Changed() { version++; }
  uint32_t Version() const { return version; }
  Bounds MeasureBounds() const;
  const Bounds& KnownBounds() const;  // measured once for each version
  int32_t PartCount() const { return 1 + static_cast<int32_t>(partStarts.size()); }
  std::span<const uint32_t> Part(int32_t index) const;
  void AddQuad(const Vertex& leftBottom, const Vertex& leftTop, const Vertex& rightTop,
               const Vertex& rightBottom);

 private:
  uint32_t version = 1;
  mutable uint32_t measured = 0;  // the version that the bounds are of
  mutable Bounds bounds;
};

}  // namespace Engine
