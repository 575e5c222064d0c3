// One screen of the game: a state of the player, a finger, and a game server that answers as the test says.
//
//   UpdateState(R"({"currencyModule": {...}})");
//   Open(PanelID::BagPanel);
//   Tap("Widget/Use");                                        parts are named by their place in the template
//   EXPECT_EQ(Text("Widget/Count"), "3");
//
//   Connect();
//   server.Answer<CgItemUse>([](const CgItemUse& request) { return GameServer::Reply{GcItemUse{}, changes}; });
//   Until([&] { return Text("Widget/Count") == "2"; });
#pragma once

#include <gtest/gtest.h>

#include "Code/Framework/core/GameFrame.h"
#include "demo/ComponentTypes.h"
#include "demo/SampleGame.h"
#include "engine/assets/Resources.h"
#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/kit/Bindings.h"
#include "engine/kit/Label.h"
#include "engine/scene/Loop.h"
#include "net/gameserver/NetworkManager.h"
#include "schema/RecordJson.h"
#include "schema/messages/map.h"
#include "tests/CalmFinger.h"
#include "tests/Content.h"
#include "tools/standins/World.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

class FeatureScreen : public testing::Test {
 protected:
  FeatureScreen() {
    screen = this;
    Engine::Time().UseManual();
    Engine::Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    UIManager::Create();
    SampleGame::Start();
  }

  // A world knows it, too: its server may tell all that there is at any time.
  static void UpdateState(std::string_view json) {
    if (StandIns::World* world = screen->world.get()) {
      auto changes = Schema::New<Game::Protocols::MPlayerData>(
          Schema::FromJson<Game::Protocols::MPlayerData>(Engine::Json::Parse(json)));
      screen->server.Run([&] { world->Remember(*changes); });
      Game::Net::NetworkManager::Instance().Update();  // what was told before
    }
    SampleGame::UpdateState(json);
  }

  // However busy the machine is: between two frames all that was asked for is read, and the server has heard
  // what was sent to it.
  static void Frame(int32_t count = 1) {
    for (int32_t i = 0; i < count; i++) {
      Engine::Time().Advance(0.02);
      Engine::Loop().RunFrame();
      Engine::AwaitBackground();
      screen->played->CatchUp();
    }
  }
  // Frames until it holds. False when it does not within a minute of the game's time.
  static bool Until(const std::function<bool()>& condition) {
    for (int32_t frame = 0; frame < 3000; frame++) {
      if (condition()) return true;
      Frame();
    }
    return condition();
  }

  // The newest screen that was opened is the one that the paths below belong to.
  void Open(int32_t panelId, std::any data = {}) {
    PanelUtils::OpenPanel(panelId, std::move(data));
    ASSERT_TRUE(Until([&] { return IsOpen(panelId); })) << "panel " << panelId;
    panel = panelId;
    Frame(30);  // it has come all the way
  }
  static bool IsOpen(int32_t panelId) {
    BaseUIPanel* shown = PanelManager::Instance().GetShowPanel(panelId);
    return shown && shown->IsShown();
  }

  // A part by what the screen calls it, wherever it stands.
  static Engine::Object& Named(int32_t id, const char* name) {
    BaseUIPanel* shown = PanelManager::Instance().GetShowPanel(id);
    auto* parts =
        shown && shown->PanelObject() ? shown->PanelObject()->Get<Engine::TemplateParts>() : nullptr;
    Engine::Object* part = parts ? parts->GetSingleData(name) : nullptr;
    if (!part) throw std::runtime_error("There is no " + std::string(name));
    return *part;
  }
  Engine::Object& Part(const std::string& path) const {
    BaseUIPanel* shown = PanelManager::Instance().GetShowPanel(panel);
    Engine::Object* part = shown && shown->PanelObject() ? shown->PanelObject()->FindChild(path) : nullptr;
    if (!part) throw std::runtime_error("The screen has no " + path);
    return *part;
  }
  std::string Text(const std::string& path) const {
    Engine::Label* label = Part(path).Get<Engine::Label>();
    return label ? label->Text() : "no label";
  }
  void Tap(const std::string& path) const { Tap(Part(path)); }
  static void Tap(const Engine::Object& part) {
    const Engine::Widget* widget = part.Get<Engine::Widget>();
    Engine::Vector3 place = widget ? widget->WorldCenter() : part.Position();
    Engine::Vector2 point(UIManager::GetInst()->uiRoot->object.PointToLocal(place));
    TapAt(point + Engine::Vector2(960, 540));
  }
  static void TapAt(Engine::Vector2 pixel) {
    screen->finger.MoveTo(pixel, Frame);
    Engine::Input().Press(pixel);
    Frame();
    Engine::Input().Release();
    Frame(2);
  }

  // To the server below, whose answers arrive from then on.
  void Connect() {
    SampleGame::Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(Until([] { return Game::Net::NetworkManager::Instance().IsConnected(); }));
  }
  // The same, and there the player stands in a whole world.
  void EnterWorld(const std::string& name = "world") {
    auto next = std::make_unique<StandIns::World>(
        server, Engine::Json::Parse(Engine::AsText(*Engine::ReadFile(WorldFile(name)))));
    server.Run([&] { world = std::move(next); });
    SampleGame::LogIn("127.0.0.1", server.Port());
    ASSERT_TRUE(Until([this] { return SampleGame::IsInWorld() && server.HeldCount() == 0; }));
  }

  // What a login after a lost link ends with, when the player's state is there.
  void LogInAgain() {
    server.Push(Game::Protocols::GcEyeshotInited{});
    Frame(5);
  }

  // To what the game tells its screens.
  template <class Event>
  static void Listen(std::function<void(const Event&)> hear) {
    Frame::ModuleEventManager::AddEvent(
        Frame::ClassKey<Event>(),
        [=](const auto& event) { hear(**std::any_cast<const Event*>(&event.body)); }, "test");
  }

  inline static FeatureScreen* screen = nullptr;  // the one that is being tested
  // The server's thread reads the game's tables for as long as there is a server.
  struct Ending {
    ~Ending() { Engine::ResetGlobals(); }
  } ending;
  std::unique_ptr<StandIns::World> world;  // outlives the server's last answer
  StandIns::GameServer server;
  StandIns::GameServer* played = &server;  // another one where a test has its own
  int32_t panel = 0;
  CalmFinger finger;
};

}  // namespace HotFix_Project
