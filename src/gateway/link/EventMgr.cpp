/*
 * Keeps one table of callbacks by event type and listener; the methods only pass on to it, so
 * order, replacing and leaving during a call are settled in Listeners.
 */
#include "gateway/link/EventMgr.h"

#include "engine/base/Global.h"

namespace Common {

namespace {
constinit Engine::Global<Listeners<TEventType, EventMgr::Callback>> m_EventTable;
}

void EventMgr::Initialize() { *m_EventTable = {}; }

void EventMgr::RegisterEvent(TEventType type, Callback callback, const Listener& listener) {
  m_EventTable->Set(type, listener, std::move(callback));
}
void EventMgr::UnregisterEvent(TEventType type, const Listener& listener) {
  m_EventTable->Remove(type, listener);
}
void EventMgr::UnregisterEvent(const Listener& listener) { m_EventTable->Remove(listener); }
void EventMgr::UnregisterEvent(TEventType type) { m_EventTable->RemoveAll(type); }

// Tell's answer is dropped here: an event that nobody listens to passes without a word.
void EventMgr::FireEvent(TEventType type, const Arguments& args) { m_EventTable->Tell(type, args); }

}  // namespace Common
