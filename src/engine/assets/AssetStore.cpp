/*
 * Holds the engine's assets in one map keyed by their address and ends them late: Destroy only
 * queues an asset, and the queue is worked off in the FrameEnd stage, so code that still runs in
 * the same frame can finish with it.
 */
#include "engine/assets/AssetStore.h"

#include "engine/base/Global.h"
#include "engine/scene/Loop.h"

namespace Engine {

namespace {
constinit Global<AssetStore> theStore;
}

AssetStore& Assets() { return *theStore; }

Asset& GiveToEngine(std::unique_ptr<Asset> asset) { return Assets().Add(std::move(asset)); }

void Destroy(Asset* asset) {
  if (asset) Assets().DestroyLater(*asset);
}

AssetStore::AssetStore() { Loop().Add(Stage::FrameEnd, {this, &AssetStore::RunDestructions}); }

AssetStore::~AssetStore() {
  // The end of one asset may ask for others.
  while (!assets.empty()) assets.erase(assets.begin());
}

Asset& AssetStore::Add(std::unique_ptr<Asset> asset) {
  Asset* added = asset.get();
  assets.emplace(added, std::move(asset));
  return *added;
}

std::vector<Asset*> AssetStore::All() const {
  std::vector<Asset*> all;
  all.reserve(assets.size());
  for (const auto& [asset, owner] : assets) all.push_back(owner.get());
  return all;
}

void AssetStore::RunDestructions() {
  // The list is taken out whole, since a destructor that calls Destroy would otherwise grow the
  // vector under the inner loop; the outer loop then takes what was added.
  while (!dying.empty())
    for (const Ref<Asset>& asset : std::exchange(dying, {}))
      if (asset) assets.erase(asset.Get());
}

}  // namespace Engine
