// Every asset there is, in no order.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Event.h"

namespace Engine {

// Owns each asset from Add until the frame end after DestroyLater, or until the store itself ends.
// Keyed by address, an asset is removed without a search.
class AssetStore {
 public:
  AssetStore();
  ~AssetStore();

  Asset& Add(std::unique_ptr<Asset> asset);
  void DestroyLater(Asset& asset) { dying.push_back(&asset); }
  std::vector<Asset*> All() const;

 private:
  void RunDestructions();

  std::unordered_map<const Asset*, std::unique_ptr<Asset>> assets;
  std::vector<Ref<Asset>> dying;
};

AssetStore& Assets();

}  // namespace Engine
