// A game server to develop and test against. It speaks the client's protocol over loopback on a thread of its
// own; what it answers is up to whoever started it.
//
//   GameServer server;
//   server.OnRequest([](GameServer::Client& client, const GameServer::Request& request) {
//     client.Answer(request, 1, reply);      // also client.Push(...), client.wire->Cut()
//   });
//   NetworkManager::Instance().Connect("127.0.0.1", server.Port());
#pragma once

#include <map>
#include <set>

#include "net/gameserver/Packets.h"
#include "tools/standins/Wire.h"

namespace StandIns {

class GameServer {
 public:
  struct Request {
    int32_t number = 0;
    int32_t opCode = 0;
    Net::Bytes body;
  };

  // A connection with its session. Only used on the server's thread.
  struct Client {
    void Answer(const Request& request, int32_t opCode, Net::ByteView body);
    void Push(int32_t opCode, Net::ByteView body);

    std::shared_ptr<Wire> wire;
    std::string sessionId;
    std::shared_ptr<Game::Net::Crypto::AESKeyConfig> dataKey;  // none before the handshake

   private:
    void SendPacket(Net::Bytes frame);
  };
  using RequestHandler = std::function<void(Client&, const Request&)>;

  explicit GameServer(int32_t port = 0);
  ~GameServer();
  int32_t Port() const { return listener->Port(); }

  void OnRequest(RequestHandler handler);
  // For the connections to come.
  void SetFaults(Faults faults);
  void Push(int32_t opCode, Net::Bytes body);  // to all who have a session
  void CutAll();
  int32_t ClientCount();

 private:
  void Accept(Net::TcpSocket socket);
  size_t TakeFrames(Client& client, Net::ByteView received);
  void HandleFrame(Client& client, const Game::Net::Msg::NetMsg& frame);
  void Establish(Client& client, const std::string& sessionId);
  void HandleRequest(Client& client, Net::ByteView sealed);

  Net::SocketLoop loop{Net::SocketLoop::Runs::OnOwnThread};
  RequestHandler onRequest;
  Faults faults;
  std::set<std::shared_ptr<Client>> clients;
  std::map<std::string, Net::RsaKey> sessions;  // by id, the client's public key
  std::unique_ptr<Net::TcpListener> listener;
};

}  // namespace StandIns
