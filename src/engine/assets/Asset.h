// What is loaded and shared: textures, sprites, atlases, materials, meshes, sounds, texts, templates. The
// engine owns every asset from the moment it is made; hold a Ref.
//
//   Mesh& mesh = MakeAsset<Mesh>();      mesh.name = "hill";      Destroy(&mesh);
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Ref.h"

namespace Engine {

class Asset : public Referable {
 public:
  std::string name;
  std::string path;  // by which it was loaded; empty when it was made in code

  // Calls back for every other asset that this one needs, so that a sweep leaves it alone.
  virtual void VisitAssets(const std::function<void(Asset*)>&) const {}
};

Asset& GiveToEngine(std::unique_ptr<Asset> asset);

template <class T, class... Arguments>
T& MakeAsset(Arguments&&... arguments) {
  return static_cast<T&>(GiveToEngine(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
}

// At the end of the frame. None is ignored.
void Destroy(Asset* asset);

}  // namespace Engine
