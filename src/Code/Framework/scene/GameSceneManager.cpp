/*
 * Swaps scenes one at a time. LoadScene records the request and loads the scene's asset, whose
 * callback starts DoLoadScene as a routine; that switches the scene, clears the flag and reports
 * the end. Both share the two names, the flag and the stored callbacks, so no second request may
 * overwrite them while isLoading is set.
 */
#include "Code/Framework/scene/GameSceneManager.h"

#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/assets/Resources.h"
#include "engine/scene/World.h"

namespace Frame::Scene {

bool GameSceneManager::LoadScene(const std::string& sceneName, const std::string& assetPath, bool async,
                                 Callback loadingStart, Callback loading, Callback loadingEnd) {
  if (isLoading) {
    Debug::LogError("场景 {0} 申请加载失败，当前尚未完成 {1} 场景的加载操作.\n", sceneName, targetSceneName);
    return false;
  }
  if (sceneName == currSceneName) return true;
  targetSceneName = sceneName;
  isLoading = true;
  isAsync = async;
  loadingProgress = 0;
  loadingScene = std::move(loading);
  loadingSceneEnd = std::move(loadingEnd);
  if (loadingStart)
    Engine::Guarded("The start of a scene", [&] { loadingStart(currSceneName, sceneName, 0); });
  Res::ResourcesManager::LoadResourceAsync<Engine::Referable>(
      assetPath, [this](Engine::Referable*) { RoutineManager::Instance().StartRoutine(DoLoadScene()); });
  return true;
}

Engine::Routine GameSceneManager::DoLoadScene() {
  bool loaded = true;
  if (isAsync) {
    std::shared_ptr<Engine::Operation> operation = Engine::LoadSceneAsync(targetSceneName);
    while (!operation->done) {
      loadingProgress = operation->progress;
      Engine::Guarded("The progress of a scene", [this] {
        if (loadingScene) loadingScene(currSceneName, targetSceneName, loadingProgress);
      });
      co_await Engine::NextFrame();
    }
    loaded = operation->error.empty();
  } else {
    loaded = Engine::LoadScene(targetSceneName);
  }
  co_await Engine::EndOfFrame();
  Engine::Resources::SweepAsync();
  loadingProgress = 1;
  // Cleared before the end callback runs, so that the callback may itself ask for the next scene.
  isLoading = false;
  // A scene that could not be loaded left the old one in place, and may be asked for again.
  if (loaded) currSceneName = targetSceneName;
  loadingScene = nullptr;
  // Taken out of the member before the call: if the callback starts another load, that load stores
  // its own callback there, which must neither be wiped nor replace the one that is running.
  if (Callback end = std::exchange(loadingSceneEnd, nullptr)) end(currSceneName, currSceneName, 1);
}

}  // namespace Frame::Scene
