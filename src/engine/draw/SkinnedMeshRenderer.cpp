#include "engine/draw/SkinnedMeshRenderer.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

Bounds SkinnedMeshRenderer::WorldBounds() const {
  return (mesh ? mesh->MeasureBounds() : Bounds()).Moved(object.ToWorld());
}

void SkinnedMeshRenderer::Draw(std::vector<DrawItem>& items) {
  if (!mesh) return;
  if (!posed) posed = &Mesh::Create("Posed");
  // What a bone does to a point of the mesh at rest. A bone that is gone leaves its points at rest.
  const Matrix toLocal = object.ToLocal();
  std::vector<Matrix> moves(std::max(bones.size(), mesh->restPoses.size()), Matrix(1));
  for (size_t i = 0; i < bones.size() && i < mesh->restPoses.size(); i++)
    if (bones[i]) moves[i] = toLocal * bones[i]->ToWorld() * mesh->restPoses[i];

  posed->vertices = mesh->vertices;
  posed->normals = mesh->normals;
  posed->triangles = mesh->triangles;
  posed->partStarts = mesh->partStarts;
  posed->secondTexture = mesh->secondTexture;
  for (size_t i = 0; i < mesh->weights.size() && i < posed->vertices.size(); i++) {
    const Mesh::Weights& weights = mesh->weights[i];
    Matrix move(0);
    for (int b = 0; b < 4; b++)
      if (weights.share[b] > 0 && weights.bone[b] < moves.size())
        move += moves[weights.bone[b]] * weights.share[b];
    if (move[3][3] <= 0) continue;
    posed->vertices[i].position = TransformPoint(move, posed->vertices[i].position);
    if (i < posed->normals.size())
      posed->normals[i] = Normalized(TransformDirection(move, posed->normals[i]));
  }
  posed->Changed();
  for (int32_t part = 0; part < posed->PartCount(); part++) items.push_back(Item(posed, part));
}

void SkinnedMeshRenderer::OnDestroy() {
  Renderer::OnDestroy();
  DestroyAsset(posed);
}

void SkinnedMeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("mesh", mesh);
  fields("bones", bones);
}

}  // namespace Engine
