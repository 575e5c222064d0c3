/*
 * Brings in a mesh and material by path and puts them on renderers that already exist. OnStart
 * asks for the pack, whose Read resolves the assets named in its data, and the callback hands them
 * to each renderer. OnDestroy gives the pack back under the same path.
 */
#include "Code/Framework/resources/MeshResourcePackLoader.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

void MeshResourcePack::Read(const Engine::Json& data) {
  mat = Engine::Resources::Load<Engine::Material>(data["mat"].AsText());
  mesh = Engine::Resources::Load<Engine::Mesh>(data["mesh"].AsText());
}

void MeshResourcePack::VisitAssets(const std::function<void(Asset*)>& visit) const {
  visit(mat);
  visit(mesh);
}

void MeshResourceSetPack::Read(const Engine::Json& data) {
  for (const Engine::Json& path : data["meshes"].Items())
    meshes.push_back(Engine::Resources::Load<Engine::Mesh>(path.AsText()));
  for (const Engine::Json& path : data["materials"].Items())
    materials.push_back(Engine::Resources::Load<Engine::Material>(path.AsText()));
}

void MeshResourceSetPack::VisitAssets(const std::function<void(Asset*)>& visit) const {
  for (const Engine::Ref<Engine::Mesh>& mesh : meshes) visit(mesh);
  for (const Engine::Ref<Engine::Material>& material : materials) visit(material);
}

void MeshResourcePackLoader::Describe(Engine::Fields& fields) {
  fields("renderers", renderers);
  fields("resPackPath", resPackPath);
}

void MeshResourcePackLoader::OnStart() {
  ResourcesManager::LoadResourceAsync<MeshResourcePack>(
      resPackPath, [self = Engine::Ref(this), path = resPackPath](MeshResourcePack* loaded) {
        // The component can be destroyed while the pack is on its way. The path was copied for
        // this case, since the member is gone by then.
        if (!self) return ResourcesManager::Unload(path, loaded, false);
        self->pack = loaded;
        if (!loaded) return;
        // Places left empty in the list are skipped, and the renderers share one material rather
        // than getting copies.
        for (Engine::MeshRenderer* renderer : self->renderers) {
          if (!renderer) continue;
          renderer->SetSharedMaterial(loaded->mat);
          renderer->mesh = loaded->mesh;
        }
      });
}

// When the pack has not arrived, pack is null and Unload ignores it; the callback then gives it
// back.
void MeshResourcePackLoader::OnDestroy() { ResourcesManager::Unload(resPackPath, pack, false); }

}  // namespace HotFix_Project
