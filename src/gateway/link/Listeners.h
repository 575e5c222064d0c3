// Who listens to what on the gateway side. A listener is an object, or a name that several may share; for
// each thing it can hear it has one callback, the newest.
#pragma once

#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/base/Round.h"

namespace Common {

class Listener {
 public:
  Listener(const char* name) : name(name) {}
  template <class T>
  Listener(T* object) : object(object) {}
  bool operator==(const Listener&) const = default;

 private:
  friend struct std::hash<Listener>;
  std::string name;
  const void* object = nullptr;
};

}  // namespace Common

template <>
struct std::hash<Common::Listener> {
  size_t operator()(const Common::Listener& listener) const {
    return std::hash<std::string>()(listener.name) ^ std::hash<const void*>()(listener.object);
  }
};

namespace Common {

template <class Key, class Callback>
class Listeners {
 public:
  void Set(const Key& key, const Listener& listener, Callback callback) {
    table[key].Set(listener, std::move(callback));
  }
  void Remove(const Key& key, const Listener& listener) {
    if (Callbacks* callbacks = table.Find(key)) callbacks->Remove(listener);
  }
  void Remove(const Listener& listener) {
    for (auto& [key, callbacks] : table) callbacks.Remove(listener);
  }
  void RemoveAll(const Key& key) { table.Remove(key); }

  // In the order of registration. Who registers or leaves meanwhile does so from the next time on. False when
  // nobody ever listened.
  template <class... Arguments>
  bool Tell(const Key& key, const Arguments&... arguments) const {
    const Callbacks* callbacks = table.Find(key);
    if (!callbacks) return false;
    Callbacks copy = *callbacks;
    Engine::Round round;
    for (const auto& entry : copy) round.Call([&] { entry.value(arguments...); });
    round.End();
    return true;
  }

 private:
  using Callbacks = Engine::OrderedMap<Listener, Callback>;
  Engine::OrderedMap<Key, Callbacks> table;
};

}  // namespace Common
