/*
 * Lists every living asset from its constructor to its destructor, and destroys those still left
 * when the list itself goes.
 */
#include "engine/assets/Asset.h"

#include "engine/base/Global.h"

namespace Engine {

class AssetStore {
 public:
  ~AssetStore() {
    while (!all.empty()) DestroyAsset(all.back());
  }
  void Add(Asset& asset) {
    asset.place = all.size();
    all.push_back(&asset);
  }
  void Remove(Asset& asset) {
    // The last asset moves into the gap and learns its new place, which spares a search but
    // changes the order.
    all.back()->place = asset.place;
    all[asset.place] = all.back();
    all.pop_back();
  }

  std::vector<Asset*> all;
};

namespace {
constinit Global<AssetStore> store;
}

Asset::Asset() { store->Add(*this); }
Asset::~Asset() { store->Remove(*this); }

const std::vector<Asset*>& AllAssets() { return store->all; }

void DestroyAsset(Asset* asset) {
  if (!asset) return;
  asset->ForgetReferences();
  delete asset;
}

}  // namespace Engine
