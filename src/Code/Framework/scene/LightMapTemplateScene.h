// A room that is built from a template instead of a scene file. Its light was computed beforehand: light
// maps, and for each renderer the place on them, are stored beside the template.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/assets/DataAsset.h"
#include "engine/base/Math.h"

namespace Engine {
class Object;
class Texture;
}  // namespace Engine

namespace Frame {

// Of one renderer.
struct NodeLightingData {
  int32_t index = -1;  // of its light map; negative for none
  Engine::Vector4 scaleOffset{1, 1, 0, 0};
};

struct TemplateLightingData {
  std::string templateName;
  // The renderers that were joined lie below a child "static_batching", further ones below
  // "static_no_batching".
  bool hasStaticBatching = false;
  std::vector<NodeLightingData> staticBatchingLightingDatas;
  bool hasStaticNoBatching = false;
  std::vector<NodeLightingData> staticNoBatchingLightingDatas;
};

class SceneLightingData : public Engine::DataAsset {
 public:
  std::vector<TemplateLightingData> templateLightmapDatas;

  void Read(const Engine::Json& data) override;
};

using TextureList = std::vector<Engine::Ref<Engine::Texture>>;

namespace Scene {

// A room that is loaded, and by which paths its parts go back.
struct LightMapTemplateSceneParam {
  std::string templateScenePath, lightDataPath;
  std::vector<std::string> lightMapPaths, lightMapDirPaths, lightMapShadowMaskPaths;
  Engine::Ref<Engine::Object> sceneInstance;
  TextureList ligthMaps, ligthDirMaps, ligthShadowMaskMaps;
  Engine::Ref<SceneLightingData> sceneLightingData;
};

class GameLightMapTemplateSceneLoader {
 public:
  // None, and an error line, when a path is missing or a list is neither empty nor as long as the light maps.
  // The light is not put to use yet: see SceneLightingDataAssigner.
  static std::shared_ptr<LightMapTemplateSceneParam> LoadScene(
      const std::string& templateScenePath, const std::string& lightDataPath,
      const std::vector<std::string>& lightMapPaths, const std::vector<std::string>& lightMapDirPaths,
      const std::vector<std::string>& lightMapShadowMaskPaths);
  static void UnLoad(LightMapTemplateSceneParam* scene);
};

}  // namespace Scene

struct SceneLightingDataAssigner {
  // Puts these in the place of the scene's light maps; later ones move up where one is missing.
  static void AssignSceneLightMap(const TextureList& lightMaps);
  // Gives each renderer of the room its place on them; the room's first light map is number `indexOffset`.
  static void AssignSceneLightingData(Engine::Object* sceneObject, const SceneLightingData& data,
                                      int32_t indexOffset);
};

}  // namespace Frame
