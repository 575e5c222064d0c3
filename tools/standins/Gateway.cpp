/*
 * Plays the gateway's side of an encrypted message protocol, with an RSA key pair that is kept in
 * a folder. Take gets a connection's bytes: first ExchangeKeys agrees on an AES key, then each
 * whole message is decoded and given to HandleMessage, which finds its answer by the hash of the
 * message's name. Replies and pushes leave through Client::Send. Settings are changed within
 * loop.Run, on the thread that also serves the connections.
 */
#include "tools/standins/Gateway.h"

#include <openssl/rand.h>

#include <cstdio>

#include "engine/base/FileLock.h"
#include "net/PType.h"
#include "net/gateway/NetConnector.h"
#include "net/gateway/NetMsgMgr.h"
#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"

namespace StandIns {

using Net::Bytes;
using Net::ByteView;

namespace {

constexpr size_t lengthSize = 4, keySize = 16;

// The private key stays where only its owner looks; the public one lies beside it, for the client's settings.
Net::RsaKey KeyIn(const std::filesystem::path& folder) {
  if (std::filesystem::create_directories(folder))
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  // Held from the look at the file until both keys are written, so that servers starting together
  // in one folder come to share one pair.
  Engine::FileLock lock(folder / "lock");
  std::filesystem::path file = folder / "gateway-private.xml";
  if (auto held = Engine::ReadFile(file)) {
    try {
      return Net::RsaKey::FromXml(Engine::AsText(*held));
    } catch (const std::exception& exception) {
      SetAside(file, exception.what());
    }
  }
  Net::RsaKey key = Net::RsaKey::Generate(1024);
  // The public file is written only along with a new private one; a key that could be read returns
  // earlier and leaves both files alone.
  if (!Engine::ReplaceFile(file, key.ToXml(true)) ||
      !Engine::ReplaceFile(folder / "gateway-public.xml", key.ToXml(false)))
    throw std::runtime_error("The gateway's keys cannot be written to " + folder.string());
  return key;
}

}  // namespace

// Frees the name for a new file, which the caller has to write. The rename takes an error code, so
// its failure doesn't throw.
void SetAside(const std::filesystem::path& file, const std::string& trouble) {
  const std::string aside = Engine::FreeName(file.string() + ".old");
  std::error_code ignored;
  std::filesystem::rename(file, aside, ignored);
  std::fprintf(stderr, "%s can't be read: %s.\nThere is a new one now. What there was is %s\n", file.c_str(),
               trouble.c_str(), aside.c_str());
}

Gateway::Gateway(const std::filesystem::path& keyFolder, int32_t port)
    : key(KeyIn(keyFolder)),
      pack(std::make_shared<QVW::QVWPack>()),
      listener(std::make_unique<Net::TcpListener>(
          loop, port, [this](Net::TcpSocket socket) { Accept(std::move(socket)); })) {}

Gateway::~Gateway() {
  // New connections are stopped first; otherwise one could still come in after the others were
  // cut.
  listener = nullptr;
  CutAll();
}

void Gateway::OnMessage(MessageHandler handler) {
  loop.Run([&] { onMessage = std::move(handler); });
}

void Gateway::SetFaults(Faults newFaults) {
  loop.Run([&] { faults = newFaults; });
}

void Gateway::SetPack(std::shared_ptr<Net::Common::IPack> newPack) {
  loop.Run([&] { pack = std::move(newPack); });
}

void Gateway::Answer(const Schema::Description& request, Answerer answer) {
  loop.Run([&] { answers[PType::BKDRHash(request.name)] = {&request, std::move(answer)}; });
}

// Returns when the loop has done it, so no answer is running any more. Later messages go to
// onMessage, if there is one.
void Gateway::ForgetAnswers() {
  loop.Run([&] { answers.clear(); });
}

void Gateway::Push(const IMessage& message) {
  loop.Run([&] {
    for (const auto& client : clients)
      if (client->encryptor) client->Send(message);
  });
}

void Gateway::CutAll() {
  loop.Run([&] {
    for (const auto& client : clients) client->wire->Cut();
    clients.clear();
  });
}

void Gateway::Accept(Net::TcpSocket socket) {
  std::erase_if(clients, [](const auto& client) { return !client->wire->IsOpen(); });
  auto client = std::make_shared<Client>();
  client->wire = std::make_shared<Wire>(loop, std::move(socket), faults);
  client->pack = pack;
  clients.insert(client);
  client->wire->Receive([this, client](ByteView received) { return Take(*client, received); });
}

// Returns the bytes used up. A message is a length of four bytes and then its body, so one of 100
// bytes is left alone until 104 are there. It must not be decoded in part, since cipher and index
// go on from message to message.
size_t Gateway::Take(Client& client, ByteView received) {
  size_t taken = client.decryptor ? 0 : ExchangeKeys(client, received);
  while (client.decryptor && received.size() - taken >= lengthSize) {
    size_t length = Net::ReadLittle32(received.data() + taken);
    if (received.size() - taken - lengthSize < length) break;
    Bytes body = client.pack->Decode(received.subspan(taken + lengthSize, length), *client.decryptor,
                                     client.receiveIndex);
    // Runs from 0 to 30 and then begins again at 0, apart from sendIndex.
    client.receiveIndex = (client.receiveIndex + 1) % 31;
    taken += lengthSize + length;
    QVW::NetMsgData message = QVW::NetMsgData::FromByte(std::move(body));
    HandleMessage(client, message.MsgID, message.Buff());
  }
  return taken;
}

// The client's first message brings a key under the gateway's RSA key. The connection's own key,
// newly drawn, goes back encrypted with that one.
size_t Gateway::ExchangeKeys(Client& client, ByteView received) {
  if (received.size() < lengthSize) return 0;
  size_t length = Net::ReadLittle32(received.data());
  if (received.size() - lengthSize < length) return 0;
  Bytes clientKey = key.Decrypt(received.subspan(lengthSize, length));
  Bytes connectionKey(keySize), reply(lengthSize);
  RAND_bytes(connectionKey.data(), keySize);
  Net::WriteLittle32(reply.data(), keySize);
  Bytes sealed = Crypto::AesEncryptor(clientKey, clientKey).Encrypt(connectionKey);
  reply.insert(reply.end(), sealed.begin(), sealed.end());
  client.wire->Send(std::move(reply));
  // These also mark the handshake as done: Push passes over a client without an encryptor, and
  // Take tries the exchange until there is a decryptor.
  client.encryptor.emplace(connectionKey, connectionKey);
  client.decryptor.emplace(connectionKey, connectionKey);
  return lengthSize + length;
}

void Gateway::HandleMessage(Client& client, uint32_t messageId, ByteView bytes) {
  auto found = answers.find(messageId);
  if (found == answers.end()) {
    if (onMessage) onMessage(client, messageId, bytes);
    return;
  }
  const auto& [schema, answer] = found->second;
  IMessage request(Schema::New(*schema), *schema);
  CodedInputStream reader(bytes);
  request.Decode(reader);
  // An empty reply sends nothing.
  if (IMessage reply = answer(client, request)) client.Send(reply);
}

void Gateway::Client::Send(const IMessage& message) {
  CodedOutputStream writer;
  message.Encode(writer);
  Send(PType::BKDRHash(message.Description()->name), writer.Bytes());
}

// Needs the encryptor, so it can't be used before the keys are exchanged.
void Gateway::Client::Send(uint32_t messageId, ByteView bytes) {
  wire->Send(pack->Encode(QVW::NetMsgData::MakeByte(messageId, bytes), *encryptor, sendIndex, 0));
  sendIndex = (sendIndex + 1) % 31;
}

}  // namespace StandIns
