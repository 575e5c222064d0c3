// From the request for the map's scene to the first drag that the player may make.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "boot/LancherWindows.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "features/GameData.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapSceneGameData.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapManager.h"
#include "map/flow/MapSceneState.h"
#include "tests/boot/Client.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

class Entry : public Client {
 protected:
  static constexpr double frame = 1.0 / 60;

  Entry() {
    Hear<ME_MapStartCloudEffect>([this](const ME_MapStartCloudEffect& event) {
      Note(event.state == StartCloudEffectStateEnum::Play ? "clouds close" : "clouds are closed");
    });
    Hear<ME_OpenCloseUI>([this](const ME_OpenCloseUI& event) {
      if (event.panelId == PanelID::MainUIPanel) Note("main screen");
      if (event.panelId == PanelID::LoginPanel) hasLogin = true;
    });
    Hear<ME_SetInputInteractive>([this](const ME_SetInputInteractive&) { Note("touches"); });
  }

  template <class T>
  static void Hear(std::function<void(const T&)> note) {
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<T>(),
        [note](const Frame::Notification& heard) { note(**std::any_cast<const T*>(&heard.body)); }, "test");
  }
  void Note(const std::string& what) { story.push_back({Engine::Time().now, what}); }
  double TimeOf(const std::string& what) const {
    for (auto& [time, told] : story)
      if (told == what) return time;
    return -1;
  }

  void Start() {
    Begin();
    ASSERT_TRUE(Await([&] { return hasLogin; }));
    Engine::Time().UseManual();
    story.clear();
    MapDebugUtils::SimulationLogin(1, "entry", true);
  }
  static bool Run(const std::function<bool()>& condition, double seconds = 60) {
    return Engine::Loop().RunUntil(condition, seconds, frame);
  }
  template <class State>
  static bool IsIn() {
    auto* states = MapManager::Instance().sceneStateCtrl;
    return states && dynamic_cast<State*>(states->StateMachine().CurrentState().get());
  }
  static Engine::Vector3 Drag() {
    Engine::Vector3 before = MapManager::Instance().cameraCtrl->GetCameraPos();
    Engine::Input().Press({960, 300});
    Engine::Loop().RunUntil([] { return false; }, frame, frame);
    for (float x : {900.0f, 800.0f, 700.0f}) {
      Engine::Input().Move({x, 300});
      Engine::Loop().RunUntil([] { return false; }, frame, frame);
    }
    Engine::Input().Release();
    Engine::Loop().RunUntil([] { return false; }, frame, frame);
    return MapManager::Instance().cameraCtrl->GetCameraPos() - before;
  }

  std::vector<std::pair<double, std::string>> story;
  bool hasLogin = false;
};

TEST_F(Entry, LeadsBehindCloudsIntoTheMap) {
  Start();
  ASSERT_TRUE(Run([] { return IsIn<InitMapState>(); })) << "the scene is there, and the map's managers";
  auto* loading = Engine::TheWorld().FindComponent<HotFix::LoadingWindow>(true);
  ASSERT_TRUE(loading);
  EXPECT_TRUE(loading->object.IsActiveInScene());
  Engine::Vector2Int city(594, 594);
  EXPECT_TRUE(GameData::Instance().MapSceneData->GetCityData(city.x, city.y));

  ASSERT_TRUE(Run([&] { return TimeOf("clouds close") >= 0; }, 1));
  EXPECT_FALSE(loading->object.IsActiveInScene());
  double start = TimeOf("clouds close");
  EXPECT_EQ(glm::length(Drag()), 0) << "the map takes no touches yet";

  ASSERT_TRUE(Run([] { return IsIn<MapShowState>(); }));
  EXPECT_NEAR(TimeOf("clouds are closed") - start, 2, 3 * frame);
  EXPECT_NEAR(TimeOf("main screen") - start, 2, 3 * frame);
  EXPECT_GE(TimeOf("touches"), TimeOf("main screen"));
  Engine::Vector3 center = MapManager::Instance().cameraCtrl->GetVisionCenterPos();
  EXPECT_EQ(MapUtils::WorldPosToGridPos(center), city);
  EXPECT_EQ(glm::length(Drag()), 0) << "nor while the clouds part";

  ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  EXPECT_NEAR(Engine::Time().now - start, 4, 6 * frame);
  EXPECT_FALSE(MapManager::Instance().startCloudEffectCtrl);
  MapManager::Instance().SetIsCanInputInteractive(true);  // a new player is told a story first
  EXPECT_GT(Drag().x, 0.5f);
}

}  // namespace HotFix_Project
