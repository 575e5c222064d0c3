/*
 * Holds the one connector and passes on its two kinds of news: the result of an attempt goes to
 * the callback of the latest DoConnect, a lost link to whoever registered for GatewayDisconnect.
 * Init has to run before DoConnect, which needs the connector; the other calls do nothing or
 * answer false as long as there is none.
 */
#include "gateway/link/GameServer.h"

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/EventMgr.h"

namespace Common {

using QVW::SocketError;

namespace {

struct State {
  std::shared_ptr<QVW::NetConnector> s_NetConnector;
  GameServer::ConnectCallback s_Callback;
};
constinit Engine::Global<State> state;

void OnConnectResult(SocketError code) {
  Engine::LogWarning(code == SocketError::Success
                         ? "服务器连接成功."
                         : Engine::Format("服务器连接失败, err = {0}", {NameOf(code)}));
  // Called through a copy, because a callback that calls DoConnect again replaces s_Callback while
  // it is still running.
  if (auto callback = state->s_Callback) callback(code);
}

void OnDisconnect(SocketError code) {
  Engine::LogWarning(Engine::Format("服务器断开连接, err = {0}", {NameOf(code)}));
  // The code is the event's only argument, at place 0 and as a SocketError; ArgumentAt with
  // another type would yield an empty value.
  EventMgr::FireEvent(TEventType::GatewayDisconnect, {code});
}

}  // namespace

std::string NameOf(SocketError code) {
  switch (code) {
    case SocketError::Success:
      return "Success";
    case SocketError::NotConnected:
      return "NotConnected";
    case SocketError::TimedOut:
      return "TimedOut";
    case SocketError::Disconnecting:
      return "Disconnecting";
  }
  return Engine::ToText(static_cast<int32_t>(code));
}

void GameServer::Init() {
  state->s_NetConnector = QVW::NetMgr::CreateConnector("GSConnector");
  state->s_NetConnector->RegisterConnectResult(&OnConnectResult);
  state->s_NetConnector->RegisterDisconnected(&OnDisconnect);
}

bool GameServer::DoConnect(const std::string& address, int32_t port, ConnectCallback callback) {
  // Stored before the attempt, since a failure to start is already told from within
  // ConnectToServer.
  state->s_Callback = std::move(callback);
  bool isUnderWay = state->s_NetConnector->ConnectToServer(address, port);
  Engine::Log(Engine::Format("发起服务器链接, addr = {0}, port = {1}", {address, port}));
  return isUnderWay;
}

void GameServer::Disconnect() {
  if (state->s_NetConnector) state->s_NetConnector->DisconnectFromServer();
}

bool GameServer::IsConnected() { return state->s_NetConnector && state->s_NetConnector->IsConnected(); }

bool GameServer::CheckConnect() {
  if (state->s_NetConnector && state->s_NetConnector->IsConnectedByTest()) return true;
  Disconnect();
  return false;
}

void GameServer::Send(Net::Bytes body) {
  if (state->s_NetConnector) state->s_NetConnector->SendToServer(std::move(body));
}

}  // namespace Common
