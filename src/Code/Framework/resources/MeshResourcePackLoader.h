// Meshes with their materials that come later than the objects that show them.
#pragma once

#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"

namespace Engine {
class Material;
class Mesh;
class MeshRenderer;
}  // namespace Engine

namespace HotFix_Project {

class MeshResourcePack : public Engine::DataAsset {
 public:
  Engine::Ref<Engine::Material> mat;
  Engine::Ref<Engine::Mesh> mesh;

  void Read(const Engine::Json& data) override;
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;
};

// Many meshes and materials that are loaded together.
class MeshResourceSetPack : public Engine::DataAsset {
 public:
  std::vector<Engine::Ref<Engine::Mesh>> meshes;
  std::vector<Engine::Ref<Engine::Material>> materials;

  void Read(const Engine::Json& data) override;
  void VisitAssets(const std::function<void(Asset*)>& visit) const override;
};

// Puts a pack on its renderers as soon as the pack is loaded.
class MeshResourcePackLoader : public Engine::Component {
 public:
  std::vector<Engine::Ref<Engine::MeshRenderer>> renderers;
  std::string resPackPath;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Engine::Ref<MeshResourcePack> pack;
};

}  // namespace HotFix_Project
