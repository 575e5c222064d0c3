/*
 * Keeps a connection to the gateway and brings its events to the main thread. Connecting starts
 * the transport's client, whose callbacks post actions that set the connection and tell the
 * listeners, while received messages go straight to NetMsgMgr. A counter numbers the attempts, so
 * that a connection or a connect result posted by an earlier attempt is ignored. NetMgr holds the
 * current connector and disconnects it before making another and on quitting.
 */
#include "net/gateway/NetConnector.h"

#include <utility>

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Round.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "net/gateway/NetMsgMgr.h"

namespace QVW {

using Net::Bytes;
using Net::ByteView;
using Net::Common::IConnection;
using Net::Tcp::Common::TCPConnection;

namespace {

struct State {
  // What the transport's thread uses must be made before it starts and go after it has ended.
  State() {
    Engine::Loop();
    Engine::LogWritten();
    NetMsgMgr::Init();
  }
  // An action that was posted may still hold the connector, but its thread ends here.
  ~State() {
    if (connector) connector->DisconnectFromServer();
  }
  std::shared_ptr<NetConnector> connector;
};
constinit Engine::Global<State> state;

}  // namespace

Bytes QVWPack::Encode(ByteView message, Crypto::AesEncryptor& encryptor, int32_t, uint8_t) {
  constexpr size_t lengthSize = 4;
  // The length counts the message alone: 10 bytes make a frame of 14 that begins with 10, 0, 0, 0.
  // Each message moves the cipher stream on, so the other end has to decrypt the frames in the
  // same order.
  Bytes frame(lengthSize + message.size());
  Net::WriteLittle32(frame.data(), static_cast<uint32_t>(message.size()));
  encryptor.Encrypt(message, frame.data() + lengthSize);
  return frame;
}

Bytes QVWPack::Decode(ByteView body, Crypto::AesDecryptor& decryptor, int32_t) {
  return decryptor.Decrypt(body);
}

NetConnector::NetConnector(std::string name) : name(std::move(name)), client(*this) {
  client.SetPack(std::make_shared<QVWPack>());
}

std::shared_ptr<NetConnector> NetConnector::Create(const std::string& name) {
  // A shared_ptr has to own the object before it is used, as InMainThread gets its reference
  // through weak_from_this and drops the action when there is none.
  return std::shared_ptr<NetConnector>(new NetConnector(name));
}

void NetConnector::Register(Listeners& listeners, Result callback, const Engine::Referable* owner) {
  listeners.push_back({std::move(callback), owner});
}
void NetConnector::Tell(const Listeners& listeners, SocketError code) {
  Engine::Round round;
  // The loop runs over a copy, so a callback may register listeners without upsetting it; they are
  // told from the next time on. Each owner is checked just before its call, as an earlier callback
  // may have ended it.
  for (const Listener& listener : Listeners(listeners))
    if (!listener.owner.IsLost()) round.Call([&] { listener.callback(code); });
  round.End();
}

bool NetConnector::ConnectToServer(const std::string& address, int32_t port) {
  try {
    EndAttempt();
    client.Connect(address, port);
    return true;
  } catch (const std::exception& exception) {
    Tell(connectResults, SocketError::NotConnected);
    Engine::LogWarning(Engine::Format("发起服务器连接失败, Exception: {0}", {exception.what()}));
    return false;
  }
}

// Its thread has ended, and what it posted counts no more.
void NetConnector::EndAttempt() {
  // Closing comes first: callbacks on the running thread read the counter, and a number raised too
  // early would mark their late posts as current.
  client.Close();
  attempt++;
}

void NetConnector::DisconnectFromServer() {
  EndAttempt();
  connection = nullptr;
  Engine::Log("Socket 连接已断开");
}

bool NetConnector::SendToServerRaw(uint32_t msgID, ByteView bytes) {
  if (connection) return SendToServer(NetMsgData::MakeByte(msgID, bytes));
  Engine::LogWarning(Engine::Format("Socket.Send 失败，没有连接服务器. msgNo = {0}", {msgID}));
  return false;
}

bool NetConnector::SendToServer(Bytes body) {
  if (!connection) {
    Engine::LogWarning("Socket.Send 失败，没有连接服务器.");
    return false;
  }
  connection->Send(std::move(body));
  return true;
}

bool NetConnector::IsConnectedByTest() const {
  // Without a connection the cast gives null as well, and the comparison then answers false. A
  // connection of another kind counts as present while it is held.
  auto* tcp = dynamic_cast<TCPConnection*>(connection.get());
  return tcp ? tcp->PeerIsThere() : connection != nullptr;
}

// The connector outlives what was posted for it.
void NetConnector::InMainThread(std::function<void(NetConnector&)> action) {
  if (auto self = weak_from_this().lock())
    Engine::PostToMainThread([self = std::move(self), action = std::move(action)] { action(*self); });
}

void NetConnector::HandleInitialize(std::shared_ptr<IConnection> conn) {
  // The number is captured when posting and compared when running: if attempt 4 posts this and a
  // new attempt makes it 5 before it runs, the connection is not taken over.
  InMainThread([conn = std::move(conn), of = attempt](NetConnector& self) {
    if (of == self.attempt) self.connection = conn;
  });
}

void NetConnector::HandleConnected(bool success) {
  InMainThread([success, of = attempt](NetConnector& self) {
    if (of == self.attempt) Tell(self.connectResults, success ? SocketError::Success : SocketError::TimedOut);
  });
}

void NetConnector::Handle(Bytes message) { NetMsgMgr::AddMsg(NetMsgData::FromByte(std::move(message))); }

void NetConnector::HandleDisconnected() {
  InMainThread([](NetConnector& self) {
    self.connection = nullptr;
    Tell(self.disconnections, SocketError::Disconnecting);
  });
}

void NetMgr::Init() {
  Engine::Loop().Quitting.Add([] { DestroyConnector(); });
}

std::shared_ptr<NetConnector> NetMgr::CreateConnector(const std::string& name) {
  DestroyConnector();
  return state->connector = NetConnector::Create(name);
}

std::shared_ptr<NetConnector> NetMgr::GetConnector() { return state->connector; }

void NetMgr::DestroyConnector() {
  // The slot is emptied before disconnecting, so code that runs during the disconnect finds no
  // connector, and a second call does nothing.
  if (auto connector = std::exchange(state->connector, nullptr)) connector->DisconnectFromServer();
}

void NetMgr::FixedUpdate() { NetMsgMgr::FixedUpdate(); }

}  // namespace QVW
