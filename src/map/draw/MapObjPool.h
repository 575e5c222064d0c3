// The map makes and drops small things all the time: renders, records, pending actions, soldiers. They wait
// here by their kind, and the one that waits longest is the next to be used.
//
//   auto* soldier = MapObjPool::GetMapObj<PlayerSoldier>(MapObjPoolType::PlayerSoldier);
//   MapObjPool::RecycleMapObj(soldier, MapObjPoolType::PlayerSoldier);
//
// A loan begins with a new object in the old place. It ends when the object is given back: all references to
// it read as none, and its timers, tweens and routines end. So hold a Ref to what comes from here, never a
// plain pointer. The object's own code may run on to its end after that.
#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/base/Global.h"
#include "engine/base/Ref.h"

namespace HotFix_Project {

// Each kind is used for one class.
enum class MapObjPoolType : uint8_t {
  PlayerCityRender = 1,
  NPCCityRender = 2,
  EventsRender = 3,
  CityBuildingRender = 5,
  CityGroundRender = 6,
  CityRenderGroup = 7,
  TerritoryRender = 8,
  ResPointRender = 9,

  CityData = 20,
  LandData = 21,
  EventData = 22,
  ArmyData = 23,

  AddCityAction = 40,
  DelCityAction = 41,
  AddLandAction = 42,
  DelLandAction = 43,
  AddEventAction = 44,
  DelEventAction = 45,
  AddCityScopeAction = 46,
  DelCityScopeAction = 47,
  AddFogBlockAction = 48,
  DelFogBlockAction = 49,
  AddResPointAction = 50,

  PlayerSoldier = 60,
  NPCSoldier = 61,
  NPCLand = 62,
};

// What the pool keeps. It may also be made without the pool.
class MapObjPoolClass : public Engine::Referable {
 private:
  friend class MapObjPool;
  void* place = nullptr;  // in the pool, or none
  bool isIdle = false;
};

class MapObjPool {
 public:
  // None, and an error line, when making it fails.
  template <class T>
  static T* GetMapObj(MapObjPoolType type) {
    static_assert(alignof(T) <= __STDCPP_DEFAULT_NEW_ALIGNMENT__);
    return static_cast<T*>(
        Get(type, sizeof(T), [](void* place) -> MapObjPoolClass* { return new (place) T; }));
  }
  // What the pool did not make it leaves alone.
  static void RecycleMapObj(MapObjPoolClass* t, MapObjPoolType type);
  template <class T>
  static void PreloadMapObj(MapObjPoolType type) {
    RecycleMapObj(GetMapObj<T>(type), type);
  }

  static int32_t IdleCount(MapObjPoolType type);
  static int32_t UsedCount();  // of all kinds

 private:
  struct Store;
  static constinit Engine::Global<Store> store;
  using Make = MapObjPoolClass* (*)(void* place);
  static MapObjPoolClass* Get(MapObjPoolType type, size_t size, Make make);
};

}  // namespace HotFix_Project
