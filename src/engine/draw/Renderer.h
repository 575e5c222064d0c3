// What stands in the scene and shows itself: a mesh, a sprite, a text, particles.
#pragma once

#include <string>
#include <vector>

#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Component.h"

namespace Engine {

class Renderer : public Component, public DrawSource {
 public:
  std::vector<Ref<Material>> sharedMaterials;
  int32_t sortingLayer = 0;
  int32_t sortingOrder = 0;
  bool castsShadow = true, receivesShadow = true;
  int32_t lightMap = -1;
  Vector4 lightMapScaleOffset{1, 1, 0, 0};

  // The renderer's own copy of its first material, made when it is first asked for.
  Material& OwnMaterial();
  Material* SharedMaterial() const { return sharedMaterials.empty() ? nullptr : sharedMaterials[0].Get(); }
  void SetSharedMaterial(Material* material);
  const PropertyBlock& Properties() const { return properties; }
  void SetProperties(PropertyBlock block) { properties = std::move(block); }
  virtual Bounds WorldBounds() const = 0;

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 protected:
  // With everything that the renderer's own fields say.
  DrawItem Item(const Mesh* mesh, size_t materialIndex = 0) const;

  PropertyBlock properties;
  bool ownsMaterial = false;
};

class MeshRenderer : public Renderer {
 public:
  enum class Shape : int32_t { None, Quad, Plane, Cube, Sphere, Cylinder, Cone };

  Ref<Mesh> mesh;
  Shape shape = Shape::None;  // shown without a mesh
  Color color;

  const Mesh* ShownMesh() const;

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
};

class SpriteRenderer : public Renderer {
 public:
  Ref<Sprite> sprite;
  Color color;
  bool flipX = false, flipY = false;

  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
};

}  // namespace Engine
