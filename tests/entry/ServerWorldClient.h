// The client in the world that a game server leads: one of content/pages/panel, on a clock that tests drive.
#pragma once

#include <thread>

#include "model/PlayerGameInfo.h"
#include "tests/entry/MapClient.h"
#include "tools/standins/Accounts.h"
#include "tools/standins/World.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

class ServerWorldClient : public MapClient {
 protected:
  explicit ServerWorldClient(const std::string& name = "world")
      : world(server, Engine::Json::Parse(
                          Engine::AsText(*Engine::ReadFile(CONTENT + "/pages/panel/" + name + ".json")))) {
    HotFix::Settings& settings = HotFix::TheSettings();
    settings.Take("screens: All\ngameServer: 127.0.0.1:" + std::to_string(server.Port()));
    settings.Apply();
  }
  ~ServerWorldClient() override { MapDebugUtils::enabelLocalMode = true; }

  static bool IsOpen(int32_t id) {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->IsOpen() && panel->isVisiable;
  }
  void EnterMap() {
    Begin();
    ASSERT_TRUE(Await([] { return PlayerGameInfo::Instance().PlayerData() != nullptr; }));
    Engine::Time().UseManual();
    ASSERT_TRUE(Run([] {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));  // the server keeps its own time
      return IsIn<SceneMapState>();
    }));
    Pass(1);
  }

  StandIns::Accounts accounts{gateway, std::filesystem::path(servers.path) / "accounts.json"};
  StandIns::GameServer server;
  StandIns::World world;
};

}  // namespace HotFix_Project
