// Triangles. Widgets, sprites, particles and 3D models are all drawn from this.
#pragma once

#include <cstdint>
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
};

class Mesh : public Asset {
 public:
  static Mesh& Create(std::string name = "");

  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;  // three to each, seen from the side where they go clockwise
  std::vector<Vector3> normals;     // none, or one for each vertex
  std::vector<Vector2> lightMapTexture;
  // Of a body: the names of its bones, and for each vertex the one that it hangs on.
  std::vector<std::string> bones;
  std::vector<uint16_t> boneOfVertex;

  // Call after changing any of the above, so that the picture follows.
  void Changed() { version++; }
  uint32_t Version() const { return version; }
  Bounds MeasureBounds() const;
  void AddQuad(const Vertex& leftBottom, const Vertex& leftTop, const Vertex& rightTop,
               const Vertex& rightBottom);

 private:
  uint32_t version = 1;
};

}  // namespace Engine
