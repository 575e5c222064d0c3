/*
 * Bends meshes on the processor so that their vertices follow objects of the scene. OnCreate or
 * Adopt ties each mesh to its bones and keeps a matrix from the mesh into each bone's space. Draw
 * then calls Pose, which builds a bent copy and reuses it until the body or a bone has moved.
 * `meshes` and `bones` run side by side by index.
 */
#include "engine/draw/SkinnedMeshRenderer.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

namespace {

// Below the body, or else beside it.
Object& NearestBone(Object& body, const std::string& name) {
  // Searches below the body first and then below one parent after another, so the closest match
  // wins over one of the same name further up.
  for (Object* place = &body; place; place = place->Parent())
    if (Object* bone = place->FindBelow(name)) return *bone;
  return body;
}

}  // namespace

void SkinnedMeshRenderer::OnCreate() {
  // Starts behind the entries that are already there, so meshes that came through Adopt keep their
  // bones. A missing mesh still gets an empty entry, which keeps the indices in step.
  for (size_t i = bones.size(); i < meshes.size(); i++) {
    Bones& own = bones.emplace_back();
    if (!meshes[i]) continue;
    for (const std::string& name : meshes[i]->bones) {
      Object& bone = NearestBone(object, name);
      own.objects.emplace_back(&bone);
      // With the body at 1 and the bone at 3, a vertex at 2.5 in the mesh lies 0.5 beyond the
      // bone. When the bone moves to 4, Pose puts the vertex at 4.5 - 1 = 3.5.
      own.toBone.push_back(bone.ToLocal() * object.ToWorld());
    }
  }
}

void SkinnedMeshRenderer::Adopt(const SkinnedMeshRenderer& other, Object& skeleton) {
  for (size_t i = 0; i < other.bones.size(); i++) {
    meshes.push_back(other.meshes[i]);
    sharedMaterials.resize(meshes.size());
    if (i < other.sharedMaterials.size()) sharedMaterials.back() = other.sharedMaterials[i];
    Bones& own = bones.emplace_back();
    // Copied, not reckoned anew, because the new skeleton may stand in another pose than the one
    // the mesh was made for.
    own.toBone = other.bones[i].toBone;
    for (size_t bone = 0; bone < own.toBone.size(); bone++) {
      Object* found = skeleton.FindBelow(other.meshes[i]->bones[bone]);
      own.objects.emplace_back(found ? found : &skeleton);
    }
  }
}

void SkinnedMeshRenderer::Clear() {
  // Only the bent copies belong to this renderer and are destroyed; the meshes themselves are
  // merely let go.
  for (const Bones& own : std::exchange(bones, {})) DestroyAsset(own.posed);
  meshes.clear();
  SetSharedMaterial(nullptr);
  sharedMaterials.clear();
}

Object* SkinnedMeshRenderer::Bone(size_t mesh, size_t bone) const {
  return mesh < bones.size() && bone < bones[mesh].objects.size() ? bones[mesh].objects[bone].Get() : nullptr;
}

Mesh& SkinnedMeshRenderer::Pose(size_t index) {
  Mesh& mesh = *meshes[index];
  Bones& own = bones[index];
  if (own.objects.empty()) return mesh;
  // The body's version comes first, then one for each bone, 0 for a lost one. If none has changed,
  // the last copy is still right.
  std::vector<uint32_t> versions{object.PoseVersion()};
  for (const Ref<Object>& bone : own.objects) versions.push_back(bone ? bone->PoseVersion() : 0);
  if (own.posed && versions == own.drawnAt) return *own.posed;
  own.drawnAt = std::move(versions);
  if (!own.posed) own.posed = &Mesh::Create(mesh.name);

  std::vector<Matrix> moves;
  for (size_t i = 0; i < own.objects.size(); i++)
    moves.push_back(own.objects[i] ? object.ToLocal() * own.objects[i]->ToWorld() * own.toBone[i]
                                   : Matrix(1));
  // Begins from the unbent mesh each time, so that movements do not add up from pose to pose.
  own.posed->vertices = mesh.vertices;
  own.posed->triangles = mesh.triangles;
  own.posed->normals = mesh.normals;
  for (size_t i = 0; i < mesh.boneOfVertex.size(); i++) {
    const Matrix& move = moves[mesh.boneOfVertex[i]];
    Vertex& vertex = own.posed->vertices[i];
    vertex.position = TransformPoint(move, vertex.position);
    if (i < mesh.normals.size())
      own.posed->normals[i] = Normalized(TransformDirection(move, mesh.normals[i]));
  }
  own.posed->Changed();
  return *own.posed;
}

void SkinnedMeshRenderer::Draw(std::vector<DrawItem>& items) {
  // Counts the bones, not the meshes: a mesh added after OnCreate has no entry yet that Pose could
  // use.
  for (size_t i = 0; i < bones.size(); i++)
    if (meshes[i]) items.push_back(Item(&Pose(i), i));
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  // The box spans the places of the body and its bones, so without bones it is a single point.
  Vector3 lowest = object.Position(), highest = lowest;
  for (const Bones& own : bones) {
    for (const Ref<Object>& bone : own.objects) {
      if (!bone) continue;
      lowest = glm::min(lowest, bone->Position());
      highest = glm::max(highest, bone->Position());
    }
  }
  return {(lowest + highest) / 2.0f, (highest - lowest) / 2.0f};
}

void SkinnedMeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("meshes", meshes);
}

void SkinnedMeshRenderer::OnDestroy() {
  for (const Bones& own : bones) DestroyAsset(own.posed);
  Renderer::OnDestroy();
}

}  // namespace Engine
