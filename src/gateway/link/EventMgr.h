// The client events around the gateway: how connecting, logging in and reconnecting went, pause and resume,
// what the platform announces. Whoever cares registers for a type; main thread only.
//
//   EventMgr::RegisterEvent(TEventType::AuthLogin, [](const Arguments& args) { ... }, this);
//   EventMgr::FireEvent(TEventType::AuthLogin, {true, ErrCode::ErrCodeSuccess, IMessage(ack)});
#pragma once

#include <any>
#include <functional>
#include <vector>

#include "gateway/link/Listeners.h"
#include "schema/client.h"

namespace Common {

using Client::TEventType;

// What an event carries, by place; its type's readers know what stands where. Messages travel as IMessage.
using Arguments = std::vector<std::any>;

// The argument at a place, or an empty one when there is none or it is something else.
template <class T>
T ArgumentAt(const Arguments& args, size_t place) {
  const T* value = place < args.size() ? std::any_cast<T>(&args[place]) : nullptr;
  return value ? *value : T();
}

struct EventMgr {
  using Callback = std::function<void(const Arguments&)>;

  static void Initialize();  // forgets everyone

  static void RegisterEvent(TEventType type, Callback callback, const Listener& listener);
  static void UnregisterEvent(TEventType type, const Listener& listener);
  static void UnregisterEvent(const Listener& listener);
  static void UnregisterEvent(TEventType type);

  // All callbacks are called, whichever fail; the first exception then reaches the caller.
  static void FireEvent(TEventType type, const Arguments& args = {});
};

}  // namespace Common
