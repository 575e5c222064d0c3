/*
 * Translates between message objects and the bytes of the link. On arrival an id becomes a name,
 * the name a class, and the decoded message goes first to onBeforeNotify and then to the hooks of
 * its class. On the way out the name gives the id and GameServer takes the bytes. Init clears the
 * hooks, so it has to run before anyone registers.
 */
#include "gateway/link/MessageMgr.h"

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "gateway/link/GameServer.h"
#include "net/PType.h"
#include "net/gateway/NetMsgMgr.h"
#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"

namespace Common {

namespace {

struct State {
  // The key is the address of the class's description, not its name, so registering and telling
  // must both use the same object, T::schema.
  Listeners<const Schema::Description*, std::function<void(const IMessage&)>> m_MsgHooks;
  Engine::Event<const IMessage&> onBeforeNotify;
};
constinit Engine::Global<State> state;

void Notify(const IMessage& message) {
  state->onBeforeNotify(message);
  // The warning comes only for a class that never had a hook. Once its last listener has left, an
  // empty entry stays in the table and Tell still answers true.
  if (!state->m_MsgHooks.Tell(message.Description(), message))
    Engine::LogWarning(Engine::Format("Msg no hook {0}", {message.Description()->fullName}));
}

void OnNetMsg(const QVW::NetMsgData& data) {
  const std::string& name = PType::MsgID2Name(data.MsgID);
  // Whatever an unknown name, a broken body or a listener throws ends here in the log, under the
  // message's name, so that one bad message doesn't reach the network code that delivers it.
  try {
    const Schema::Description* type = MessageMgr::GetType(name);
    if (!type) throw std::runtime_error("There is no message " + name);
    IMessage message(Schema::New(*type), *type);
    CodedInputStream reader = CodedInputStream::CreateWithLimits(
        data.Buff(), CodedInputStream::DefaultSizeLimit, CodedInputStream::DefaultRecursionLimit);
    message.Decode(reader);
    Notify(message);
  } catch (...) {
    Engine::LogCaughtException(name);
  }
}

}  // namespace

void MessageMgr::Init() {
  *state = {};
  QVW::NetMsgMgr::AddListener("HotMsgListener", &OnNetMsg);
}

void MessageMgr::Send(const IMessage& message, bool checkConn) {
  std::string name(message.Description()->name);
  if (checkConn && !GameServer::CheckConnect())
    return Engine::LogWarning(Engine::Format("检查到连接已经断开，消息发送失败, msgTypeName={0}", {name}));
  CodedOutputStream writer;
  message.Encode(writer);
  // The id is looked up before GameServer::Send runs, so a class without one throws and nothing
  // leaves.
  GameServer::Send(QVW::NetMsgData::MakeByte(PType::MsgName2ID(name), writer.Bytes()));
}

void MessageMgr::RegisterMsg(const Schema::Description& type, const Listener& listener, Hook hook) {
  state->m_MsgHooks.Set(&type, listener, std::move(hook));
}
void MessageMgr::UnregisterMsg(const Schema::Description& type, const Listener& listener) {
  state->m_MsgHooks.Remove(&type, listener);
}
void MessageMgr::UnregisterMsg(const Listener& listener) { state->m_MsgHooks.Remove(listener); }

const Schema::Description* MessageMgr::GetType(const std::string& name) {
  try {
    // Callers give the short name: "AuthAck" is looked up as "cspb.AuthAck". A failed lookup
    // becomes null, which the caller has to check.
    return PType::FindType("cspb." + name).message;
  } catch (const std::exception&) {
    return nullptr;
  }
}

bool MessageMgr::ConnectGate(const std::string& ip, int32_t port,
                             std::function<void(QVW::SocketError)> callback) {
  return GameServer::DoConnect(ip, port, std::move(callback));
}

Engine::Event<const IMessage&>& MessageMgr::OnBeforeNotify() { return state->onBeforeNotify; }

}  // namespace Common
