/*
 * Keeps the table that leads from the name of a kind to the functions that make its assets, and
 * makes texts, templates, scenes and data objects itself. The table fills up with the engine's
 * other kinds when it is first asked for. Data files name their type inside, which is looked up in
 * a second table.
 */
#include "engine/assets/AssetKinds.h"

#include <pugixml.hpp>
#include <unordered_map>
#include <utility>

#include "engine/assets/DataAsset.h"
#include "engine/assets/ObjectReader.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/scene/Object.h"

namespace Engine {

void RegisterEngineAssets();  // program/Kinds.cpp, which stands above all folders that have any

namespace {

constinit Global<std::unordered_map<std::string, DataAsset* (*)()>> dataTypes;

std::vector<Asset*> MakeText(AssetFile& file) {
  auto* text = new TextAsset;
  text->bytes = std::move(file.bytes);
  return {text};
}

std::vector<Asset*> MakeTemplate(AssetFile& file) {
  std::vector<Object*> tops = ReadObjects(AsText(file.bytes), file.origin);
  if (tops.size() != 1) {
    // The objects already exist at this point and would stay behind after the throw.
    for (Object* top : tops) Destroy(top);
    throw std::runtime_error("a template is one object, and here are " + std::to_string(tops.size()));
  }
  auto* made = new Template;
  made->original = tops[0];
  return {made};
}

std::vector<Asset*> MakeScene(AssetFile& file) {
  // One that was emptied or cut is none, as a missing one. LoadScene tells of all other mistakes.
  const pugi::xml_parse_result parsed =
      pugi::xml_document().load_buffer(file.bytes.data(), file.bytes.size());
  // The parsed document is dropped; only whether it can be read matters here.
  if (!parsed) throw std::runtime_error(parsed.description());
  auto* scene = new SceneAsset;
  scene->text = AsText(file.bytes);
  scene->file = file.origin;
  return {scene};
}

std::vector<Asset*> MakeData(AssetFile& file) {
  Json data = Json::Parse(AsText(file.bytes));
  auto type = dataTypes->find(data["type"].AsText());
  if (type == dataTypes->end()) throw std::runtime_error("unknown type \"" + data["type"].AsText() + "\"");
  DataAsset& asset = *type->second();
  try {
    asset.Read(data);
  } catch (...) {
    // The new asset is already listed in the store, so a failed reading has to take it out again.
    DestroyAsset(&asset);
    throw;
  }
  return {&asset};
}

struct Kinds {
  std::unordered_map<std::string, AssetKind> byName{
      {"text", {nullptr, MakeText}},
      {"template", {nullptr, MakeTemplate}},
      {"scene", {nullptr, MakeScene}},
      {"data", {nullptr, MakeData}},
  };
  bool hasEngines = false;
};
constinit Global<Kinds> kinds;

auto& ByName() {
  // The flag is set before the call, because the registration comes back through here and would
  // otherwise never end.
  if (!std::exchange(kinds->hasEngines, true)) RegisterEngineAssets();
  return kinds->byName;
}

}  // namespace

void RegisterDataType(std::string_view type, DataAsset* (*make)()) { (*dataTypes)[std::string(type)] = make; }

void RegisterAssetKind(std::string_view name, AssetKind kind) { ByName()[std::string(name)] = kind; }

const AssetKind* FindAssetKind(std::string_view name) {
  auto found = ByName().find(std::string(name));
  // The address stays good when more kinds are added, as an unordered_map does not move its
  // elements.
  return found == ByName().end() ? nullptr : &found->second;
}

}  // namespace Engine
