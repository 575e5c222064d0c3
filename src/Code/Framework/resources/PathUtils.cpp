/*
 * Builds places of bundles and translates between asset names by plain text work; no file is
 * touched. The folder and platform come from the device and AssetManager, so those answers depend
 * on where the program runs.
 */
#include "Code/Framework/resources/PathUtils.h"

#include "Code/Framework/resources/AssetManager.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace Frame::Utils {

namespace {

constexpr std::string_view textEndings[] = {".proto", ".def", ".tsv", ".tmx", ".lua"};

// What stands between the last slash and the ending.
std::string NameBefore(std::string_view path, std::initializer_list<std::string_view> endings) {
  // Only the test of the ending ignores case; the name is cut from the path as it was given, so
  // "UI/Hero.TGA" gives "Hero".
  std::string lower = Engine::ToLowerAscii(path);
  for (std::string_view ending : endings) {
    if (!lower.ends_with(ending)) continue;
    std::string name = Engine::Replace(path.substr(0, path.size() - ending.size()), "\\", "");
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name stays.
    return name.substr(name.rfind('/') + 1);
  }
  return "";
}

}  // namespace

std::string PathUtils::GetDataPath(std::string_view path) {
  return Res::AssetManager::RemoteAssetPath() + BundleSaveName + "/" + std::string(path);
}
std::string PathUtils::GetInternalPath(std::string_view path) {
  return Engine::TheDevice().streamingFolder + "/" + BundleSaveName + "/" + std::string(path);
}

std::string PathUtils::FixTextAssetExt(std::string path) {
  // The test minds case. "Map.lua.txt" ends in none of these, so a second call changes nothing.
  for (std::string_view ending : textEndings)
    if (path.ends_with(ending)) return path + ".txt";
  return path;
}
std::string PathUtils::TrimTextAssetExt(std::string path) {
  // The 4 is the length of ".txt". A plain "notes.txt" stays whole, as no listed ending stands
  // before it.
  for (std::string_view ending : textEndings)
    if (path.ends_with(std::string(ending) + ".txt")) return path.substr(0, path.size() - 4);
  return path;
}

std::string PathUtils::ConvertToAtlasSpriteName(std::string_view spritePath) {
  return NameBefore(spritePath, {".png", ".tga", ".jpg"});
}
std::string PathUtils::ConvertToAtlasName(std::string_view atlasPath) {
  return NameBefore(atlasPath, {".spriteatlas"});
}

std::string PathUtils::GetPlatformName() {
  switch (Engine::TheDevice().platform) {
    case Engine::Platform::Android:
      return "Android";
    case Engine::Platform::IPhone:
      return "iOS";
    case Engine::Platform::Windows:
      return "Windows";
    case Engine::Platform::Mac:
      return "OSX";
    case Engine::Platform::Web:
      return "WebGL";
    default:
      return "";
  }
}

}  // namespace Frame::Utils
