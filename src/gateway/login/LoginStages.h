// The stages of the login, in the order in which a player goes through them (GSSwitchMgr.h).
#pragma once

#include <memory>

#include "gateway/link/GameServer.h"
#include "gateway/login/GSSwitchMgr.h"
#include "net/gateway/NetConnector.h"
#include "schema/IMessage.h"
#include "schema/cspb.h"

namespace Client {
struct CharacterData;
}

namespace GameState {

struct HLGateway : GSHandler {
  HLGateway() : GSHandler{TEventType::GatewayLogin} {}
  void Handler(TEventType type, const Arguments& args) override;
};
struct HLAuth : GSHandler {
  HLAuth() : GSHandler{TEventType::AuthLogin, TEventType::GatewayDisconnect} {}
  void Handler(TEventType type, const Arguments& args) override;
};
struct HLAutoLogin : GSHandler {
  HLAutoLogin()
      : GSHandler{TEventType::CharacterLogin, TEventType::PlayerInfoReceived, TEventType::GatewayDisconnect} {
  }
  void Handler(TEventType type, const Arguments& args) override;
};
struct HLGamePlay : GSHandler {
  HLGamePlay() : GSHandler{TEventType::GatewayDisconnect} {}
  void Handler(TEventType type, const Arguments& args) override;
};

// Connects to the gateway that the entrance named.
class GSGateway : public GSBase<HLGateway> {
 public:
  void Prepare() override;
  void Update() override;

 private:
  void ConnectGateCallBack(QVW::SocketError code);
  Patience patience;
};

// A stage that asks the gateway something.
template <class Handler>
class GSAsking : public GSBase<Handler> {
 public:
  void Prepare() override {
    GSBase<Handler>::Prepare();
    patience.Begin();
  }
  // Whoever is silent that long has gone, which the stage's handler hears.
  void Update() override {
    if (!this->Prepared() && patience.Ends()) Common::GameServer::Disconnect();
  }

 private:
  Patience patience;
};

// Authenticates the device's account.
class GSAuth : public GSAsking<HLAuth> {
 public:
  explicit GSAuth(cspb::AuthReq request) : AuthType(std::move(request)) {}
  void Prepare() override;
  void Exit() override;

 private:
  void OnAuthReqAck(const std::shared_ptr<cspb::AuthAck>& answer);
  cspb::AuthReq AuthType;
};

// With what to enter: a remembered character, or none for a new one.
struct AutoLoginData {
  std::shared_ptr<Client::CharacterData> characterData;
  std::shared_ptr<cspb::AuthAck> authAck;
};

// Enters the game with a character, or makes one.
class GSAutoLogin : public GSAsking<HLAutoLogin> {
 public:
  explicit GSAutoLogin(AutoLoginData loginData) : m_LoginData(std::move(loginData)) {}
  void Prepare() override;
  void Exit() override;
  bool HasFailed() const;

 private:
  void DoLogin();
  void OnLoginAck(const std::shared_ptr<cspb::LoginAck>& answer);
  void OnLoginSuccess();
  IMessage Create(int32_t serverID, const char* occasion);
  IMessage Enter(int64_t playerID, int32_t serverID, const std::string& name);
  using IGState::Enter;

  AutoLoginData m_LoginData;
  int32_t m_LastServerID = 0;
};

// The game runs and the link stands.
class GSGamePlay : public GSBase<HLGamePlay> {
 public:
  void Prepare() override;
};

}  // namespace GameState
