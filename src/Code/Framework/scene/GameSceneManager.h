// Puts one scene in the place of another, one at a time, and furnishes rooms from templates. The framework
// root has one.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Code/Framework/scene/LightMapTemplateScene.h"
#include "engine/scene/Routine.h"

namespace Frame::Scene {

class GameSceneManager {
 public:
  // Told the present scene, the one that comes, and how far its loading is, from 0 to 1.
  using Callback = std::function<void(const std::string& current, const std::string& target, float progress)>;

  // False while another scene is being loaded. For the present scene there is nothing to do: true, and no
  // callback. The scene's asset comes first, so that its bundle is there. `loading` is for async loads; at
  // the end both names are those of the scene that is now present.
  bool LoadScene(const std::string& sceneName, const std::string& assetPath, bool async,
                 Callback loadingStart = nullptr, Callback loading = nullptr, Callback loadingEnd = nullptr);

  bool IsLoading() const { return isLoading; }
  float LoadingProgress() const { return loadingProgress; }
  const std::string& CurrSceneName() const { return currSceneName; }
  const std::string& TargetSceneName() const { return targetSceneName; }

  std::shared_ptr<LightMapTemplateSceneParam> LoadLightMapTemplateScene(
      const std::string& templateScenePath, const std::string& lightDataPath,
      const std::vector<std::string>& lightMapPaths, const std::vector<std::string>& lightMapDirPaths = {},
      const std::vector<std::string>& lightMapShadowMaskPaths = {}) {
    return GameLightMapTemplateSceneLoader::LoadScene(templateScenePath, lightDataPath, lightMapPaths,
                                                      lightMapDirPaths, lightMapShadowMaskPaths);
  }
  void UnLoadLightMapTemplateScene(LightMapTemplateSceneParam* scene) {
    GameLightMapTemplateSceneLoader::UnLoad(scene);
  }

 private:
  Engine::Routine DoLoadScene();

  std::string currSceneName, targetSceneName;
  bool isAsync = true, isLoading = false;
  float loadingProgress = 0;
  Callback loadingScene, loadingSceneEnd;
};

}  // namespace Frame::Scene
