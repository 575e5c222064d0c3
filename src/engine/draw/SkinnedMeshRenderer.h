// A mesh that moves with the objects of a skeleton.
#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {

class SkinnedMeshRenderer : public Renderer {
 public:
  Ref<Mesh> mesh;                  // with weights
  std::vector<Ref<Object>> bones;  // as the mesh's weights number them

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
  void OnDestroy() override;

 private:
  Ref<Mesh> posed;
};

}  // namespace Engine
