// The client on its own map, entered as a new player whom nobody tells a story, on a clock that tests drive.
#pragma once

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/login/PanelID.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapSceneState.h"
#include "tests/boot/Client.h"
#include "tests/entry/Finger.h"
#include "ui/panel/BaseUIProcessor.h"

namespace HotFix_Project {

// Brings the client from its start to a standing map, for tests that derive from it. The
// constructor listens for the login panel before anything runs, so that RequestMap can wait for
// hasLogin. Only then does the clock become manual, and a simulated login asks for the map.
// EnterMap adds the wait until SceneMapState is the current state.
class MapClient : public Client, protected Finger {
 protected:
  using Finger::Run;
  static constexpr Engine::Vector2Int city{594, 594};

  MapClient() {
    Hear<ME_OpenCloseUI>(
        [this](const ME_OpenCloseUI& event) { hasLogin |= event.panelId == PanelID::LoginPanel; });
  }

  template <class T>
  static void Hear(std::function<void(const T&)> note) {
    // The body holds a pointer to the event, hence the cast to const T* and the second
    // dereference. T must be exactly the type that was sent, or any_cast yields null.
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<T>(),
        [note](const Frame::Notification& heard) { note(**std::any_cast<const T*>(&heard.body)); }, "test");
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

 private:
  bool hasLogin = false;
};

}  // namespace HotFix_Project
