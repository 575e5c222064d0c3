// A body: meshes whose vertices hang on bones, which are objects of the scene. The pose in which the object
// comes to life is the one that the meshes were made for; from then on they follow their bones.
#pragma once

#include "engine/draw/Renderer.h"

namespace Engine {

class SkinnedMeshRenderer : public Renderer {
 public:
  std::vector<Ref<Mesh>> meshes;  // each with its own material

  // Takes over the meshes and materials of another body. Its bones are the first ones of the same name at or
  // below the skeleton; the skeleton itself stands in for what it lacks.
  void Adopt(const SkinnedMeshRenderer& other, Object& skeleton);
  void Clear();
  // Where a bone of a mesh is; none when there is none of that number.
  Object* Bone(size_t mesh, size_t bone) const;

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  struct Bones {
    std::vector<Ref<Object>> objects;
    std::vector<Matrix> toBone;  // from the mesh's space, in the pose it was made for
    std::vector<uint32_t> drawnAt;
    Ref<Mesh> posed;  // as it is drawn
  };
  Mesh& Pose(size_t index);

  std::vector<Bones> bones;  // of each mesh
};

}  // namespace Engine
