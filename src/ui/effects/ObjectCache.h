// Things that were given back stay here for a while, for a user who comes back soon. Each kind of thing has a
// cache of its own. What nobody takes for half a minute is destroyed, and so is the oldest one too many.
#pragma once

#include <algorithm>
#include <any>
#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

class ICache {
 public:
  virtual ~ICache() = default;
  virtual bool IsStrong() const = 0;  // age doesn't end it
  virtual std::string Key() const = 0;
  virtual void Destroy() = 0;
};

// A scene object and what its user keeps with it, such as the window that is bound to it.
struct CacheInfo {
  Engine::Ref<Engine::Object> go;
  std::any obj;

  void Destroy() {
    Engine::Destroy(go);
    go = nullptr;
    obj.reset();
  }
};

template <class T>
class ObjectCache {
 public:
  static int32_t& maxSize() { return state->maxSize; }
  static float& delayDestroyTime() { return state->delayDestroyTime; }  // seconds of game time

  // The one that waits longest under this key leaves the cache.
  static std::shared_ptr<T> Get(const std::string& key) {
    auto& list = state->list;
    for (auto entry = list.begin(); entry != list.end(); ++entry) {
      if (entry->data->Key() != key) continue;
      auto data = std::move(entry->data);
      list.erase(entry);
      return data;
    }
    return nullptr;
  }

  static void Recycle(std::shared_ptr<T> data) {
    auto& list = state->list;
    list.push_back({std::move(data), Engine::Time().now});
    while (static_cast<int32_t>(list.size()) > std::max(maxSize(), 0)) {
      auto oldest = std::move(list.front().data);
      list.erase(list.begin());
      oldest->Destroy();
    }
  }

  static void Clear(bool isClearStrong) {
    state->Remove(state->list.size(), [=](const T& data) { return isClearStrong || !data.IsStrong(); });
  }

 private:
  struct ObjectData {
    std::shared_ptr<T> data;
    double time;
  };

  struct State {
    std::vector<ObjectData> list;  // oldest first
    int32_t maxSize = 200;
    float delayDestroyTime = 30;
    int32_t tempCount = 0;

    State() { Engine::Loop().Add(Engine::Stage::UpdateList, {this, &State::Sweep}); }

    void Sweep() {
      constexpr int32_t framesBetween = 30;
      if (tempCount++ < framesBetween) return;
      tempCount = 0;
      double now = Engine::Time().now;
      size_t old = 0;
      while (old < list.size() && now - list[old].time > delayDestroyTime) old++;
      Remove(old, [](const T& data) { return !data.IsStrong(); });
    }

    // Of the `count` oldest ones.
    template <class Test>
    void Remove(size_t count, Test test) {
      auto end = list.begin() + count;
      auto gone = std::stable_partition(list.begin(), end, [&](auto& entry) { return !test(*entry.data); });
      std::vector<ObjectData> leaving(std::make_move_iterator(gone), std::make_move_iterator(end));
      list.erase(gone, end);
      for (auto& entry : leaving) entry.data->Destroy();
    }
  };

  static constinit inline Engine::Global<State> state;
};

}  // namespace HotFix_Project
