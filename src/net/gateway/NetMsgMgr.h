#pragma once

#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "net/Bytes.h"

namespace QVW {

// One message of the gateway: the id that its class's name hashes to, and its encoding.
struct NetMsgData {
  static constexpr size_t HeadSize = 4;
  static Net::Bytes MakeByte(uint32_t msgID, Net::ByteView rawData);
  static NetMsgData FromByte(Net::Bytes body);  // throws when there is no whole id
  Net::ByteView Buff() const { return Net::ByteView(Raw).subspan(HeadSize); }
  std::string ToString() const;  // for the log: no bytes of messages with passwords or tokens

  uint32_t MsgID = 0;
  Net::Bytes Raw;  // the whole body
};

// The gateway's messages on their way from the transport's thread to the main thread.
struct NetMsgMgr {
  using Listener = Engine::Callback<const NetMsgData&>;
  static constexpr int32_t MAX_INVOKE_COUNT = 50;
  static constexpr int32_t MAX_INVOKE_TICK = 25;  // milliseconds

  static void Init();                   // before another thread adds messages
  static void AddMsg(NetMsgData data);  // from any thread
  // Once a frame: hands over what has come, the first message always and more while the frame's budget lasts.
  static void FixedUpdate();

  // A name has one listener: the newest. With an owner, it ends with that.
  static void AddListener(const std::string& name, Listener callback,
                          const Engine::Referable* owner = nullptr);
  static void RemoveListener(const std::string& name);

  // Writes every message that comes to the log.
  static void SetDebugMsg(bool on);
};

}  // namespace QVW
