// The bars over things on the map: those that are not in use wait here.
#include "engine/base/Global.h"
#include "engine/base/Idle.h"
#include "engine/scene/Object.h"
#include "map/bars/MapBars.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapResController.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Bars of one kind that wait for the next thing to hang over.
template <class Window>
class BarPool {
 public:
  // Path and name are kept as bare pointers, so they must outlive the pool, as string literals do.
  BarPool(const char* path, const char* anchorName, int32_t prefill)
      : path(path), anchorName(anchorName), prefill(prefill) {}

  // Clearing first keeps repeated calls from adding up: afterwards at most prefill bars wait. Bars
  // that are in use are not touched.
  void Preload() {
    Clear();
    for (int32_t i = 0; i < prefill; i++)
      if (std::shared_ptr<Window> bar = Create()) waiting.Put(std::move(bar));
  }
  // The prefill is no upper limit, as a new bar is made when none waits. Create and GiveBack both
  // switch the object off and Take does not switch it on, so that is left to the caller. The
  // result is null when no object can be had for the path.
  std::shared_ptr<Window> Take() {
    std::shared_ptr<Window> bar = waiting.Take(&Window::go);
    return bar ? bar : Create();
  }
  // A bar that has lost its object is dropped instead of kept. The look into the waiting ones
  // matters when a bar is given back twice: it would otherwise wait twice and be handed to two
  // users.
  void GiveBack(std::shared_ptr<Window> bar) {
    if (!bar || !bar->go) return;
    bar->go->SetActive(false);
    if (!waiting.Has(bar)) waiting.Put(std::move(bar));
  }
  // Reaches the waiting bars alone; one still in use can be given back later and waits again. The
  // object goes back under the path it was got with, and both it and the anchor are read before
  // Dispose.
  void Clear() {
    for (const std::shared_ptr<Window>& bar : waiting.TakeAll()) {
      MapObjResPool::RecycleMapGameObj(bar->go, path);
      Destroy(bar->Anchor());
      bar->Dispose();
    }
  }

 private:
  // Makes two objects for a bar: its window below the info container, and an empty anchor below
  // the follow root, which the bar is set to follow. Without a window object it ends before the
  // anchor is made, so none is left behind.
  std::shared_ptr<Window> Create() const {
    Object* go = MapObjResPool::GetMapGameObj(path);
    if (!go) return nullptr;
    auto bar = std::make_shared<Window>();
    bar->InitShow(go);
    Object* container = HUDRoot::Get().infoContainer;
    go->SetParent(container, false);
    go->SetActive(false);
    Object& anchor = Object::Create(anchorName, &MapResController::MapUIFollowContainerRoot());
    bar->SetFollow(&anchor, container);
    return bar;
  }

  const char* const path;
  const char* const anchorName;
  const int32_t prefill;
  Idle<std::shared_ptr<Window>> waiting;
};

// The last number of each pool is how many bars Preload makes ready, so six for lands and one for
// the fog.
struct Bars {
  BarPool<MapLandBarWindow> landBars{"Res/Prefabs/UI/MapCore/Component/MapLandBarWindow.prefab",
                                     "LandBarFollowContainer", 6};
  BarPool<MapSoldierBarWindow> soldierBars{"Res/Prefabs/UI/MapCore/Component/MapSoldierBarWindow.prefab",
                                           "SoldierBarFollowContainer", 10};
  BarPool<MapResBarWindow> resBars{"Res/Prefabs/UI/MapCore/Component/MapResBarWindow.prefab",
                                   "ResBarFollowContainer", 10};
  BarPool<MapFogUnlockWindow> fogUnlockBars{"Res/Prefabs/UI/MapCore/Component/MapFogUnlockWindow.prefab",
                                            "FogUnlockFollowContainer", 1};
  BarPool<MapCityBaseInfoWindow> cityBars{"Res/Prefabs/UI/MapCore/Component/MapCityBaseInfoWindow.prefab",
                                          "CityBaseInfoFollowContainer", 10};
  BarPool<MapArmyInfoWindow> armyBars{"Res/Prefabs/UI/MapCore/Component/MapArmyInfoWindow.prefab",
                                      "ArmyInfoFollowContainer", 10};
};
constinit Global<Bars> bars;

}  // namespace

// Each kind of bar has the same three ways in.
#define BAR_POOL(pool, Window, preload, take, giveBack)                          \
  void MapResController::preload() { bars->pool.Preload(); }                     \
  std::shared_ptr<Window> MapResController::take() { return bars->pool.Take(); } \
  void MapResController::giveBack(std::shared_ptr<Window> window) { bars->pool.GiveBack(std::move(window)); }
// For the first line this gives PreloadUILandBar, which prepares six bars, GetLandBarWindow, which
// takes one, and RecycleLandInfoWindow, which gives it back. The pool's name must be a member of
// Bars.
BAR_POOL(landBars, MapLandBarWindow, PreloadUILandBar, GetLandBarWindow, RecycleLandInfoWindow)
BAR_POOL(soldierBars, MapSoldierBarWindow, PreloadUISoldierBar, GetSoldierBarWindow, RecycleSoldierInfoWindow)
BAR_POOL(resBars, MapResBarWindow, PreloadUIResBar, GetResBarWindow, RecycleResBarWindow)
BAR_POOL(fogUnlockBars, MapFogUnlockWindow, PreloadUIFogUnlockWindow, GetFogUnlockBarWindow,
         RecycleFogUnlockWindow)
BAR_POOL(cityBars, MapCityBaseInfoWindow, PreloadUICityInfo, GetCityInfoWindow, RecycleCityInfoWindow)
BAR_POOL(armyBars, MapArmyInfoWindow, PreloadUIArmyInfo, GetArmyInfoWindow, RecycleArmyInfoWindow)
#undef BAR_POOL

void MapResController::ClearBars() {
  // The pools differ in type, so they are unfolded as arguments instead of looped over. A new pool
  // must be named in the call below to be cleared.
  auto clear = [](auto&... pools) { (pools.Clear(), ...); };
  clear(bars->landBars, bars->soldierBars, bars->resBars, bars->fogUnlockBars, bars->cityBars,
        bars->armyBars);
}

}  // namespace HotFix_Project
