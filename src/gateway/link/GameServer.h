// The client's one connection to the gateway. When it is lost, the client event GatewayDisconnect tells why.
#pragma once

#include <functional>
#include <string>

#include "net/gateway/NetConnector.h"

namespace Common {

struct GameServer {
  using ConnectCallback = std::function<void(QVW::SocketError)>;

  static void Init();  // makes the connector

  // The newest callback hears how it went. False when no attempt could start, which it has heard already.
  static bool DoConnect(const std::string& address, int32_t port, ConnectCallback callback);
  static void Disconnect();
  static bool IsConnected();
  static bool CheckConnect();  // asks the socket, and drops a link whose other end is gone
  static void Send(Net::Bytes body);
};

// "TimedOut"; the number of a code without a name.
std::string NameOf(QVW::SocketError code);

}  // namespace Common
