// Sends the gateway's messages and hands those that arrive to whoever registered for their class.
//
//   MessageMgr::RegisterMsg<AuthAck>("Login", [this](const std::shared_ptr<AuthAck>& ack) { ... });
//   MessageMgr::Send(AuthReq{...});
//
// A message is shared by all who hear it. What a listener throws is logged; the others hear it all the same.
// Main thread only.
#pragma once

#include <functional>

#include "engine/base/Event.h"
#include "gateway/link/Listeners.h"
#include "net/gateway/NetConnector.h"
#include "schema/IMessage.h"

namespace Common {

struct MessageMgr {
  static void Init();  // forgets everyone, and begins to hear the gateway

  // Throws when the message's class has no id. With the check, nothing leaves over a link that is down.
  static void Send(const IMessage& message, bool checkConn = false);

  template <Schema::Described T>
  static void RegisterMsg(const Listener& listener, std::function<void(const std::shared_ptr<T>&)> hook) {
    RegisterMsg(T::schema, listener,
                [hook = std::move(hook)](const IMessage& message) { hook(message.As<T>()); });
  }
  template <Schema::Described T>
  static void UnregisterMsg(const Listener& listener) {
    UnregisterMsg(T::schema, listener);
  }
  static void UnregisterMsg(const Listener& listener);

  // The class of a message by its short name, or none.
  static const Schema::Description* GetType(const std::string& name);
  static bool ConnectGate(const std::string& ip, int32_t port,
                          std::function<void(QVW::SocketError)> callback);

  // Before the listeners of every message.
  static Engine::Event<const IMessage&>& OnBeforeNotify();

 private:
  using Hook = std::function<void(const IMessage&)>;
  static void RegisterMsg(const Schema::Description& type, const Listener& listener, Hook hook);
  static void UnregisterMsg(const Schema::Description& type, const Listener& listener);
};

}  // namespace Common
