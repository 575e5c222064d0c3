// One connection to the game server: frames in and out, and the handshake that brings a session id and the
// data key. Everything happens on the main thread, in the frame step of its owner, the network manager.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "net/gameserver/Packets.h"
#include "net/socket/TcpSocket.h"

namespace Game::Net {

enum class ConnectState : int32_t { Close, Connecting, Connected, Established };
enum class ConnectCode : int32_t { Closed, Connected, Failed, Error };

class ClientSession {
 public:
  using ConnectCallback = std::function<void(ConnectCode, const std::string& message)>;
  ClientSession(ConnectCallback connectCallback, std::function<void()> heartbeatCallback,
                Crypto::RSAKeyConfig keyConfig);

  // Both end the old connection first. Connect takes a numeric address only; Reconnect asks the server for
  // the session that it gave before.
  void Connect(const std::string& ip, int32_t port);
  void Reconnect(const std::string& ip, int32_t port);
  void Close();

  // Once a frame: what the socket has done since the last one, then what it has received.
  void CompleteOperations();
  void Receive();  // throws on a frame that fails its checks; the frame stays
  std::optional<Msg::DataMsg> MsgDequeue();

  // Without a connection these do nothing. They throw when it has failed.
  void SendData(Msg::DataMsg packet);
  void SendHeartbeat();

  ConnectState State() const { return state; }
  bool IsConnecting() const { return state == ConnectState::Connecting; }
  bool IsConnected() const { return state >= ConnectState::Connected; }
  bool IsEstablished() const { return state == ConnectState::Established; }
  bool IsClosed() const { return state == ConnectState::Close; }
  bool IsOver() const { return isOver; }  // the server has hung up
  int32_t RequestId() const { return requestId; }
  int32_t ResponceId() const { return responceId; }

  // Kept when the connection ends, until the next handshake brings others.
  std::string SessionId;
  std::shared_ptr<Crypto::CryptoKeyConfig> DataKeyConfig;

 private:
  void StartConnecting(const std::string& host, int32_t port, Bytes (ClientSession::*greeting)() const);
  void OnConnectException(const std::string& message);
  void OnReceived(std::error_code error, size_t count);
  void OnEstablish(ByteView body);
  void DecodeFrames();
  void Handle(const Msg::NetMsg& frame);
  Bytes BuildConnectMsg() const;
  Bytes BuildReconnectMsg() const;
  void Send(Bytes frame);

  ConnectCallback connectCallback;
  std::function<void()> heartbeatCallback;
  Crypto::RSAKeyConfig keyConfig;
  ::Net::SocketLoop loop{::Net::SocketLoop::Runs::InPoll};
  std::unique_ptr<::Net::TcpSocket> client;
  ConnectState state = ConnectState::Close;
  int32_t requestId = 0;  // goes on counting from one connection to the next
  int32_t responceId = 0;

  Bytes received;  // grows up to 2 MB; a frame that does not fit never completes
  size_t receivedCount = 0;
  bool isReading = false, hasNews = false, isOver = false;
  std::deque<Msg::DataMsg> messages;
};

}  // namespace Game::Net
