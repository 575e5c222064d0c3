// A band along points, whose texture may flow: marches, ropes, borders.
#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {

class LineRenderer : public Renderer {
 public:
  std::vector<Vector3> points;  // in the object's space
  float width = 0.2f;
  Color startColor, endColor;
  Ref<Texture> texture;     // lies along the line, once for each `tileLength`
  float tileLength = 0;     // 0: as long as the line is wide
  float flow = 0;           // tiles a second, towards the end
  Vector3 facing{0, 1, 0};  // of the band's surface

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
  void OnDestroy() override;

 private:
  Ref<Mesh> mesh;
};

}  // namespace Engine
