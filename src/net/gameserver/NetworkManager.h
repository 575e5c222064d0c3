// The game server's connection as a service for the game code: it connects, keeps the connection alive,
// hands over what arrives and reports every change as one code. The framework root steps it each frame.
#pragma once

#include "engine/base/Event.h"
#include "net/gameserver/ClientSession.h"

namespace Game::Net {

// What the game code is told about the connection.
struct NetConst {
  static constexpr int32_t NET_CONNECT_STATE_NONE = 0;
  static constexpr int32_t NET_CONNECT_STATE_CONNECTED = 1;
  static constexpr int32_t NET_CONNECT_STATE_CONNECT_ERROR = 2;
  static constexpr int32_t NET_CONNECT_STATE_CONNECT_FAIL = 3;
  static constexpr int32_t NET_CONNECT_STATE_CONNECT_CLOSE = 4;
  static constexpr int32_t NET_CONNECT_STATE_CONNECT_TIME_OUT = 5;
  static constexpr int32_t NET_CONNECT_STATE_RECEIVE_TIME_OUT = 6;
  static constexpr int32_t NET_CONNECT_STATE_CONNECT_SHOTDOWN = 7;  // sending a request failed
};

struct NetworkDef {  // seconds
  static constexpr float SocketConnTimeout = 8;
  static constexpr float SocketReceiveTimeout = 20;
  static constexpr float SocketPingIntervalSec = 5;
  static constexpr float SocketMaxDelta = 1;  // a longer frame counts as this much
};

class NetworkManager {
 public:
  static NetworkManager& Instance();

  using StateChanged = std::function<void(int32_t code, const std::string& message)>;
  using DataHandler = Engine::Callback<const Msg::DataMsg&>;

  NetworkManager();

  void Init(StateChanged action) { stateChanged = std::move(action); }
  void RegisterHandler(DataHandler action) { handlers.Add(std::move(action)); }
  void UnregisterHandler(const DataHandler& action) { handlers.Remove(action); }

  void Connect(const std::string& ip, int32_t port);
  void Reconnect(const std::string& ip, int32_t port);
  void Close();
  bool IsConnected() const { return session.IsEstablished(); }
  // Nothing will come any more, though the connection is only reported as lost when the server has been silent for long.
  bool HasServerHungUp() const { return session.IsOver(); }
  // Dropped without a word before the connection is established.
  bool Send(int32_t msgId, ByteView body);
  // The number of the newest request.
  int32_t LastRequest() const { return session.RequestId(); }

  void Update();

 private:
  struct Outcome {
    ConnectCode code;
    std::string message;
  };
  void CheckConnectState();
  void DealMessage();
  void CheckConnected();
  void CheckConnecting();
  void DoClose();
  void BeginTimes();
  void ResetTimers() { receiveTime = pingTime = 0; }
  void Report(int32_t code, const std::string& message = "");

  StateChanged stateChanged;
  Engine::Event<const Msg::DataMsg&> handlers;
  std::optional<Outcome> waiting;
  double connectTime = 0;
  float receiveTime = 0, pingTime = 0;
  ClientSession session;
};

}  // namespace Game::Net
