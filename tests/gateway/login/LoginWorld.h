// A device that logs in over the real link to a gateway which keeps accounts. What happens on the way is
// noted, and a player who wants to play stands in for the login screen.
#pragma once

#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/login/GSStateUtil.h"
#include "gateway/login/GameTime.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/LoginStages.h"
#include "gateway/login/PlatformInfo.h"
#include "gateway/login/ReconnectStages.h"
#include "tests/services/PlatformWorld.h"
#include "tools/standins/Accounts.h"

class LoginWorld : public PlatformWorld {
 protected:
  using TEventType = Common::TEventType;

  // The client's patience ends by its own clock, which must not run away from a gateway that is well.
  static bool Await(const std::function<bool()>& condition) { return PlatformWorld::Await(condition, 10); }
  // Until the gateway side runs, with someone who starts the game as soon as that is possible.
  void Start() {
    Boot();
    ASSERT_TRUE(AwaitGateway());
    Common::MessageMgr::OnBeforeNotify().Add(
        [this](const IMessage& message) { notes.emplace_back(message.Description()->name); });
    for (TEventType type : {TEventType::GatewayLogin, TEventType::AuthLogin, TEventType::CharacterLogin,
                            TEventType::LoginSucceed, TEventType::GatewayDisconnect,
                            TEventType::ReconnectSuccess, TEventType::ReconnectFail})
      Common::EventMgr::RegisterEvent(
          type, [this, type](const auto&) { notes.push_back(Schema::NameOf(type) + "!"); }, "notes");
    Common::EventMgr::RegisterEvent(
        TEventType::AuthLogin,
        [](const Common::Arguments& args) {
          if (Common::ArgumentAt<bool>(args, 0))
            Engine::PostToMainThread([] { Logic::LoginMgr::I().DoLogin(); });  // once everybody has heard
        },
        "player");
  }
  void StartAndPlay() {
    Start();
    ASSERT_TRUE(AwaitStage("GSGamePlay"));
  }

  static std::string Stage() {
    const auto* stage = GameState::GSSwitchMgr::CurrentState();
    if (!stage) return "";
    std::string name = Engine::NameOf(typeid(*stage));
    return name.substr(name.rfind('.') + 1);
  }
  static bool AwaitStage(const std::string& name) {
    return Await([&] { return Stage() == name; });
  }
  static void Pass(double seconds) {
    for (double end = Engine::Time().RealTime() + seconds; Engine::Time().RealTime() < end;) {
      Engine::Time().Advance(0.25);
      Engine::Loop().RunFrame();
    }
  }
  static const std::string& Trouble() { return Logic::LoginMgr::I().trouble; }

  std::vector<std::string> notes;
  StandIns::Accounts accounts{gateway, folder / "accounts.json"};
};
