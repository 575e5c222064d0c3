/*
 * Drives one session from a per-frame Update and turns what happens to it into state codes for a
 * single listener. The session's callback only stores its latest outcome; Update completes pending
 * operations, reports that outcome, then either delivers packets and checks for silence or checks
 * how long connecting has taken. Silence is measured by adding up frame times, connecting by real
 * time. Where this code ends a connection itself, it closes first and reports afterwards.
 */
#include "net/gameserver/NetworkManager.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "net/Log.h"

namespace Game::Net {

NetworkManager& NetworkManager::Instance() {
  static constinit Engine::Global<NetworkManager> manager;
  return *manager;
}

NetworkManager::NetworkManager()
    : session([this](ConnectCode code, const std::string& message) { waiting = {code, message}; },
              [this] { ResetTimers(); }, Crypto::RSACrypto::CreateRSAKey()) {}

void NetworkManager::Connect(const std::string& ip, int32_t port) {
  BeginTimes();
  session.Connect(ip, port);
}

void NetworkManager::Reconnect(const std::string& ip, int32_t port) {
  BeginTimes();
  session.Reconnect(ip, port);
}

// The silence of the old connection is not the new one's.
void NetworkManager::BeginTimes() {
  // Set before the session starts, as CheckConnecting measures its timeout from here and DoClose
  // leaves a 0.
  connectTime = Engine::Time().RealTime();
  ResetTimers();
}

void NetworkManager::Close() {
  DoClose();
  Report(NetConst::NET_CONNECT_STATE_CONNECT_CLOSE);
}

void NetworkManager::DoClose() {
  session.Close();
  connectTime = 0;
  ResetTimers();
}

void NetworkManager::Report(int32_t code, const std::string& message) {
  if (stateChanged) stateChanged(code, message);
}

void NetworkManager::Update() {
  session.CompleteOperations();
  CheckConnectState();
  if (session.IsConnected()) {
    DealMessage();
    CheckConnected();
  } else if (session.IsConnecting()) {
    CheckConnecting();
  }
}

void NetworkManager::CheckConnectState() {
  if (!waiting) return;
  // The game code learns of a connection once it can send.
  if (waiting->code == ConnectCode::Connected && !session.IsEstablished()) return;
  // Taken out before the report, so that an outcome which arises while the listener runs, say
  // because it connects again, is kept for the next frame.
  Outcome outcome = *std::exchange(waiting, std::nullopt);
  switch (outcome.code) {
    case ConnectCode::Connected:
      ResetTimers();
      return Report(NetConst::NET_CONNECT_STATE_CONNECTED, outcome.message);
    case ConnectCode::Closed:
      return Report(NetConst::NET_CONNECT_STATE_CONNECT_CLOSE, outcome.message);
    case ConnectCode::Failed:
      return Report(NetConst::NET_CONNECT_STATE_CONNECT_FAIL, outcome.message);
    case ConnectCode::Error:
      return Report(NetConst::NET_CONNECT_STATE_CONNECT_ERROR, outcome.message);
  }
}

void NetworkManager::DealMessage() {
  session.Receive();
  while (auto packet = session.MsgDequeue()) {
    ResetTimers();
    // A failing handler costs only the packet at hand: the error is logged and the loop goes on to
    // the next.
    try {
      handlers(*packet);
    } catch (const std::exception& exception) {
      ::Net::LogError(Engine::Format("[NetworkManager.DealMessage] Message:{0} Exception:{1}",
                                     {packet->MessageId, exception.what()}));
    }
  }
}

void NetworkManager::CheckConnected() {
  // The cap keeps a long stall from passing for silence: a frame of 30 seconds adds 1. With
  // one-second frames and no reset, heartbeats go out at 6, 12 and 18 seconds and the timeout
  // comes at 21, since a heartbeat sets back pingTime alone.
  float passed = std::min(NetworkDef::SocketMaxDelta, Engine::Time().unscaledDelta);
  receiveTime += passed;
  pingTime += passed;
  if (receiveTime > NetworkDef::SocketReceiveTimeout) {
    DoClose();
    Report(NetConst::NET_CONNECT_STATE_RECEIVE_TIME_OUT);
  } else if (pingTime > NetworkDef::SocketPingIntervalSec) {
    pingTime = 0;
    session.SendHeartbeat();
  }
}

void NetworkManager::CheckConnecting() {
  if (Engine::Time().RealTime() - connectTime <= NetworkDef::SocketConnTimeout) return;
  DoClose();
  Report(NetConst::NET_CONNECT_STATE_CONNECT_TIME_OUT);
}

bool NetworkManager::Send(int32_t msgId, ByteView body) {
  if (!IsConnected()) return false;
  try {
    session.SendData({.PacketType = Msg::PacketType::REQUEST, .OpCode = msgId, .Data = body});
    return true;
  } catch (const std::exception& exception) {
    ::Net::LogError(
        Engine::Format("[NetworkManager.Send] Message:{0} Exception:{1}", {msgId, exception.what()}));
    DoClose();
    Report(NetConst::NET_CONNECT_STATE_CONNECT_SHOTDOWN);
    return false;
  }
}

}  // namespace Game::Net
