// What was given back waits here, under the path by which it was loaded, for the next load of that path. What
// nobody takes for 30 seconds is let go, at most one thing every 5 seconds.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Code/Framework/core/Names.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "engine/scene/Object.h"

namespace Engine {
class Object;
}

namespace Frame {

class PoolManager;

struct PoolConst {
  static constexpr int32_t POOL_ITEM_LIFE_TIME = 30;           // seconds
  static constexpr int32_t POOL_IMTE_MAX_EXIST_DISTANCE = 50;  // over the ground
  static constexpr float POOL_ITEM_UPDATE_INTERVAL_TIME = 5;   // seconds
};

// One thing that waits, and the rule by which it is kept.
class PoolItemBase {
 public:
  std::string Path;
  Engine::Ref<Engine::Referable> Obj;  // a scene object or an asset
  bool isInstance = true;              // a copy in the scene; otherwise the shared thing itself
  std::function<void()> DestoryAction;

  virtual ~PoolItemBase() = default;
  // It has just come back.
  virtual void InitPoolItemInfo(const PoolManager& pool) = 0;
  virtual bool IsOver(const PoolManager& pool) const = 0;
};

class TimePoolItem : public PoolItemBase {
 public:
  void InitPoolItemInfo(const PoolManager& pool) override;
  bool IsOver(const PoolManager& pool) const override;

 private:
  double recycleTime = 0;
};

// Kept while the pool's target is near the place where it was given back.
class DistancePoolItem : public PoolItemBase {
 public:
  void InitPoolItemInfo(const PoolManager& pool) override;
  bool IsOver(const PoolManager& pool) const override;

 private:
  Engine::Vector3 place{0};
};

class PoolManager {
 public:
  // The test tells whether a thing is of the kind that is asked for.
  using Test = bool (*)(const Engine::Referable& thing);
  struct Taken {
    Engine::Referable* thing = nullptr;  // none when nothing fits
    bool isInstance = false;
  };
  // The one that waits longest leaves the pool, switched on.
  Taken GetFreePoolItem(const std::string& path, Test fits);

  // An instance is switched off and kept out of sight, and its timers, tweens and routines end. The action
  // runs when the pool lets go of the thing. What waits already only begins to wait anew.
  void RecycleItem(const std::string& path, Engine::Referable* thing, bool isInstance,
                   std::function<void()> action = nullptr);
  void AddPoolItem(std::unique_ptr<PoolItemBase> item);

  void Update();  // the root calls it in every frame
  void UnloadAllFree();

  void UpdateTarget(Engine::Object* object);
  Engine::Object* Target() const { return target; }

 private:
  using Items = std::vector<std::unique_ptr<PoolItemBase>>;
  void Hide(PoolItemBase& item);
  static void Unload(std::unique_ptr<PoolItemBase> item);

  Engine::OrderedMap<std::string, Items> items;
  double lastUpdateTime = 0;
  Engine::Ref<Engine::Object> target;
};

}  // namespace Frame
