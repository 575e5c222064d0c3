/*
 * Holds one table of observers for the whole program, from a key to a list in order of
 * registration. AddEvent appends to a list, DispatchEvent walks a copy of it, and the removing
 * calls take entries out by token or by owner. Class keys and plain keys share the table.
 */
#include "Code/Framework/core/ModuleEvent.h"

#include <atomic>

#include "engine/base/Global.h"
#include "engine/base/Round.h"

namespace HotFix_Project::Frame {

namespace {

struct Entry {
  Engine::Token token;
  std::string owner;
  ModuleEventManager::Observer observer;
};
struct State {
  std::unordered_map<int32_t, std::vector<Entry>> observers;  // by key
  Engine::Token lastToken = 0;
};
constinit Engine::Global<State> state;

}  // namespace

int32_t NewClassKey() {
  // Far from the small numbers that code may choose as plain keys.
  static std::atomic<int32_t> last = 1 << 30;
  // The first class gets 1073741825, one above the start.
  return ++last;
}

// A handler may add and remove others, which counts from the next event on.
void ModuleEventManager::DispatchEvent(int32_t key, std::any body) {
  auto found = state->observers.find(key);
  if (found == state->observers.end()) return;
  Notification notification{key, std::move(body)};
  Engine::Round round;
  // An observer that an earlier one removes still hears this event, since the copy holds it.
  for (const Entry& entry : std::vector(found->second)) round.Call([&] { entry.observer(notification); });
  round.End();
}

Engine::Token ModuleEventManager::AddEvent(int32_t key, Observer observer, const std::string& owner) {
  // One counter serves all keys, and the first token is 1.
  state->observers[key].push_back({++state->lastToken, owner, std::move(observer)});
  return state->lastToken;
}

void ModuleEventManager::RemoveEvent(int32_t key, const std::string& owner) {
  // A key without observers gets an empty list here, which DispatchEvent walks without effect.
  std::erase_if(state->observers[key], [&](const Entry& entry) { return entry.owner == owner; });
}
void ModuleEventManager::RemoveEvent(int32_t key, Engine::Token token) {
  std::erase_if(state->observers[key], [&](const Entry& entry) { return entry.token == token; });
}
void ModuleEventManager::RemoveEventByOwner(const std::string& owner) {
  for (auto& [key, entries] : state->observers)
    std::erase_if(entries, [&](const Entry& entry) { return entry.owner == owner; });
}

}  // namespace HotFix_Project::Frame
