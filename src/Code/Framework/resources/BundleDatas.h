// The catalogue of the asset bundles: what each holds, needs and weighs, and in which one an asset lies. The
// content build writes it as JSON:
//
//   {"Datas": {"ui": {"hash": "00..ff", "size": 1000, "dependencies": ["common"]}},
//    "Names": {"res/ui/hall.prefab": {"bundle": "ui", "asset": "Res/UI/Hall"},
//              "res/ui/icon.png": {"bundle": "ui", "atlas": "Res/UI/Icons", "sprite": "icon"}}}
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/OrderedMap.h"

namespace Frame::Res {

struct BundleData {
  std::string bundleName;
  std::string bundleHash;  // of its contents, as Engine::Bundle::HashOf gives it
  int64_t bundleSize = 0;
  std::vector<std::string> bundleDependencies;
  bool bundleInPack = false;  // this very version came with the program
};

struct BundleName {
  std::string bundleName;
  std::string assetNameInBundle;
  // Of a sprite that lies in an atlas.
  bool atlasSprite = false;
  std::string atlasName, spriteName;
};

struct BundleDatas {
  Engine::OrderedMap<std::string, BundleData> Datas;  // by the bundle's name
  Engine::OrderedMap<std::string, BundleName> Names;  // by the asset's path, in small letters

  std::string Serialize() const;
  // Throws std::runtime_error for what is no catalogue, and for names that lead out of the bundles' folder.
  static BundleDatas Deserialize(std::string_view text);
};

}  // namespace Frame::Res
