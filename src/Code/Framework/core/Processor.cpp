/*
 * Connects a processor's table of listeners to the module event manager and the network manager,
 * and takes them off again. Module events share one handler, which looks up the function by the
 * key of the event's class. Message handlers are registered one by one and kept with their ids,
 * because they are removed by both.
 */
#include "Code/Framework/core/Processor.h"
#include "Code/Framework/core/NetManager.h"

namespace HotFix_Project::Frame {

Processor::~Processor() {
  RemoveEvents();
  RemoveMessageHandlers();
}

void Processor::RegisterEvents() {
  eventDic.clear();
  RemoveMessageHandlers();
  for (Listener& listener : ListenModuleEvents()) {
    if (listener.onEvent) {
      RegisterEvent(std::move(listener));
      continue;
    }
    // This one stays when the processor is removed.
    NetManager::Instance().RegisterMsgHandler(listener.messageId, listener.onMessage);
    // The move has to come after the registration above, which reads the same callback.
    messageHandlers.emplace_back(listener.messageId, std::move(listener.onMessage));
  }
}

void Processor::RegisterEvent(Listener listener) {
  eventDic[listener.key] = std::move(listener.onEvent);
  ModuleEventManager::AddEvent(listener.key, {this, &Processor::ReceivedModuleEventHandle}, OwnerKey());
}

void Processor::RemoveEvents() { ModuleEventManager::RemoveEventByOwner(OwnerKey()); }

void Processor::RemoveMessageHandlers() {
  if (!NetManager::Exists()) return;
  for (const auto& [id, handler] : messageHandlers) NetManager::Instance().UnRegisterMsgHandler(id, handler);
  messageHandlers.clear();
}

void Processor::ReceivedModuleEventHandle(const Notification& notification) {
  auto found = eventDic.find(notification.key);
  // An event whose class has no entry in the dictionary is passed over.
  if (found == eventDic.end()) return;
  auto handler = found->second;  // it may be replaced by what it calls
  handler(notification);
}

}  // namespace HotFix_Project::Frame
