/*
 * Keeps one table of listeners by event type for the whole process and forwards registration,
 * removal and firing to it, so that sender and receiver need not know each other.
 */
#include "services/sdk/SDKEventManager.h"

#include "engine/base/Global.h"

namespace QVW {

namespace {
constinit Engine::Global<Common::Listeners<SDKEventType, SDKEventManager::Callback>> m_EventTable;
}

void SDKEventManager::RegisterEvent(SDKEventType type, Callback callback, const Listener& listener) {
  // The callback is moved into the table, so nothing after this line may use it.
  m_EventTable->Set(type, listener, std::move(callback));
}
void SDKEventManager::UnregisterEvent(SDKEventType type, const Listener& listener) {
  m_EventTable->Remove(type, listener);
}
void SDKEventManager::UnregisterEvent(const Listener& listener) { m_EventTable->Remove(listener); }
void SDKEventManager::UnregisterEvent(SDKEventType type) { m_EventTable->RemoveAll(type); }
void SDKEventManager::FireEvent(SDKEventType type, const std::string& trouble) {
  m_EventTable->Tell(type, trouble);
}

}  // namespace QVW
