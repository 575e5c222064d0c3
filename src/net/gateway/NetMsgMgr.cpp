/*
 * Queues messages under a lock and hands them to the named listeners in the order they came.
 * AddMsg may fill the queue from another thread while FixedUpdate empties it within a budget of
 * count and time. The lock covers just the push and the pop, so a slow listener does not hold up
 * the sender. The listeners have no lock and must be changed and called on one thread.
 */
#include "net/gateway/NetMsgMgr.h"

#include <atomic>
#include <deque>
#include <mutex>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "net/PType.h"
#include "schema/Files.h"

namespace QVW {

namespace {

struct State {
  std::mutex queueLock;
  std::deque<NetMsgData> queue;
  Engine::OrderedMap<std::string, NetMsgMgr::Listener> listeners;
  std::atomic<bool> debugMsg = false;

  std::optional<NetMsgData> Take() {
    std::lock_guard guard(queueLock);
    if (queue.empty()) return std::nullopt;
    NetMsgData first = std::move(queue.front());
    queue.pop_front();
    return first;
  }
};
constinit Engine::Global<State> state;

void InvokeRecvHook(const NetMsgData& data) {
  auto listeners = state->listeners;  // one may add or remove others
  for (const auto& [name, callback] : listeners) {
    // An exception ends only the call that threw it; the remaining listeners still get the
    // message.
    try {
      callback(data);
    } catch (const std::exception& exception) {
      Engine::LogError(
          Engine::Format("[NetMgsMgr] Msg 回调异常，hook = {0}, error = {1}", {name, exception.what()}));
    }
  }
}

bool HasSecrets(uint32_t msgID) {
  // The body carries only the id, so the schema's names are hashed until one matches. An id that
  // matches none counts as having no secrets.
  for (const Schema::Section& section : Schema::Files::cspb.sections)
    for (const Schema::Description* message : section.records)
      if (PType::BKDRHash(message->name) == msgID)
        return std::ranges::any_of(message->fields, &Schema::Field::isSecret);
  return false;
}

}  // namespace

Net::Bytes NetMsgData::MakeByte(uint32_t msgID, Net::ByteView rawData) {
  Net::Bytes body(HeadSize);
  body.reserve(HeadSize + rawData.size());
  // An id of 0x01020304 begins the body as 04 03 02 01, and FromByte reads it back in that order.
  Net::WriteLittle32(body.data(), msgID);
  body.insert(body.end(), rawData.begin(), rawData.end());
  return body;
}

NetMsgData NetMsgData::FromByte(Net::Bytes body) {
  if (body.size() < HeadSize) throw std::runtime_error("A message without an id");
  uint32_t id = Net::ReadLittle32(body.data());
  return {id, std::move(body)};
}

std::string NetMsgData::ToString() const {
  std::string bytes;
  for (uint8_t byte : Buff()) {
    constexpr char digits[] = "0123456789ABCDEF";
    if (!bytes.empty()) bytes += ", ";
    bytes += {digits[byte >> 4], digits[byte & 15]};
  }
  if (HasSecrets(MsgID)) bytes = "***";
  return Engine::Format("\nMsgID = {0}\nBuff = \n{1}", {MsgID, "[" + bytes + "]"});
}

void NetMsgMgr::Init() { *state; }

void NetMsgMgr::AddMsg(NetMsgData data) {
  // Has to come before data is moved into the queue.
  std::string text = state->debugMsg ? data.ToString() : "";
  {
    std::lock_guard guard(state->queueLock);
    state->queue.push_back(std::move(data));
  }
  if (!text.empty()) Engine::Log("---------- Receive new msg ----------\n" + text + "\n");
}

void NetMsgMgr::FixedUpdate() {
  double start = Engine::Time().RealTime();
  for (int32_t count = 0; count < MAX_INVOKE_COUNT; count++) {
    // Checked between messages, so a slow listener can overrun it. With 10 ms a message the checks
    // see 0, 10, 20 and 30 ms: three messages are handed over and the rest stay queued for the
    // next call.
    if ((Engine::Time().RealTime() - start) * 1000 > MAX_INVOKE_TICK) return;
    auto data = state->Take();
    if (!data) return;
    InvokeRecvHook(*data);
  }
}

void NetMsgMgr::AddListener(const std::string& name, Listener callback, const Engine::Referable* owner) {
  if (!owner) return static_cast<void>(state->listeners.Set(name, std::move(callback)));
  state->listeners.Set(name,
                       [held = Engine::Ref(owner), callback = std::move(callback)](const NetMsgData& data) {
                         if (held) callback(data);
                       });
}
void NetMsgMgr::RemoveListener(const std::string& name) { state->listeners.Remove(name); }
void NetMsgMgr::SetDebugMsg(bool on) { state->debugMsg = on; }

}  // namespace QVW
