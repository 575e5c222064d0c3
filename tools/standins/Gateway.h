// A gateway to develop and test against. It speaks the client's protocol over loopback on a thread of its
// own; what it answers is up to whoever started it. Its key pair lies in a folder, made at the first start.
//
//   Gateway gateway(folder);
//   TheServerConfig().gatewayPublicKey = gateway.PublicKey();
//   gateway.Answer<AuthReq>([](const AuthReq& request) { return AuthAck{...}; });
//   gateway.Push(HeartBeatAck{...});
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>

#include "net/crypto/RsaKey.h"
#include "net/gateway/Transport.h"
#include "schema/IMessage.h"
#include "tools/standins/Wire.h"

namespace StandIns {

// A file that the servers can't begin with: they make another one, and say so.
void SetAside(const std::filesystem::path& file, const std::string& trouble);

class Gateway {
 public:
  // A connection with its two cipher streams. Only used on the gateway's thread.
  struct Client {
    void Send(const IMessage& message);
    void Send(uint32_t messageId, Net::ByteView bytes);

    std::shared_ptr<Wire> wire;
    std::shared_ptr<Net::Common::IPack> pack;
    std::optional<Crypto::AesEncryptor> encryptor;  // none before the keys are exchanged
    std::optional<Crypto::AesDecryptor> decryptor;
    int32_t sendIndex = 0, receiveIndex = 0;
    int64_t player = 0;  // whoever has logged in over it
  };
  using MessageHandler = std::function<void(Client&, uint32_t messageId, Net::ByteView bytes)>;

  explicit Gateway(const std::filesystem::path& keyFolder, int32_t port = 0);
  ~Gateway();
  int32_t Port() const { return listener->Port(); }
  std::string PublicKey() const { return key.ToXml(false); }

  // What it answers to a message of this class; none for nothing.
  template <Schema::Described T>
  void Answer(std::function<IMessage(const T&)> answer) {
    Answer<T>([answer = std::move(answer)](Client&, const T& request) { return answer(request); });
  }
  template <Schema::Described T>
  void Answer(std::function<IMessage(Client&, const T&)> answer) {
    Answer(T::schema, [answer = std::move(answer)](Client& client, const IMessage& request) {
      return answer(client, *request.As<T>());
    });
  }
  using Answerer = std::function<IMessage(Client&, const IMessage&)>;
  void Answer(const Schema::Description& request, Answerer answer);
  void ForgetAnswers();  // before what they need goes
  // For all other messages, as they come.
  void OnMessage(MessageHandler handler);
  // For the connections to come.
  void SetFaults(Faults faults);
  void SetPack(std::shared_ptr<Net::Common::IPack> pack);
  void Push(const IMessage& message);  // to all who are connected
  void CutAll();

 private:
  void Accept(Net::TcpSocket socket);
  size_t Take(Client& client, Net::ByteView received);
  size_t ExchangeKeys(Client& client, Net::ByteView received);
  void HandleMessage(Client& client, uint32_t messageId, Net::ByteView bytes);

  Net::RsaKey key;
  Net::SocketLoop loop{Net::SocketLoop::Runs::OnOwnThread};

  std::map<uint32_t, std::pair<const Schema::Description*, Answerer>> answers;  // by message id
  MessageHandler onMessage;
  Faults faults;
  std::shared_ptr<Net::Common::IPack> pack;
  std::set<std::shared_ptr<Client>> clients;
  std::unique_ptr<Net::TcpListener> listener;
};

}  // namespace StandIns
