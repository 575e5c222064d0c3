/*
 * Holds things given back until a load takes them or their time is over. RecycleItem hides a thing
 * and files it under its path, GetFreePoolItem takes it out again, and Update lets go of what has
 * waited too long, by way of Unload. Each item judges by its own rule when it is over, and that
 * rule starts anew whenever the thing comes back.
 */
#include "Code/Framework/resources/PoolManager.h"

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/FrameContainers.h"
#include "Code/Framework/resources/AssetManager.h"
#include "engine/base/Clock.h"
#include "engine/scene/Object.h"
#include "engine/scene/Owners.h"

namespace Frame {

using Engine::Object;
using Engine::Vector3;

namespace {

// Null for an asset and for an object that is gone, so callers must test it.
Object* SceneObjectOf(const PoolItemBase& item) { return dynamic_cast<Object*>(item.Obj.Get()); }

Vector3 OnGround(const Object& object) {
  Vector3 place = object.Position();
  return {place.x, 0, place.z};
}

}  // namespace

void TimePoolItem::InitPoolItemInfo(const PoolManager&) { recycleTime = Engine::Time().RealTime(); }
bool TimePoolItem::IsOver(const PoolManager&) const {
  // Given back at second 100, it is over from second 130 on.
  return Engine::Time().RealTime() - recycleTime >= PoolConst::POOL_ITEM_LIFE_TIME;
}

void DistancePoolItem::InitPoolItemInfo(const PoolManager&) {
  if (Object* object = SceneObjectOf(*this)) place = OnGround(*object);
}
bool DistancePoolItem::IsOver(const PoolManager& pool) const {
  // Without a target it is over at once. Height does not count, as both places lie on the ground.
  return !pool.Target() ||
         glm::distance(OnGround(*pool.Target()), place) > PoolConst::POOL_IMTE_MAX_EXIST_DISTANCE;
}

PoolManager::Taken PoolManager::GetFreePoolItem(const std::string& path, Test fits) {
  Items* waiting = items.Find(path);
  if (!waiting) return {};
  for (size_t i = 0; i < waiting->size();) {
    PoolItemBase& item = *(*waiting)[i];
    // An item whose thing is gone passes this test, so that it is removed below. After an erase
    // the next item moves to i, which is why i grows only here.
    if (item.Obj && !fits(*item.Obj)) {
      i++;
      continue;
    }
    auto leaving = std::move((*waiting)[i]);
    waiting->erase(waiting->begin() + i);
    if (!leaving->Obj) {
      Unload(std::move(leaving));
      continue;
    }
    if (Object* object = SceneObjectOf(*leaving); object && leaving->isInstance) object->SetActive(true);
    // The item ends here without its DestoryAction or AssetManager::Unload; both are only for
    // things the pool lets go.
    return {leaving->Obj, leaving->isInstance};
  }
  return {};
}

void PoolManager::RecycleItem(const std::string& path, Engine::Referable* thing, bool isInstance,
                              std::function<void()> action) {
  if (path.empty() || !thing) return;
  for (auto& item : items[path]) {
    // The same thing given back twice must not be listed twice, or two loads could get it. The
    // first item keeps its own action.
    if (item->Obj != thing) continue;
    item->InitPoolItemInfo(*this);
    return Hide(*item);
  }
  auto item = std::make_unique<TimePoolItem>();
  item->Path = path;
  item->Obj = thing;
  item->isInstance = isInstance;
  item->DestoryAction = std::move(action);
  Hide(*item);
  AddPoolItem(std::move(item));
}

void PoolManager::AddPoolItem(std::unique_ptr<PoolItemBase> item) {
  if (!item) return;
  item->InitPoolItemInfo(*this);
  items[item->Path].push_back(std::move(item));
}

void PoolManager::Hide(PoolItemBase& item) {
  Object* object = SceneObjectOf(item);
  if (!object || !item.isInstance) return;
  Engine::EndTimedWork(*object);
  object->SetParent(Entrance::container->poolContainer);
  object->SetActive(false);
}

void PoolManager::Unload(std::unique_ptr<PoolItemBase> item) {
  // Only a copy is destroyed; a shared thing is just given back to AssetManager under its path.
  if (item->isInstance) Engine::Destroy(SceneObjectOf(*item));
  if (item->DestoryAction) item->DestoryAction();
  Res::AssetManager::Unload(item->Path);
}

void PoolManager::Update() {
  if (Entrance::realtimeSinceStartup - lastUpdateTime < PoolConst::POOL_ITEM_UPDATE_INTERVAL_TIME) return;
  lastUpdateTime = Engine::Time().RealTime();
  for (auto& [path, waiting] : items) {
    auto over = std::find_if(waiting.begin(), waiting.end(),
                             [&](const auto& item) { return !item->Obj || item->IsOver(*this); });
    if (over == waiting.end()) continue;
    auto leaving = std::move(*over);
    waiting.erase(over);
    // Returning here keeps it to one thing a round, and the loop does not go on over a map that
    // the action may have changed.
    return Unload(std::move(leaving));
  }
}

void PoolManager::UnloadAllFree() {
  // The map is emptied first, so what an action gives back meanwhile lands in the new map and
  // stays.
  for (auto& [path, waiting] : std::exchange(items, {}))
    for (auto& item : waiting) Unload(std::move(item));
}

void PoolManager::UpdateTarget(Object* object) {
  // Null is ignored, and the former target stays.
  if (object) target = object;
}

}  // namespace Frame
