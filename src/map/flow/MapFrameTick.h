// Feeds additions and updates by their ids, at most one of each at the end of a frame, to whoever has registered for
// them. Of several data under one id the last ones count.
//
//   MapFrameTick<Ref<MapCityData>> cities(1);
//   cities.RegisterAddCallBack([](const Ref<MapCityData>& city) { ... });
//   cities.Add(city->Id, city);
#pragma once

#include <functional>
#include <list>
#include <string>
#include <unordered_map>

#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/log/Debug.h"

namespace HotFix_Project {

template <class T>
class MapFrameTick {
 public:
  using CallBack = std::function<void(const T&)>;

  explicit MapFrameTick(int32_t type) : _type(type) {}
  MapFrameTick(const MapFrameTick&) = delete;
  ~MapFrameTick() { OnDispose(); }

  // Only the first one of each counts.
  void RegisterAddCallBack(CallBack callBack) { Register(additions, std::move(callBack)); }
  void RegisterUdapteCallBack(CallBack callBack) { Register(updates, std::move(callBack)); }

  void StartState() { _dataChangeEnd = false; }  // nothing is fed until the state has ended
  void EndState() { _dataChangeEnd = true; }

  void Add(const std::string& id, T data, bool addFirst = false) {
    additions.Put(id, std::move(data), addFirst);
  }
  void Update(const std::string& id, T data, bool addFirst = false) {
    updates.Put(id, std::move(data), addFirst);
  }
  void Del(const std::string& id) {
    additions.Remove(id);
    updates.Remove(id);
  }
  void OnDispose() {
    for (Feed* feed : {&additions, &updates}) {
      feed->routine.Stop();
      feed->callBack = nullptr;
      feed->ids.clear();
      feed->data.clear();
    }
    _dataChangeEnd = true;
  }

 private:
  struct Feed {
    std::list<std::string> ids;  // in their order
    std::unordered_map<std::string, T> data;
    CallBack callBack;
    Engine::RoutineHandle routine;

    void Put(const std::string& id, T value, bool addFirst) {
      ids.insert(addFirst ? ids.begin() : ids.end(), id);
      data.insert_or_assign(id, std::move(value));
    }
    void Remove(const std::string& id) {
      if (data.erase(id)) ids.erase(std::ranges::find(ids, id));
    }
    void GiveFirst() {
      const std::string id = std::move(ids.front());
      ids.pop_front();
      auto found = data.extract(id);
      if (!found) throw std::logic_error("there are no data of " + id);  // it was queued twice
      const CallBack held = callBack;                                    // it may be the end of this
      held(found.mapped());
    }
  };

  void Register(Feed& feed, CallBack callBack) {
    if (feed.callBack) return;
    feed.callBack = std::move(callBack);
    feed.routine = RoutineManager::Instance().StartRoutine(Tick(this, &feed));
  }
  // Ends with this object, which stops it.
  static Engine::Routine Tick(MapFrameTick* self, Feed* feed) {
    for (;;) {
      co_await Engine::EndOfFrame();
      if (!self->_dataChangeEnd || feed->ids.empty()) continue;
      try {
        feed->GiveFirst();
      } catch (const std::exception& exception) {
        if (feed == &self->additions)
          Debug::LogError("MapFrameTick AddTick by type ={0}, Exception={1}", self->_type, exception.what());
        else
          Debug::LogError("MapFrameTick UpdateTick Exception {0}", exception.what());
      }
    }
  }

  const int32_t _type;  // names it in the log
  bool _dataChangeEnd = true;
  Feed additions, updates;
};

}  // namespace HotFix_Project
