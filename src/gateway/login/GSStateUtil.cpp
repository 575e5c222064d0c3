/*
 * Gives the login stages their common ways to connect, ask, report trouble and start over. Trouble
 * is a text in LoginMgr plus an event without content, so the text must be there before the event
 * goes out. TryAgain then decides how far back the login has to go.
 */
#include "gateway/login/GSStateUtil.h"

#include "Code/Framework/core/GameFrame.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/GatewayMain.h"
#include "gateway/link/MessageMgr.h"
#include "gateway/login/LoginEvents.h"
#include "gateway/login/LoginMgr.h"
#include "gateway/login/LoginStages.h"
#include "gateway/platform/Entrance.h"

using Common::GameServer, Common::MessageMgr;
using GameState::GSSwitchMgr;
using Logic::LoginMgr;

namespace {
constexpr const char* noGateway = "登录网关失败 继续登录网关";
}

void GSStateUtil::DoConnectGate(std::function<void(QVW::SocketError)> callback) {
  // Both ways to fail, no usable address and no connection, pass through here, so the entrance is
  // asked again in either case before the caller hears of it.
  auto heard = [callback = std::move(callback)](QVW::SocketError code) {
    if (code != QVW::SocketError::Success) QVW::Entrance::AskAgain();
    callback(code);
  };
  std::optional<QVW::GateAddress> address = QVW::Entrance::GatewayAddress();
  if (!address) {
    Engine::LogError("Bad gate addr: " + QVW::Entrance::GetEntranceInfo("gate_addr"));
    return heard(QVW::SocketError::NotConnected);
  }
  Engine::LogWarning(
      Engine::Format("Connect gateway! gate address: {0}:{1}", {address->host, address->port}));
  GameServer::DoConnect(address->host, address->port, heard);
}

void GSStateUtil::DoReconnectAuth() { MessageMgr::Send(LoginMgr::I().GetCachedAuthReq()); }

void GSStateUtil::DoReconnectLogin() {
  // The mark for a reconnect goes on a copy; the cached request stays as it was first sent.
  cspb::CharacterLoginReq request = LoginMgr::I().GetCachedLoginReq();
  request.isReconnect = true;
  MessageMgr::Send(std::move(request));
}

void GSStateUtil::Ask(const IMessage& request) {
  if (!GameServer::IsConnected()) return TellTrouble(noGateway);
  MessageMgr::Send(request);
}

void GSStateUtil::OnLinkLost() {
  const auto* stage = GSSwitchMgr::CurrentState();
  // A stage that is already prepared waits for nothing from the link, so its loss isn't reported
  // here as trouble of the login.
  if (stage && !stage->Prepared()) TellTrouble(noGateway);
}

void GSStateUtil::TellTrouble(const char* text) {
  LoginMgr::I().trouble = text;
  HotFix_Project::GameFrame::DispatchEvent(HotFix_Project::VQD::ME_LoginTrouble{});
}

void GSStateUtil::TryAgain() {
  if (!ZEZiro::Main::Inited()) return;  // it is still being looked for, and begins by itself
  LoginMgr& login = LoginMgr::I();
  login.trouble.clear();
  bool hasNoAccount = GSSwitchMgr::CurrentStateAs<GameState::GSAutoLogin>() && !login.NowAuthAck();
  bool isConnecting = GSSwitchMgr::CurrentStateAs<GameState::GSGateway>();
  const auto* stage = GSSwitchMgr::CurrentState();
  // A stage that isn't prepared although the link is up has had no answer over it, so that link
  // doesn't count as good. A stage stuck in this way therefore starts again from the connection,
  // while a prepared one with its account is merely entered again.
  bool isLinkGood = GameServer::IsConnected() && stage && stage->Prepared();
  if (isConnecting || (isLinkGood && !hasNoAccount)) return GSSwitchMgr::ReenterCurrentStage();
  login.ForgetAuthData();  // it is of no use without its link
  // What already waits in the queue goes on from here; a second connection stage must not join it.
  if (GSSwitchMgr::IsChanging()) return;
  GameServer::Disconnect();
  // Otherwise the routine would go on waiting for this stage to be prepared and never reach the
  // new one.
  GSSwitchMgr::AbortCurrentStage();
  GSSwitchMgr::AddStage(std::make_shared<GameState::GSGateway>());
}
