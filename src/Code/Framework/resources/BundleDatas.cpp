/*
 * Turns the catalogue into JSON and back. Whether an entry is a sprite is not written as such:
 * Serialize writes either "asset" or "atlas" and "sprite", and Deserialize goes by whether
 * "sprite" is there. bundleInPack is left out as well and comes back false, until
 * BundlesManager::Initialize sets it.
 */
#include "Code/Framework/resources/BundleDatas.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace Frame::Res {

using Engine::Json;

std::string BundleDatas::Serialize() const {
  std::vector<Json::Member> datas, names;
  for (const auto& [name, data] : Datas) {
    Json dependencies = Json::Array();
    for (const std::string& other : data.bundleDependencies) dependencies.Add(other);
    datas.push_back({name, Json::Object({{"hash", data.bundleHash},
                                         {"size", data.bundleSize},
                                         {"dependencies", std::move(dependencies)}})});
  }
  for (const auto& [path, name] : Names) {
    std::vector<Json::Member> entry{{"bundle", name.bundleName}};
    if (name.atlasSprite) {
      entry.insert(entry.end(), {{"atlas", name.atlasName}, {"sprite", name.spriteName}});
    } else {
      entry.push_back({"asset", name.assetNameInBundle});
    }
    names.push_back({path, Json::Object(std::move(entry))});
  }
  return Json::Object({{"Datas", Json::Object(std::move(datas))}, {"Names", Json::Object(std::move(names))}})
      .WriteForPeople();
}

BundleDatas BundleDatas::Deserialize(std::string_view text) {
  Json json = Json::Parse(text);
  BundleDatas catalogue;
  for (const auto& [name, entry] : json["Datas"].Members()) {
    // The name becomes part of a file name in the cache, so one that leads out of the folder ends
    // the whole reading.
    if (!Engine::FileInside("bundles", name))
      throw std::runtime_error("\"" + name + "\" is no name for a bundle");
    BundleData data{name, entry["hash"].AsText(), entry["size"].AsInt64(), {}, false};
    for (const Json& other : entry["dependencies"].Items()) data.bundleDependencies.push_back(other.AsText());
    catalogue.Datas.Set(name, std::move(data));
  }
  for (const auto& [path, entry] : json["Names"].Members()) {
    BundleName name{entry["bundle"].AsText(), entry["asset"].AsText(), entry.Has("sprite"),
                    entry["atlas"].AsText(), entry["sprite"].AsText()};
    // Only the form of the name is checked; the bundle need not be listed in Datas.
    if (!Engine::FileInside("bundles", name.bundleName))
      throw std::runtime_error("\"" + path + "\" lies in no bundle");
    // GetBundleName looks up in small letters, so "Res/UI/Hall" must be kept as "res/ui/hall".
    // Paths that differ only in case share one key.
    catalogue.Names.Set(Engine::ToLowerAscii(path), std::move(name));
  }
  return catalogue;
}

}  // namespace Frame::Res
