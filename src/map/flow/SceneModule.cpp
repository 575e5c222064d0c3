#include "map/flow/SceneModule.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/LancherProgress.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/resources/AudioManager.h"
#include "Code/Framework/scene/GameSceneManager.h"
#include "Code/Framework/scene/LevelSetting.h"
#include "engine/base/Global.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapMusic.h"
#include "map/flow/MoviePlayerManager.h"
#include "model/GameData.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIInputLimit.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using Engine::Routine;

namespace {

constexpr float mapFarPlane = 1200;
// Layers that the map does not show: models for the interface are drawn by cameras of their own.
constexpr int32_t interfaceModels = 1 << 12, interfaceModelLights = 1 << 11;
constexpr const char* loadingMusic = "BGM_loading.mp3";

void UpdateLoadingWindow(LoadingTaskID task, float progress) {
  LancherProgressHandle::Instance().UpdateLoadingTaskProgress(task, progress);
}

void ShowLoadingWindow() {
  LancherProgressHandle::Instance().RemoveAllLoadingTask();
  for (LoadingTaskID task : {LoadingTaskID::UnLoadScene, LoadingTaskID::LoadScene, LoadingTaskID::InitScene})
    UpdateLoadingWindow(task, 0);
}

// One way into the map at a time: who asks for it anew begins anew.
constinit Engine::Global<Engine::RoutineHandle> entry;

void Start(Routine routine) { RoutineManager::Instance().StartRoutine(std::move(routine)); }
void Enter(Routine routine) {
  entry->Stop();
  *entry = RoutineManager::Instance().StartRoutine(std::move(routine));
}

Routine UnloadScene() {
  UIManager::GetInst()->Clear();
  UITextImageScaleComponent::ClearAllCacheObject();
  Engine::CancelAllTimers();
  co_await Engine::NextFrame();
  UpdateLoadingWindow(LoadingTaskID::UnLoadScene, 1);
}

void InitCamera() {
  Engine::Camera& camera = *UIManager::GetInst()->MainCamera();
  camera.clear = Engine::Camera::Clear::Color;
  camera.background = {0, 0, 0, 1};
  camera.farPlane = mapFarPlane;
  camera.cullingMask &= ~(interfaceModels | interfaceModelLights);
  UIManager::GetInst()->uiCamera->cullingMask &= ~interfaceModels;
}

void PlayClouds(StartCloudEffectStateEnum state) {
  GameFrame::DispatchEvent(ME_MapStartCloudEffect{.state = state});
}

// The clouds close over what was on the screen; behind them the map is entered, which parts them again. Who
// needs something soon may load it when it hears of them.
Routine ShowStartCloudEffect() {
  PlayClouds(StartCloudEffectStateEnum::Play);
  co_await Engine::Seconds(0.8);
  MoviePlayerManager::Instance().Clear();  // the clouds cover its last picture
  co_await Engine::Seconds(1.2);
  LancherProgressHandle::Instance()
      .CloseWindow();  // nobody sees the empty map that comes up behind the clouds
  PlayClouds(StartCloudEffectStateEnum::Stop);
  co_await Engine::EndOfFrame();
  MapMusic::Begin();  // not with the main screen, which a new player sees only after the guide
  GameFrame::DispatchEvent(ME_SetInputInteractive{.enable = true});
  MapManager::Instance().EnterMap();
}

// One step in a frame: each of them takes its time.
Routine InitScene() {
  GameData::Instance().MapSceneData->InitMapData();
  Engine::Gestures().tapsFirst = true;
  InitCamera();
  UIInputLimitTypeManager::RegisterInputLimitType(std::make_shared<UIInputPlayerNameLimitComponent>());
  MapManager::Instance().InitMap();
  co_await Engine::NextFrame();
  UpdateLoadingWindow(LoadingTaskID::InitScene, 1);
  Frame::Entrance::audioManager->Stop(loadingMusic, true);
  co_await Engine::NextFrame();
  Engine::Camera* camera = UIManager::GetInst()->MainCamera();
  QualityManager::SetCameraBigMapQuality(camera, LevelSetting::CurrentSetting().m_CameraBigMapLevel);
  co_await Engine::NextFrame();
  camera->SetEnabled(true);
  auto enter = [] { Enter(ShowStartCloudEffect()); };
  if (!GameData::Instance().MarkData->IsCanPlayNewVedio()) {
    enter();
    co_return;
  }
  LancherProgressHandle::Instance().CloseWindow();
  MoviePlayerManager::Instance().PlayMovie("OpenningMovie", enter);
}

}  // namespace

class Scene_SwitchScene_Processor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override {
    return {{this, &Scene_SwitchScene_Processor::OnSceneSwitch}};
  }

 private:
  // A scene that stands already is furnished anew: what it shows may have changed. One that is being loaded
  // will show the newest by itself.
  void OnSceneSwitch(const ME_SceneSwitch& event) {
    auto& scenes = *Frame::Entrance::sceneManager;
    if (scenes.IsLoading() && scenes.TargetSceneName() == event.sceneName) return;
    ShowLoadingWindow();
    Start(UnloadScene());
    if (scenes.CurrSceneName() == event.sceneName) {
      MoviePlayerManager::Instance().Clear();
      UpdateLoadingWindow(LoadingTaskID::LoadScene, 1);
      return Enter(InitScene());
    }
    scenes.LoadScene(
        event.sceneName, event.assetPath, event.isAsync, nullptr,
        [](auto&, auto&, float progress) { UpdateLoadingWindow(LoadingTaskID::LoadScene, progress); },
        [](auto&, auto&, float) {
          UpdateLoadingWindow(LoadingTaskID::LoadScene, 1);
          Enter(InitScene());
        });
  }
};

void SwitchToWorldMap() {
  GameFrame::DispatchEvent(ME_SceneSwitch{.sceneName = SceneConst::WORLD_MAP_SCENE_NAME,
                                          .assetPath = SceneConst::WORLD_MAP_SCENE_RES_PATH,
                                          .isAsync = SceneConst::WORLD_MAP_ASYNC_LOAD});
}

ProcessorList SceneModule::ListProcessors() { return New<Scene_SwitchScene_Processor>(); }

}  // namespace HotFix_Project
