// What is loaded and shared: textures, sprites, atlases, materials, meshes, sounds, texts, templates. The
// engine owns every asset from its making on; hold a Ref.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Ref.h"

namespace Engine {

class Asset : public Referable {
 public:
  std::string name;
  std::string path;  // by which it was loaded; empty when it was made in code

  // Calls back for every other asset that this one needs, so that a sweep leaves those alone.
  virtual void VisitAssets(const std::function<void(Asset*)>&) const {}

 protected:
  Asset();
  ~Asset() override;

 private:
  friend class AssetStore;
  friend void DestroyAsset(Asset* asset);
  size_t place = 0;
};

// In no particular order.
const std::vector<Asset*>& AllAssets();
void DestroyAsset(Asset* asset);

}  // namespace Engine
