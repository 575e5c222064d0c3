// A gateway to develop and test against. It speaks the client's protocol over loopback on a thread of its
// own; what it answers is up to whoever started it. Its key pair lies in a folder, made at the first start.
//
//   Gateway gateway(folder);
//   TheServerConfig().gatewayPublicKey = gateway.PublicKey();
//   gateway.OnMessage([](Gateway::Client& client, uint32_t id, ByteView bytes) { client.Send(id, reply); });
#pragma once

#include <filesystem>
#include <optional>
#include <set>

#include "net/crypto/RsaKey.h"
#include "net/gateway/Transport.h"
#include "tools/standins/Wire.h"

namespace StandIns {

class Gateway {
 public:
  // A connection with its two cipher streams. Only used on the gateway's thread.
  struct Client {
    void Send(uint32_t messageId, Net::ByteView bytes);
    void SendBody(Net::ByteView body);

    std::shared_ptr<Wire> wire;
    std::shared_ptr<Net::Common::IPack> pack;
    std::optional<Crypto::AesEncryptor> encryptor;  // none before the keys are exchanged
    std::optional<Crypto::AesDecryptor> decryptor;
    int32_t sendIndex = 0, receiveIndex = 0;
  };
  using MessageHandler = std::function<void(Client&, uint32_t messageId, Net::ByteView bytes)>;

  explicit Gateway(const std::filesystem::path& keyFolder, int32_t port = 0);
  ~Gateway();
  int32_t Port() const { return listener->Port(); }
  std::string PublicKey() const { return key.ToXml(false); }

  void OnMessage(MessageHandler handler);
  // For the connections to come.
  void SetFaults(Faults faults);
  void SetPack(std::shared_ptr<Net::Common::IPack> pack);
  void Push(uint32_t messageId, Net::Bytes bytes);  // to all who are connected
  void CutAll();

 private:
  void Accept(Net::TcpSocket socket);
  size_t Take(Client& client, Net::ByteView received);
  size_t ExchangeKeys(Client& client, Net::ByteView received);

  Net::RsaKey key;
  Net::SocketLoop loop{Net::SocketLoop::Runs::OnOwnThread};
  MessageHandler onMessage;
  Faults faults;
  std::shared_ptr<Net::Common::IPack> pack;
  std::set<std::shared_ptr<Client>> clients;
  std::unique_ptr<Net::TcpListener> listener;
};

}  // namespace StandIns
