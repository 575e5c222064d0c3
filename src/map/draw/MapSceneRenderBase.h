// What shows a record of the map: it takes scene objects for the record and gives them back, and itself too,
// when the record leaves the map. A class derived from it has
//
//   void Init(MapLandNodeData& land);   // builds everything anew: most renders come from the pool
//   void OnDispose() override;          // ends with MapObjPool::RecycleMapObj(this, its kind)
//
// and stands in a RenderTable of its controller.
#pragma once

#include "engine/base/Math.h"
#include "map/draw/MapObjPool.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class IMapTileData;

class MapSceneRenderBase : public MapObjPoolClass {
 public:
  virtual void OnDispose() = 0;
  // For the developer's switches; most renders have one object to switch.
  virtual void SwitchShowState() {}
};

// One that stands for a single tile.
class MapSceneTileRender : public MapSceneRenderBase {
 public:
  virtual Engine::Object* TileRenderGo() const { return nullptr; }
  virtual IMapTileData* TileData() const { return nullptr; }
  void SwitchShowState() override;  // of that object
};

}  // namespace HotFix_Project
