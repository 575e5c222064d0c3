/*
 * Keeps dropped objects by kind and builds new ones in their memory. RecycleMapObj marks an object
 * idle and cuts its references, but does not destroy it; its destructor runs when Get takes it
 * again or the store ends. The set all holds the objects made here, idle or lent, and is what the
 * store frees at its end.
 */
#include "map/draw/MapObjPool.h"

#include <array>
#include <string>
#include <unordered_set>

#include "engine/base/Global.h"
#include "engine/base/Idle.h"
#include "engine/base/Log.h"

namespace HotFix_Project {

struct MapObjPool::Store {
  struct Kind {
    Make make = nullptr;  // none until the kind is asked for
    Engine::Idle<MapObjPoolClass*> idle;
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
  // An old place is as large as the kind's first class needed, and size is not compared again, so
  // a larger class would overrun it.
  if (kind.make != make) throw std::logic_error("A kind of the map's pool is used for two classes");
  void* place = nullptr;
  if (MapObjPoolClass* oldest = kind.idle.Take()) {
    // Leaves the set first: should make throw, the place is freed below, and the store must not
    // free it again.
    store->all.erase(oldest);
    place = Store::End(oldest);
  } else {
    place = ::operator new(size);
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
  // An object put among the idle twice would be lent to two users.
  if (!t || !t->place || t->isIdle || !kind.make) return;
  t->isIdle = true;
  t->ForgetReferences();
  kind.idle.Put(t);
}

int32_t MapObjPool::IdleCount(MapObjPoolType type) {
  return static_cast<int32_t>(store->kinds[static_cast<uint8_t>(type)].idle.Count());
}

int32_t MapObjPool::UsedCount() {
  size_t count = store->all.size();
  for (const auto& kind : store->kinds) count -= kind.idle.Count();
  return static_cast<int32_t>(count);
}

}  // namespace HotFix_Project
