// The client in the world that a game server leads, on a clock that tests drive.
#pragma once

#include "engine/kit/Bindings.h"
#include "model/PlayerGameInfo.h"
#include "tests/entry/MapClient.h"
#include "tools/standins/Accounts.h"
#include "tools/standins/rules/Rules.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

// Runs the client against a StandIns::GameServer that lives as long as the fixture. The
// constructor loads the named world and points the client's settings at the server's port, before
// any test begins. EnterMap keeps the real clock until the player's data are there, then makes it
// manual and runs it until the map stands. What the login shall tell must therefore be put into
// world before EnterMap is called.
class ServerWorldClient : public MapClient {
 protected:
  explicit ServerWorldClient(const std::string& name = "world")
      : world(server, Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile(name))))) {
    UseServer();
    Finger::gameServer = &server;
  }
  ~ServerWorldClient() override {
    Finger::gameServer = nullptr;
    // Members are destroyed in reverse order, world before server, so the server ends here, while
    // the world still exists.
    server.End();
  }

  void UseServer() const {
    HotFix::Settings& settings = HotFix::TheSettings();
    settings.Take("screens: All\ngameServer: 127.0.0.1:" + std::to_string(server.Port()));
    settings.Apply();
  }
  static bool IsOpen(int32_t id) {
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    return panel && panel->IsShown();
  }
  // What a screen calls by this name; of a list its first row.
  static Engine::Object& Part(int32_t id, const char* name) {
    // A missing panel or part throws, because a method that returns a reference has nothing else
    // to give back.
    BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(id);
    auto* parts =
        panel && panel->PanelObject() ? panel->PanelObject()->Get<Engine::TemplateParts>() : nullptr;
    Engine::Object* part = parts ? parts->GetSingleData(name) : nullptr;
    if (!part) throw std::runtime_error("There is no " + std::string(name));
    return part->Get<UIBaseListComponent>() ? *part->Get<UIBaseListComponent>()->GetItemData(0)->Obj()
                                            : *part;
  }
  static bool Comes(const std::function<bool()>& condition, double seconds = 20) {
    return Run(condition, seconds);
  }
  void EnterMap() {
    Begin();
    ASSERT_TRUE(Await([] { return PlayerGameInfo::Instance().PlayerData() != nullptr; }));
    Engine::Time().UseManual(Engine::Time().UtcMilliseconds());  // the world has begun by this date
    ASSERT_TRUE(Run([] { return IsIn<SceneMapState>(); }));
    Pass(1);
  }

  StandIns::Accounts accounts{gateway, std::filesystem::path(servers.path) / "accounts.json"};
  // Must stand before world, whose constructor takes it.
  StandIns::GameServer server;
  StandIns::World world;
};

}  // namespace HotFix_Project
