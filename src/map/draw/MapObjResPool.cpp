/*
 * Keeps scene objects for reuse, with one queue of waiting objects for each template path.
 * Preloading loads an object and parks it; taking one unparks it, or loads another when none
 * waits; giving one back parks it again, but only while its path has an entry, else it is
 * unloaded. An object waits exactly while the container is its parent, so parking and taking both
 * have to change the parent.
 */
#include "map/draw/MapObjResPool.h"

#include <unordered_map>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/base/Global.h"
#include "engine/base/Idle.h"
#include "engine/scene/Object.h"
#include "engine/scene/Owners.h"

namespace HotFix_Project {

namespace {

using Engine::Object;
using Engine::Ref;
using Waiting = Engine::Idle<Ref<Object>>;

struct Store {
  std::unordered_map<std::string, Waiting> waiting;  // by path
  Ref<Object> container;
};
constinit Engine::Global<Store> store;

void Park(Object& object, Waiting& waiting) {
  Engine::EndTimedWork(object);
  object.SetActive(false);
  object.SetParent(&MapObjResPool::Container(), false);
  waiting.Put(&object);
}

}  // namespace

Object& MapObjResPool::Container() {
  if (!store->container) store->container = &Object::Create("MapPoolContainer");
  return *store->container;
}

void MapObjResPool::PreloadMapGameObj(const std::string& path) {
  if (Object* loaded = ResourcesManager::LoadSceneObject(path, true)) {
    Park(*loaded, store->waiting[path]);
  } else {
    Debug::LogError("PreloadMapGameObj error by path ={0}", path);
  }
}

Object* MapObjResPool::GetMapGameObj(const std::string& path) {
  auto isThere = [](const Ref<Object>& object) { return !object->IsBeingDestroyed(); };
  // Indexing makes an entry for the path even when nothing waits there. That entry is what lets
  // RecycleMapGameObj park the object later instead of unloading it.
  if (Ref<Object> oldest = store->waiting[path].Take(isThere)) {
    oldest->SetParent(nullptr, false);  // only what waits is in the container
    return oldest;
  }
  Object* loaded = ResourcesManager::LoadSceneObject(path, true);
  if (!loaded) Debug::LogError("GetMapGameObj error by path ={0}", path);
  return loaded;
}

void MapObjResPool::RecycleMapGameObj(Object* go, const std::string& path) {
  if (!go || go->IsBeingDestroyed()) return;
  auto found = store->waiting.find(path);
  if (found == store->waiting.end()) return ResourcesManager::Unload(path, go, true);
  if (go->Parent() != store->container) Park(*go, found->second);  // else it waits already
}

int32_t MapObjResPool::IdleCount(const std::string& path) {
  auto found = store->waiting.find(path);
  return found == store->waiting.end() ? 0 : static_cast<int32_t>(found->second.Count());
}

void MapObjResPool::Unload(const std::string& path) {
  // The entry goes together with its objects, so one still in use is unloaded when it comes back,
  // unless its path has been asked for again meanwhile.
  auto taken = store->waiting.extract(path);
  if (!taken) return;
  while (Ref<Object> object = taken.mapped().Take()) ResourcesManager::Unload(path, object, true);
}

void MapObjResPool::Dispose() {
  while (!store->waiting.empty()) Unload(std::string(store->waiting.begin()->first));
  // The queues have to be emptied before this, since what waits in them are children of the
  // container.
  Engine::Destroy(store->container);
  store->container = nullptr;
}

}  // namespace HotFix_Project
