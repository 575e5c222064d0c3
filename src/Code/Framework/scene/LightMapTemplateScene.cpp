/*
 * Loads a room with its precomputed light and hands that light to the renderers. LoadScene checks
 * the paths, loads the parts and keeps both together in one param, from which UnLoad gives them
 * back. Using the light is a separate step: AssignSceneLightMap installs the light maps, and
 * AssignSceneLightingData writes each renderer's map number and place. Stored places and renderers
 * are matched by position alone, so the template must keep its renderers in the order of the
 * stored data.
 */
#include "Code/Framework/scene/LightMapTemplateScene.h"

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace Frame {

using Engine::Object;
using Res::ResourcesManager;

namespace {

// Keeps the order of the file, since PlaceOnLightMaps pairs the nodes with renderers by position.
std::vector<NodeLightingData> ReadNodes(const Engine::Json& list) {
  std::vector<NodeLightingData> nodes;
  for (const Engine::Json& item : list.Items()) {
    NodeLightingData& node = nodes.emplace_back();
    node.index = item["index"].AsInt();
    const Engine::Json& place = item["scaleOffset"];
    for (int i = 0; i < 4; i++) node.scaleOffset[i] = static_cast<float>(place[i].AsDouble());
  }
  return nodes;
}

}  // namespace

void SceneLightingData::Read(const Engine::Json& data) {
  // Adds to the entries that are already there. The braces fill TemplateLightingData in the order
  // of its fields, so the two must change together.
  for (const Engine::Json& item : data["templateLightmapDatas"].Items())
    templateLightmapDatas.push_back({item["templateName"].AsText(), item["hasStaticBatching"].AsBool(),
                                     ReadNodes(item["staticBatchingLightingDatas"]),
                                     item["hasStaticNoBatching"].AsBool(),
                                     ReadNodes(item["staticNoBatchingLightingDatas"])});
}

namespace Scene {

namespace {

// Adds one entry for each path, whatever the load gave, so that textures[i] still belongs to
// paths[i] when UnloadTextures pairs them.
TextureList LoadTextures(const std::vector<std::string>& paths) {
  TextureList textures;
  for (const std::string& path : paths) textures.push_back(ResourcesManager::LoadTexture(path));
  return textures;
}

void UnloadTextures(const std::vector<std::string>& paths, const TextureList& textures) {
  for (size_t i = 0; i < std::min(paths.size(), textures.size()); i++)
    ResourcesManager::Unload(paths[i], textures[i], false);
}

}  // namespace

std::shared_ptr<LightMapTemplateSceneParam> GameLightMapTemplateSceneLoader::LoadScene(
    const std::string& templateScenePath, const std::string& lightDataPath,
    const std::vector<std::string>& lightMapPaths, const std::vector<std::string>& lightMapDirPaths,
    const std::vector<std::string>& lightMapShadowMaskPaths) {
  // Gives back a plain nullptr, which turns into the empty shared_ptr that LoadScene returns.
  auto refuse = [](const std::string& why) {
    Debug::LogError(why);
    return nullptr;
  };
  if (templateScenePath.empty()) return refuse("templateScenePath is IsNullOrEmpty!");
  if (lightDataPath.empty()) return refuse("lightDataPath is IsNullOrEmpty!");
  if (lightMapPaths.empty()) return refuse("lightMapPaths is empty!");
  // Either list may be left empty, but otherwise needs one path per light map: with 3 light maps,
  // 0 or 3 paths pass and 2 are refused.
  const std::pair<const char*, const std::vector<std::string>&> others[] = {
      {"lightMapDirPaths", lightMapDirPaths}, {"lightMapShadowMaskPaths", lightMapShadowMaskPaths}};
  for (const auto& [name, paths] : others)
    if (!paths.empty() && paths.size() != lightMapPaths.size())
      return refuse(Engine::Format("{0}.Count={1} != lightMapPaths.Count={2}",
                                   {name, paths.size(), lightMapPaths.size()}));

  // Loading begins only after all checks have passed, so a refusal leaves nothing to unload.
  auto scene = std::make_shared<LightMapTemplateSceneParam>();
  scene->templateScenePath = templateScenePath;
  scene->lightDataPath = lightDataPath;
  scene->lightMapPaths = lightMapPaths;
  scene->lightMapDirPaths = lightMapDirPaths;
  scene->lightMapShadowMaskPaths = lightMapShadowMaskPaths;
  scene->sceneInstance = ResourcesManager::LoadSceneObject(templateScenePath, true);
  scene->sceneLightingData = ResourcesManager::LoadResource<SceneLightingData>(lightDataPath);
  scene->ligthMaps = LoadTextures(lightMapPaths);
  scene->ligthDirMaps = LoadTextures(lightMapDirPaths);
  scene->ligthShadowMaskMaps = LoadTextures(lightMapShadowMaskPaths);
  return scene;
}

// Leaves the param's fields as they are, so it is meant for one call per loaded room: a second
// would hand the same parts back again.
void GameLightMapTemplateSceneLoader::UnLoad(LightMapTemplateSceneParam* scene) {
  if (!scene) return Debug::LogError("LightMapTemplateSceneParam is null!");
  ResourcesManager::Unload(scene->templateScenePath, scene->sceneInstance, true);
  ResourcesManager::Unload(scene->lightDataPath, scene->sceneLightingData, false);
  UnloadTextures(scene->lightMapPaths, scene->ligthMaps);
  UnloadTextures(scene->lightMapDirPaths, scene->ligthDirMaps);
  UnloadTextures(scene->lightMapShadowMaskPaths, scene->ligthShadowMaskMaps);
}

}  // namespace Scene

namespace {

// Pairs the first renderer with the first place and so on, and ignores what is left over on either
// side. With an indexOffset of 4, a stored index of 1 becomes light map 5.
void PlaceOnLightMaps(const Object& root, const std::vector<NodeLightingData>& places, int32_t indexOffset) {
  std::vector<Engine::Renderer*> renderers = root.GetAllBelow<Engine::Renderer>();
  for (size_t i = 0; i < std::min(renderers.size(), places.size()); i++) {
    // The renderer keeps what it had, but still uses up its place in the list, so the pairs after
    // it don't shift.
    if (places[i].index < 0) continue;
    renderers[i]->lightMap = indexOffset + places[i].index;
    renderers[i]->lightMapScaleOffset = places[i].scaleOffset;
  }
}

void AssignTemplateLightingData(const TemplateLightingData& data, const Object& sceneObject,
                                int32_t indexOffset) {
  // Without static batching the first list is for the renderers of the whole object, and the
  // second list isn't used.
  const Object* root = data.hasStaticBatching ? sceneObject.FindChild("static_batching") : &sceneObject;
  // A missing child ends the work on this entry, its second list included.
  if (!root) return;
  PlaceOnLightMaps(*root, data.staticBatchingLightingDatas, indexOffset);
  if (!data.hasStaticBatching || !data.hasStaticNoBatching) return;
  root = sceneObject.FindChild("static_no_batching");
  if (root) PlaceOnLightMaps(*root, data.staticNoBatchingLightingDatas, indexOffset);
}

}  // namespace

void SceneLightingDataAssigner::AssignSceneLightMap(const TextureList& lightMaps) {
  std::vector<Engine::Ref<Engine::Texture>>& maps = Engine::SceneLighting().lightMaps;
  maps = lightMaps;
  // The gaps are taken out of the copy only, so the caller's list still lines up with its paths
  // for UnLoad.
  std::erase(maps, nullptr);
}

void SceneLightingDataAssigner::AssignSceneLightingData(Object* sceneObject, const SceneLightingData& data,
                                                        int32_t indexOffset) {
  if (!sceneObject) return Debug::LogError("AssignSceneLightingData sceneObject is null!");
  // All entries are applied to the same object in stored order; where two reach the same renderer,
  // the later one wins.
  for (const TemplateLightingData& entry : data.templateLightmapDatas)
    AssignTemplateLightingData(entry, *sceneObject, indexOffset);
}

}  // namespace Frame
