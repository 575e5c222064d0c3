// The client on its own map, entered as a new player whom nobody tells a story, on a clock that tests drive.
#pragma once

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "engine/input/Input.h"
#include "map/camera/MapCameraController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapManager.h"
#include "map/flow/MapSceneState.h"
#include "map/grid/MapUtils.h"
#include "tests/boot/Client.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

class MapClient : public Client {
 protected:
  static constexpr double frame = 1.0 / 60;
  static constexpr Engine::Vector2Int city{594, 594};

  MapClient() {
    Hear<ME_OpenCloseUI>(
        [this](const ME_OpenCloseUI& event) { hasLogin |= event.panelId == PanelID::LoginPanel; });
  }

  template <class T>
  static void Hear(std::function<void(const T&)> note) {
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<T>(),
        [note](const Frame::Notification& heard) { note(**std::any_cast<const T*>(&heard.body)); }, "test");
  }
  static bool Run(const std::function<bool()>& condition, double seconds = 60) {
    return Engine::Loop().RunUntil(condition, seconds, frame);
  }
  static void Pass(double seconds) {
    Run([] { return false; }, seconds);
  }
  template <class State>
  static bool IsIn() {
    auto* states = MapManager::Instance().sceneStateCtrl;
    return states && dynamic_cast<State*>(states->StateMachine().CurrentState().get());
  }

  void RequestMap() {
    Begin();
    ASSERT_TRUE(Await([&] { return hasLogin; }));
    Engine::Time().UseManual();
    HotFix::TheSettings().guide = HotFix::Settings::Guide::Hints;
    MapDebugUtils::SimulationLogin(1, "test", true);
  }
  void EnterMap() {
    RequestMap();
    ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
  }

  static void Touch(std::initializer_list<Engine::Vector2> way) {
    Engine::Input().Press(*way.begin());
    Pass(frame);
    for (auto point = way.begin() + 1; point != way.end(); ++point) {
      Engine::Input().Move(*point);
      Pass(frame);
    }
    Engine::Input().Release();
    Pass(2 * frame);
  }
  static Engine::Vector2 PlaceOf(Engine::Vector2Int tile) {
    Engine::Vector3 middle = MapUtils::GridPosToWorldPos(tile.x, tile.y, true);
    return Engine::Vector2(MapManager::Instance().cameraCtrl->CurCamera()->WorldToScreen(middle));
  }

 private:
  bool hasLogin = false;
};

}  // namespace HotFix_Project
