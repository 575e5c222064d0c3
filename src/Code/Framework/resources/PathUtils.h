// Where bundles lie, on the device and on the server, and what names of assets say.
#pragma once

#include <string>
#include <string_view>

#include "Code/Framework/core/Names.h"

namespace Frame::Utils {

class PathUtils {
 public:
  static constexpr const char* BundleSaveName = "bundles";

  static std::string GetDataPath(std::string_view path);      // on the resource server
  static std::string GetInternalPath(std::string_view path);  // in the program's package

  // Some texts go by another ending among the assets: "Map.lua" is "Map.lua.txt" there.
  static std::string FixTextAssetExt(std::string path);
  static std::string TrimTextAssetExt(std::string path);

  // "icon" of "Res/UI/icon.PNG" and "Map" of "Res/Map.spriteatlas"; empty for other paths.
  static std::string ConvertToAtlasSpriteName(std::string_view spritePath);
  static std::string ConvertToAtlasName(std::string_view atlasPath);

  static std::string GetPlatformName();  // a folder on the resource server
};

}  // namespace Frame::Utils
