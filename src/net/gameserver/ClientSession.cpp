/*
 * Connects over TCP, greets the server, and turns the bytes it sends into packets for MsgDequeue.
 * CompleteOperations lets the socket's callbacks run; Receive then decodes what has arrived and
 * starts the next read. The ESTABLISH frame brings the session id and the key configuration that
 * DATA packets are decoded and encoded with. The state climbs from Connecting over Connected to
 * Established, and Close resets it.
 */
#include "net/gameserver/ClientSession.h"

#include <arpa/inet.h>

#include "engine/base/Text.h"
#include "net/Log.h"

namespace Game::Net {

using Codec::NetMsgDecoder;
using Codec::NetMsgEncoder;
using Msg::DataMsg;
using Msg::MsgType;
using Msg::NetMsg;
using ::Net::BigReader;
using ::Net::BigWriter;

// Few answers are as large as a player's state when he comes.
constexpr size_t firstRoom = 64 * 1024, mostRoom = 2 * 1024 * 1024;

ClientSession::ClientSession(ConnectCallback connectCallback, std::function<void()> heartbeatCallback,
                             Crypto::RSAKeyConfig keyConfig)
    : connectCallback(std::move(connectCallback)),
      heartbeatCallback(std::move(heartbeatCallback)),
      keyConfig(std::move(keyConfig)),
      received(firstRoom) {}

void ClientSession::Connect(const std::string& ip, int32_t port) {
  Close();
  in6_addr address;
  // Tried as IPv4, then as IPv6; in6_addr has room for either. The old connection is gone already
  // when the address is refused.
  if (inet_pton(AF_INET, ip.c_str(), &address) != 1 && inet_pton(AF_INET6, ip.c_str(), &address) != 1)
    return OnConnectException("An invalid IP address was specified: " + ip);
  ::Net::LogError(Engine::Format("           sssssssss connect   {0} prot {1}  sss{0}", {ip, port}));
  StartConnecting(ip, port, &ClientSession::BuildConnectMsg);
}

void ClientSession::Reconnect(const std::string& ip, int32_t port) {
  Close();
  StartConnecting(ip, port, &ClientSession::BuildReconnectMsg);
}

void ClientSession::StartConnecting(const std::string& host, int32_t port,
                                    Bytes (ClientSession::*greeting)() const) {
  state = ConnectState::Connecting;
  client = std::make_unique<::Net::TcpSocket>(loop);
  try {
    client->Connect(host, port, [this, greeting](std::error_code error) {
      if (error) {
        Close();
        return connectCallback(ConnectCode::Failed, "");
      }
      // Set before the greeting, because Send drops frames while not connected.
      state = ConnectState::Connected;
      connectCallback(ConnectCode::Connected, "");
      try {
        Send((this->*greeting)());
      } catch (const std::exception& exception) {
        OnConnectException(exception.what());
      }
    });
  } catch (const std::exception& exception) {
    OnConnectException(exception.what());
  }
}

void ClientSession::OnConnectException(const std::string& message) {
  // Closes before reporting, so that the callback finds the state Close and a connection it starts
  // is not undone.
  Close();
  ::Net::LogError(message);
  connectCallback(ConnectCode::Error, message);
}

void ClientSession::Close() {
  state = ConnectState::Close;
  client = nullptr;
  // Bytes of an unfinished frame must not run into those of the next connection.
  receivedCount = 0;
  isReading = hasNews = isOver = false;
  messages.clear();
}

void ClientSession::CompleteOperations() {
  if (client) loop.Poll();
}

void ClientSession::Receive() {
  if (hasNews) {
    // Cleared before decoding: after a throw the next call goes on to read and does not decode the
    // same bytes again.
    hasNews = false;
    DecodeFrames();
  }
  if (!IsConnected() || isReading || receivedCount == received.size()) return;
  isReading = true;
  client->Read(std::span(received).subspan(receivedCount),
               [this](std::error_code error, size_t count) { OnReceived(error, count); });
}

void ClientSession::OnReceived(std::error_code error, size_t count) {
  if (error) {
    Close();
    return connectCallback(ConnectCode::Error, "Receive Error.");
  }
  // When the server has ended its side nothing more will come: the owner's receive time-out tells, unless somebody
  // looks before.
  isReading = isOver = count == 0;
  receivedCount += count;
  // Doubles only when full: 64 KB reaches 2 MB after five steps. No read is pending at this point,
  // so the buffer may move.
  if (receivedCount == received.size() && received.size() < mostRoom) received.resize(2 * received.size());
  hasNews = true;
}

void ClientSession::DecodeFrames() {
  size_t consumed = 0;
  auto dropConsumed = [&] {
    // With 250 bytes received and two frames of 100 consumed, the last 50 move to the front and
    // receivedCount becomes 50.
    std::copy(received.begin() + consumed, received.begin() + receivedCount, received.begin());
    receivedCount -= consumed;
  };
  try {
    while (auto frame = NetMsgDecoder::Decode(ByteView(received).first(receivedCount).subspan(consumed))) {
      Handle(*frame);
      // Counted only after Handle, so that a frame that throws is still first in the buffer.
      consumed += frame->TotalSize();
    }
  } catch (...) {
    dropConsumed();
    throw;
  }
  dropConsumed();
}

void ClientSession::Handle(const NetMsg& frame) {
  if (frame.Type == MsgType::HEARTBEAT && heartbeatCallback) heartbeatCallback();
  if (frame.Type == MsgType::ESTABLISH) OnEstablish(frame.Data);
  if (frame.Type != MsgType::DATA) return;
  DataMsg packet = Codec::DataMsgDecoder::Decode(frame, DataKeyConfig.get());
  if (packet.PacketType == Msg::PacketType::RESPONSE) responceId = packet.MessageId;
  messages.push_back(std::move(packet));
}

void ClientSession::OnEstablish(ByteView body) {
  Bytes plain = Crypto::RSACrypto::Decrypt(body, keyConfig);
  BigReader reader(plain);
  ByteView sessionId = reader.TakeShort();
  SessionId = Engine::ToValidUtf8(Engine::AsText(sessionId));
  auto algorithm = static_cast<Crypto::CryptoType>(reader.Byte());
  DataKeyConfig = Crypto::KeyConfigFactory::Create(algorithm, reader.TakeShort());
  // Comes last: a body that fails to decrypt or parse leaves the state as it was.
  state = ConnectState::Established;
}

std::optional<DataMsg> ClientSession::MsgDequeue() {
  if (messages.empty()) return std::nullopt;
  DataMsg first = std::move(messages.front());
  messages.pop_front();
  return first;
}

Bytes ClientSession::BuildConnectMsg() const {
  Bytes body;
  BigWriter(body).PutShort(keyConfig.PublicKeyBytes()).Byte(1).Byte(1);
  return NetMsgEncoder::Encode({MsgType::CONNECT, body});
}

Bytes ClientSession::BuildReconnectMsg() const {
  ByteView sessionId = Engine::AsBytes(SessionId);
  Bytes body;
  // The session id goes out twice, plain and RSA-encrypted.
  BigWriter(body).PutShort(sessionId).PutShort(Crypto::RSACrypto::Encrypt(sessionId, keyConfig));
  return NetMsgEncoder::Encode({MsgType::RECONNECT, body});
}

void ClientSession::SendData(DataMsg packet) {
  if (!IsConnected()) return;
  // Numbered after the connection check, so a dropped request uses up no number; other packet
  // types keep the MessageId they came with.
  if (packet.PacketType == Msg::PacketType::REQUEST) packet.MessageId = ++requestId;
  Send(Codec::DataMsgEncoder::Encode(packet, DataKeyConfig.get()));
}

void ClientSession::SendHeartbeat() { Send(NetMsgEncoder::Encode({MsgType::HEARTBEAT, {}})); }

void ClientSession::Send(Bytes frame) {
  if (IsConnected()) client->Write(std::move(frame));
}

}  // namespace Game::Net
