// The client's one link to the gateway, as the game code sees it: it connects, sends bodies, tells on the
// main thread how connecting went and when the connection is gone, and puts what arrives into the message
// queue.
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "net/gateway/TCPClient.h"

namespace QVW {

// The numbers that the game code knows from its platform's sockets.
enum class SocketError : int32_t {
  Success = 0,
  NotConnected = 10057,
  TimedOut = 10060,
  Disconnecting = 10101
};

// A frame is its length and the encrypted body.
class QVWPack final : public Net::Common::IPack {
 public:
  Net::Bytes Encode(Net::ByteView message, Crypto::AesEncryptor& encryptor, int32_t, uint8_t) override;
  Net::Bytes Decode(Net::ByteView body, Crypto::AesDecryptor& decryptor, int32_t) override;
};

class NetConnector final : public Net::Common::IHandlerMessage,
                           public std::enable_shared_from_this<NetConnector> {
 public:
  using Result = Engine::Callback<SocketError>;
  static std::shared_ptr<NetConnector> Create(const std::string& name);

  // False when no attempt could start, which OnConnectResult has then heard already.
  bool ConnectToServer(const std::string& address, int32_t port);
  void DisconnectFromServer();
  // With an owner, the callback ends with it.
  void RegisterConnectResult(Result callback, const Engine::Referable* owner = nullptr) {
    Register(connectResults, std::move(callback), owner);
  }
  void RegisterDisconnected(Result callback, const Engine::Referable* owner = nullptr) {
    Register(disconnections, std::move(callback), owner);
  }

  // False without a connection.
  bool SendToServerRaw(uint32_t msgID, Net::ByteView bytes = {});
  bool SendToServer(Net::Bytes body);

  bool IsConnected() const { return connection != nullptr; }
  bool IsConnectedByTest() const;  // asks the socket
  bool IsConnecting() const { return client.IsConnecting(); }
  const std::string& Name() const { return name; }

 private:
  explicit NetConnector(std::string name);
  void HandleInitialize(std::shared_ptr<Net::Common::IConnection> conn) override;
  void HandleConnected(bool success) override;
  void Handle(Net::Bytes message) override;
  void HandleDisconnected() override;
  void HandleClose() override {}
  void InMainThread(std::function<void(NetConnector&)> action);
  void EndAttempt();

  struct Listener {
    Result callback;
    Engine::Ref<const Engine::Referable> owner;
  };
  using Listeners = std::vector<Listener>;
  static void Register(Listeners& listeners, Result callback, const Engine::Referable* owner);
  static void Tell(const Listeners& listeners, SocketError code);

  std::string name;
  Listeners connectResults, disconnections;
  std::shared_ptr<Net::Common::IConnection> connection;
  int32_t attempt = 0;  // changes only while the transport has no thread
  Net::Tcp::Client::TCPClient client;
};

// Holds the one connector, whatever names it is asked for by.
struct NetMgr {
  static void Init();  // ends the connector when the application quits
  static std::shared_ptr<NetConnector> CreateConnector(const std::string& name);
  static std::shared_ptr<NetConnector> GetConnector();
  static void DestroyConnector();
  static void FixedUpdate();
};

}  // namespace QVW
