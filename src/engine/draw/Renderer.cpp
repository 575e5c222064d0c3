/*
 * Components that turn what they show into DrawItems. A Renderer is a draw source only while it is
 * enabled. Draw in the derived classes starts from Item, which fills in what all share, such as
 * material, sorting, shadows and light map, and then adds mesh part, texture or tint. The first
 * material may be the renderer's own copy, and ownsMaterial decides who destroys it.
 */
#include "engine/draw/Renderer.h"

#include <algorithm>

#include "engine/draw/Lighting.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

void Renderer::OnEnable() { AddDrawSource(*this); }
void Renderer::OnDisable() { RemoveDrawSource(*this); }

void Renderer::OnDestroy() {
  if (ownsMaterial) DestroyAsset(SharedMaterial());
}

Material& Renderer::OwnMaterial() {
  if (ownsMaterial && SharedMaterial()) return *SharedMaterial();
  Material* shared = SharedMaterial();
  SetSharedMaterial(shared ? &Material::Copy(*shared) : &Material::Create("Sprite"));
  // Has to follow SetSharedMaterial, which clears the flag.
  ownsMaterial = true;
  return *SharedMaterial();
}

void Renderer::SetSharedMaterial(Material* material) {
  // Before the slot is overwritten, or the own material could no longer be reached. Setting the
  // same one again must not destroy it.
  if (ownsMaterial && SharedMaterial() != material) DestroyAsset(SharedMaterial());
  ownsMaterial = false;
  sharedMaterials.resize(std::max<size_t>(1, sharedMaterials.size()));
  sharedMaterials[0] = material;
}

DrawItem Renderer::Item(const Mesh* mesh, size_t materialIndex) const {
  DrawItem item;
  item.mesh = mesh;
  // Parts beyond the list share its last material: with two materials, part 3 takes the second.
  if (!sharedMaterials.empty())
    item.material = sharedMaterials[std::min(materialIndex, sharedMaterials.size() - 1)];
  // Points into this renderer, so the item must not outlive it.
  item.values = &properties;
  item.toWorld = object.ToWorld();
  item.layer = object.layer;
  if (item.material) item.queue = item.material->queue;
  item.sortingLayer = sortingLayer;
  item.order = sortingOrder;
  item.castsShadow = castsShadow;
  item.receivesShadow = receivesShadow;
  const std::vector<Ref<Texture>>& lightMaps = SceneLighting().lightMaps;
  // A negative number, or one beyond the scene's list, means no light map.
  if (lightMap >= 0 && lightMap < static_cast<int32_t>(lightMaps.size())) {
    item.lightMap = lightMaps[lightMap];
    item.lightMapArea = lightMapScaleOffset;
  }
  return item;
}

void Renderer::Describe(Fields& fields) {
  fields("materials", sharedMaterials);
  fields("sortingLayer", sortingLayer);
  fields("sortingOrder", sortingOrder);
  fields("castsShadow", castsShadow);
  fields("receivesShadow", receivesShadow);
  fields("lightMap", lightMap);
  fields("lightMapScaleOffset", lightMapScaleOffset);
}

const Mesh* MeshRenderer::ShownMesh() const {
  using Make = Mesh& (*)();
  // In the order of Shape without None, hence the 1 taken off below. A mesh that is set goes
  // before the shape.
  constexpr Make shapes[] = {Mesh::Quad, Mesh::Plane, Mesh::Cube, Mesh::Sphere, Mesh::Cylinder, Mesh::Cone};
  if (mesh || shape == Shape::None) return mesh;
  return &shapes[static_cast<int32_t>(shape) - 1]();
}

Bounds MeshRenderer::WorldBounds() const {
  const Mesh* shown = ShownMesh();
  return (shown ? shown->MeasureBounds() : Bounds()).Moved(object.ToWorld());
}

void MeshRenderer::Draw(std::vector<DrawItem>& items) {
  const Mesh* shown = ShownMesh();
  if (!shown) return;
  for (int32_t part = 0; part < shown->PartCount(); part++) {
    DrawItem& item = items.emplace_back(Item(shown, part));
    item.part = part;
    item.tint = color;
  }
}

void MeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("mesh", mesh);
  fields("shape", shape, {"none", "quad", "plane", "cube", "sphere", "cylinder", "cone"});
  fields("color", color);
}

Bounds SpriteRenderer::WorldBounds() const {
  return (sprite ? sprite->SceneMesh().MeasureBounds() : Bounds()).Moved(object.ToWorld());
}

void SpriteRenderer::Draw(std::vector<DrawItem>& items) {
  if (!sprite || !sprite->texture) return;
  DrawItem item = Item(&sprite->SceneMesh());
  item.texture = sprite->texture;
  item.tint = color;
  // The first column is where the sprite's own x axis points, so negating it mirrors the sprite
  // about its origin and leaves its position alone.
  if (flipX) item.toWorld[0] = -item.toWorld[0];
  if (flipY) item.toWorld[1] = -item.toWorld[1];
  items.push_back(item);
}

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("sprite", sprite);
  fields("color", color);
  fields("flipX", flipX);
  fields("flipY", flipY);
}

}  // namespace Engine
