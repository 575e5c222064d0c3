#include "Code/Framework/core/ModuleEvent.h"

#include <atomic>

#include "engine/base/Global.h"

namespace HotFix_Project::Frame {

namespace {

struct Observers {
  Engine::Event<const Notification&> event;
  std::vector<std::pair<std::string, Engine::Token>> owners;

  void Remove(const std::string& owner) {
    std::erase_if(owners, [&](const auto& entry) {
      if (entry.first != owner) return false;
      event.Remove(entry.second);
      return true;
    });
  }
};

constinit Engine::Global<std::unordered_map<int32_t, Observers>> observers;

}  // namespace

int32_t NewClassKey() {
  // Far from the small numbers that code may choose as plain keys.
  static std::atomic<int32_t> last = 1 << 30;
  return ++last;
}

void ModuleEventManager::DispatchEvent(int32_t key, std::any body) {
  auto found = observers->find(key);
  if (found == observers->end()) return;
  // A handler may remove the last observer and with it the entry.
  Engine::Event<const Notification&> event = found->second.event;
  event({key, std::move(body)});
}

void ModuleEventManager::AddEvent(int32_t key, Observer observer, const std::string& owner) {
  Observers& listening = (*observers)[key];
  listening.owners.emplace_back(owner, listening.event.Add(std::move(observer)));
}

void ModuleEventManager::RemoveEvent(int32_t key, const std::string& owner) {
  auto found = observers->find(key);
  if (found == observers->end()) return;
  found->second.Remove(owner);
  if (found->second.owners.empty()) observers->erase(found);
}

void ModuleEventManager::RemoveEventByOwner(const std::string& owner) {
  for (auto& [key, listening] : *observers) listening.Remove(owner);
  std::erase_if(*observers, [](const auto& entry) { return entry.second.owners.empty(); });
}

}  // namespace HotFix_Project::Frame
