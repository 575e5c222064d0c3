#include "map/draw/MapObjPool.h"

#include <array>
#include <deque>
#include <string>
#include <unordered_set>

#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace HotFix_Project {

struct MapObjPool::Store {
  struct Kind {
    Make make = nullptr;  // none until the kind is asked for
    std::deque<MapObjPoolClass*> idle;
  };
  std::array<Kind, 256> kinds;
  std::unordered_set<MapObjPoolClass*> all;

  ~Store() {
    for (MapObjPoolClass* object : all) ::operator delete(End(object));
  }

  // What is left is its place.
  static void* End(MapObjPoolClass* object) {
    void* place = object->place;
    object->~MapObjPoolClass();
    return place;
  }
};

constinit Engine::Global<MapObjPool::Store> MapObjPool::store;

MapObjPoolClass* MapObjPool::Get(MapObjPoolType type, size_t size, Make make) {
  Store::Kind& kind = store->kinds[static_cast<uint8_t>(type)];
  if (!kind.make) kind.make = make;
  if (kind.make != make) throw std::logic_error("A kind of the map's pool is used for two classes");
  void* place = nullptr;
  if (kind.idle.empty()) {
    place = ::operator new(size);
  } else {
    store->all.erase(kind.idle.front());
    place = Store::End(kind.idle.front());
    kind.idle.pop_front();
  }
  try {
    MapObjPoolClass* object = make(place);
    object->place = place;
    store->all.insert(object);
    return object;
  } catch (const std::exception& exception) {
    ::operator delete(place);
    Engine::LogError(std::string("GetMapObjRender Exception") + exception.what());
    return nullptr;
  }
}

void MapObjPool::RecycleMapObj(MapObjPoolClass* t, MapObjPoolType type) {
  Store::Kind& kind = store->kinds[static_cast<uint8_t>(type)];
  if (!t || !t->place || t->isIdle || !kind.make) return;
  t->isIdle = true;
  t->ForgetReferences();
  kind.idle.push_back(t);
}

int32_t MapObjPool::IdleCount(MapObjPoolType type) {
  return static_cast<int32_t>(store->kinds[static_cast<uint8_t>(type)].idle.size());
}

int32_t MapObjPool::UsedCount() {
  size_t count = store->all.size();
  for (const auto& kind : store->kinds) count -= kind.idle.size();
  return static_cast<int32_t>(count);
}

}  // namespace HotFix_Project
