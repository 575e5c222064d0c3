#include "engine/draw/Renderer.h"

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
  ownsMaterial = true;
  return *SharedMaterial();
}

void Renderer::SetSharedMaterial(Material* material) {
  if (ownsMaterial && SharedMaterial() != material) DestroyAsset(SharedMaterial());
  ownsMaterial = false;
  sharedMaterials.resize(std::max<size_t>(1, sharedMaterials.size()));
  sharedMaterials[0] = material;
}

DrawItem Renderer::Item(const Mesh* mesh, size_t materialIndex) const {
  DrawItem item;
  item.mesh = mesh;
  if (materialIndex < sharedMaterials.size()) item.material = sharedMaterials[materialIndex];
  item.values = &properties;
  item.toWorld = object.ToWorld();
  item.layer = object.layer;
  if (item.material) item.queue = item.material->queue;
  item.sortingLayer = sortingLayer;
  item.order = sortingOrder;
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

namespace {

Bounds Moved(const Bounds& bounds, const Matrix& matrix) {
  Vector3 extents(0);
  for (int i = 0; i < 3; i++) extents += glm::abs(Vector3(matrix[i])) * bounds.extents[i];
  return {TransformPoint(matrix, bounds.center), extents};
}

}  // namespace

Bounds MeshRenderer::WorldBounds() const {
  return Moved(mesh ? mesh->MeasureBounds() : Bounds(), object.ToWorld());
}

void MeshRenderer::Draw(std::vector<DrawItem>& items) {
  if (mesh) items.push_back(Item(mesh));
}

void MeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("mesh", mesh);
}

Bounds SpriteRenderer::WorldBounds() const {
  return Moved(sprite ? sprite->SceneMesh().MeasureBounds() : Bounds(), object.ToWorld());
}

void SpriteRenderer::Draw(std::vector<DrawItem>& items) {
  if (!sprite || !sprite->texture) return;
  DrawItem item = Item(&sprite->SceneMesh());
  item.texture = sprite->texture;
  item.tint = color;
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
