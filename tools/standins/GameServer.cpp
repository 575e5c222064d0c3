/*
 * Plays the server's side of a framed, encrypted protocol and leaves what is said to handlers.
 * Accept takes a connection, TakeFrames cuts its bytes into frames, and HandleFrame leads it
 * through a handshake to a session and a data key, without which a request is refused. Requests
 * are answered at once or put in waiting, and go back through AnswerRequest and SendReply. Public
 * methods hand their work to loop.Run, so that the maps and lists are touched on the server's
 * thread.
 */
#include "tools/standins/GameServer.h"

#include <openssl/rand.h>

#include "engine/base/Clock.h"
#include "net/MsgParsers.h"
#include "net/ServerConfig.h"
#include "schema/CodedOutputStream.h"
#include "schema/messages/envelopes.h"

namespace StandIns {

using Game::Net::Codec::DataMsgDecoder;
using Game::Net::Codec::DataMsgEncoder;
using Game::Net::Codec::NetMsgDecoder;
using Game::Net::Codec::NetMsgEncoder;
using Game::Net::Crypto::AESKeyConfig;
using Game::Net::Msg::MsgType;
using Game::Net::Msg::NetMsg;
using Game::Net::Msg::PacketType;
using Game::Protocols::BizResponse;
using Net::BigReader;
using Net::BigWriter;
using Net::Bytes;
using Net::ByteView;

namespace {

Bytes Random(size_t count) {
  Bytes bytes(count);
  RAND_bytes(bytes.data(), static_cast<int>(count));
  return bytes;
}

Bytes BodyOf(const IMessage& message) {
  CodedOutputStream writer;
  message.Encode(writer);
  Bytes body;
  BigWriter(body).Int(message.Description()->id).Put(writer.Bytes());
  return body;
}

// Leaves room for the header and the seal in front, and the writers append behind it. SendPacket
// fills that room at the end, so the content needn't be moved.
Bytes BeginPacket(PacketType type) {
  Bytes frame(NetMsg::MIN_LENGTH + DataMsgEncoder::SEAL_LENGTH);
  BigWriter(frame).Byte(static_cast<uint8_t>(type)).Byte(0);
  return frame;
}

}  // namespace

GameServer::GameServer(int32_t port, Manner manner)
    : manner(manner), listener(std::make_unique<Net::TcpListener>(loop, port, [this](Net::TcpSocket socket) {
        Accept(std::move(socket));
      })) {
  // A test that has a client and a server need not care for the key that both must know.
  HotFix_Project::ServerConfig& config = HotFix_Project::TheServerConfig();
  if (config.ENCRYPTION_KEY.empty()) config.ENCRYPTION_KEY = config.DEFAULT_IV = "only for trials!";
}

GameServer::Manner GameServer::UsualManner() {
  const char* name = std::getenv("MANNER");
  return name && std::string_view(name) == "wilful" ? Manner::Wilful : Manner::Obliging;
}

GameServer::~GameServer() { End(); }

// May be called before the destructor calls it again. Since hasEnded stays set, requests that
// still come are dropped and actions that were already posted do nothing.
void GameServer::End() {
  listener = nullptr;  // nobody comes back to a server that is about to go
  CutAll();
  loop.Run([this] {
    hasEnded = true;
    waiting.clear();
    plans.clear();
  });
}

void GameServer::Later(double seconds, std::function<void()> action) {
  loop.Run([&] {
    plans.emplace(Engine::Time().RealTime() + seconds, std::move(action));
    LookAtClock();
  });
}

void GameServer::LookAtClock() {
  constexpr double glance = 0.01;  // seconds from one look to the next
  // The exchange must stay last: the flag is then set only when a look is really posted. Set
  // before an early return, it would keep the clock from being looked at again.
  if (hasEnded || plans.empty() || std::exchange(looksAtClock, true)) return;
  loop.PostLater(glance, [this] {
    looksAtClock = false;
    DoWhatIsDue();
  });
}

void GameServer::DoWhatIsDue() {
  // An action leaves the plans before it is posted, so it may call Later itself and plan its own
  // next turn.
  while (!plans.empty() && plans.begin()->first <= Engine::Time().RealTime())
    loop.Post([this, action = std::move(plans.extract(plans.begin()).mapped())] {
      if (!hasEnded) action();
    });
  LookAtClock();
}

void GameServer::Answer(const Schema::Description& request, std::function<Reply(const IMessage&)> answer) {
  loop.Run([&] {
    // Copied before the next line moves it away. A later answer to the same request doesn't
    // replace this one, which is what AnswerAsBefore goes back to.
    firstAnswers.try_emplace(request.id, answer);
    answers[request.id] = std::move(answer);
  });
}

void GameServer::AnswerAsBefore(const Schema::Description& request) {
  loop.Run([&] { answers[request.id] = firstAnswers.at(request.id); });
}

void GameServer::AnswerAll(Substitute answer) {
  loop.Run([&] { substitute = std::move(answer); });
}

void GameServer::OnRequest(RequestHandler handler) {
  loop.Run([&] { onRequest = std::move(handler); });
}

void GameServer::HoldAnswers(bool hold, Release release) {
  loop.Run([&] {
    isHolding = hold;
    if (!hold) AnswerWaiting(release);
  });
}

int32_t GameServer::HeldCount() {
  int32_t count = 0;
  loop.Run([&] { count = static_cast<int32_t>(waiting.size()); });
  return count;
}

void GameServer::CatchUp() {
  // The first time may come before what has just arrived, the second one comes after it.
  for (int32_t round = 0; round < 2; round++) loop.Run([this] { DoWhatIsDue(); });
}

void GameServer::AnswerWaiting(Release release) {
  // The list is emptied first, so that requests which come to wait later make a new one. Each
  // entry holds its own copy of the client: two copies set there double these answers, while the
  // connection's later ones stay single.
  auto late = std::exchange(waiting, {});
  if (release == Release::Never) return;
  if (release == Release::Backwards) std::ranges::reverse(late);
  for (auto& [client, request] : late) {
    client.copies = release == Release::Twice ? 2 : 1;
    AnswerRequest(client, request);
  }
}

void GameServer::SetFaults(Faults newFaults) {
  loop.Run([&] { faults = newFaults; });
}

void GameServer::Push(const IMessage& message, const Pick& pick) {
  Push(message.Description()->id, BodyOf(message), pick);
}

void GameServer::Push(int32_t opCode, Bytes body, const Pick& pick) {
  loop.Run([&] {
    for (const auto& client : clients)
      if (client->dataKey && (!pick || pick(client->sessionId))) client->Push(opCode, body);
  });
}

// The sessions stay, so a client that was cut can come back with RECONNECT.
void GameServer::CutAll() {
  loop.Run([&] {
    for (const auto& client : clients) client->wire->Cut();
    clients.clear();
  });
}

int32_t GameServer::ClientCount() {
  int32_t count = 0;
  loop.Run([&] {
    count = std::count_if(clients.begin(), clients.end(), [](auto& one) { return one->wire->IsOpen(); });
  });
  return count;
}

void GameServer::Accept(Net::TcpSocket socket) {
  std::erase_if(clients, [](const auto& client) { return !client->wire->IsOpen(); });
  auto client = std::make_shared<Client>();
  // Shared, because the copies of this client in waiting must go on with the same count.
  if (manner == Manner::Wilful) client->sent = std::make_shared<int32_t>(0);
  client->wire = std::make_shared<Wire>(loop, std::move(socket), faults);
  clients.insert(client);
  client->wire->Receive([this, client](ByteView received) { return TakeFrames(*client, received); });
}

// Returns how many bytes the whole frames took: with frames of 20 and 30 bytes and 5 bytes of a
// third one, 50.
size_t GameServer::TakeFrames(Client& client, ByteView received) {
  size_t taken = 0;
  while (auto frame = NetMsgDecoder::Decode(received.subspan(taken))) {
    HandleFrame(client, *frame);
    taken += frame->TotalSize();
  }
  return taken;
}

void GameServer::HandleFrame(Client& client, const NetMsg& frame) {
  BigReader reader(frame.Data);
  switch (frame.Type) {
    case MsgType::CONNECT: {
      Net::RsaKey key = Net::RsaKey::FromPublicDer(reader.TakeShort());
      // Sessions are not removed, so the size gives a new number each time: the third CONNECT gets
      // session-3.
      std::string id = "session-" + std::to_string(sessions.size() + 1);
      sessions.emplace(id, key);
      return Establish(client, id);
    }
    case MsgType::RECONNECT: {
      ByteView id = reader.TakeShort();
      auto session = sessions.find({id.begin(), id.end()});
      // The client shows that a session is its own by signing the id; the public key from its
      // CONNECT checks that.
      if (session == sessions.end() || !session->second.Verify(id, reader.TakeShort()))
        throw std::runtime_error("A client asks for a session that is not its own");
      return Establish(client, session->first);
    }
    case MsgType::HEARTBEAT:
      return client.wire->Send(NetMsgEncoder::Encode({MsgType::HEARTBEAT, {}}));
    case MsgType::DATA:
      return HandleRequest(client, frame.Data);
    default:
      return;
  }
}

// The session must be in sessions by now. A RECONNECT gets a new data key, too, and it travels
// under the client's public key.
void GameServer::Establish(Client& client, const std::string& sessionId) {
  client.sessionId = sessionId;
  client.dataKey = std::make_shared<AESKeyConfig>();
  client.dataKey->KeyType = 3;
  client.dataKey->Key = Random(32);
  Bytes plain;
  BigWriter(plain).PutShort(Engine::AsBytes(sessionId)).Byte(1).PutShort(client.dataKey->CreateCryptoData());
  client.wire->Send(NetMsgEncoder::Encode({MsgType::ESTABLISH, sessions.at(sessionId).Encrypt(plain)}));
}

void GameServer::HandleRequest(Client& client, ByteView sealed) {
  if (!client.dataKey) throw std::runtime_error("A request came before the handshake");
  Bytes room(sealed.size());
  BigReader reader(DataMsgDecoder::Decrypt(sealed, room.data(), *client.dataKey));
  auto type = static_cast<PacketType>(reader.Byte());
  reader.Byte();
  Request request{.number = reader.Int()};
  if (type != PacketType::REQUEST || reader.Int() != request.number)
    throw std::runtime_error("This is no request");
  request.opCode = reader.Int();
  ByteView body = reader.Take(static_cast<uint32_t>(reader.Int()));
  // Copied, for room ends with this call and the request may have to wait beyond it.
  request.body.assign(body.begin(), body.end());
  if (hasEnded) return;
  if (!isHolding && manner == Manner::Obliging) return AnswerRequest(client, request);
  waiting.emplace_back(client, std::move(request));
  constexpr double tarrying = 0.03;
  // Only the first request in an empty list sets the timer, and others join it: 1, 2 and 3 are
  // answered as 3, 2, 1. If holding has begun meanwhile, they stay until HoldAnswers lets them go.
  if (!isHolding && waiting.size() == 1)
    Later(tarrying, [this] {
      if (!isHolding) AnswerWaiting(Release::Backwards);
    });
}

void GameServer::AnswerRequest(Client& client, const Request& request) {
  asking = client.sessionId;
  if (substitute) {
    // A substitute that gives no reply leaves the request unanswered; its own answer and onRequest
    // are not tried.
    if (std::optional<Reply> reply = substitute(request)) SendReply(client, request, *reply);
    return;
  }
  auto answer = answers.find(request.opCode);
  if (answer != answers.end())
    return SendReply(client, request,
                     answer->second(Game::Protocols::MsgParsers::ParseMsg(
                         request.opCode, ByteView(request.body).subspan(4))));
  if (onRequest) onRequest(client, request);
}

void GameServer::SendReply(Client& client, const Request& request, const Reply& reply) const {
  BizResponse envelope;
  if (reply.message.Is<Game::Protocols::BizReqError>() || reply.message.Is<Game::Protocols::BizReqFill>())
    return client.Answer(request, reply.message.Description()->id, BodyOf(reply.message));
  if (reply.message) {
    Bytes whole = BodyOf(reply.message);
    envelope.msgType = reply.message.Description()->id;
    // Four bytes are the id alone, from a message without content. The obliging manner then sends
    // empty msgData, the wilful one none.
    if (whole.size() > 4 || manner == Manner::Obliging)
      envelope.msgData.emplace(whole.begin() + 4, whole.end());
  }
  envelope.playerDiffData = reply.changes;
  client.Answer(request, BizResponse::schema.id, BodyOf(envelope));
}

// A wilful server's count goes up once for an answer, so both frames of a doubled one carry the
// same number. SendPacket gets a fresh copy each time, because it encrypts the frame in place.
void GameServer::Client::Answer(const Request& request, int32_t opCode, ByteView body) {
  Bytes frame = BeginPacket(PacketType::RESPONSE);
  BigWriter(frame)
      .Int(sent ? ++*sent : request.number)
      .Int(opCode)
      .Int(0)
      .Int(0)
      .Int(0)
      .Short(0)
      .Int(body.size())
      .Put(body);
  for (int32_t copy = 0; copy < copies; copy++) SendPacket(frame);
}

void GameServer::Client::Push(int32_t opCode, ByteView body) {
  // A push carries no number but is counted: after answer 4 and one push, the next answer is 6.
  if (sent) ++*sent;
  Bytes frame = BeginPacket(PacketType::SEND);
  BigWriter(frame).Int(opCode).Int(body.size()).Put(body);
  SendPacket(std::move(frame));
}

void GameServer::Client::SendPacket(Bytes frame) {
  DataMsgEncoder::Encrypt(frame, *dataKey);
  NetMsgEncoder::WriteHeader(frame, MsgType::DATA);
  wire->Send(std::move(frame));
}

}  // namespace StandIns
