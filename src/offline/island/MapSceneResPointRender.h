// A cave, a village or a gold mine on the island. Once its land is the player's it gathers gold, second by
// second up to a limit; a bar over it says when there is some to fetch.
#pragma once

#include <memory>

#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/draw/MapResTypeCom.h"
#include "map/draw/MapSceneRenderBase.h"

namespace Engine {
class Animation;
}
namespace Game::Meta {
struct MetaIslandResource;
}

namespace HotFix_Project {

class MapLandNodeData;
class MapResBarWindow;
namespace VQD {
class NpcLand;
}

struct MapResPointData {
  int32_t index = 0;  // of its land
  MapResType type = MapResType::Village;
  Engine::Ref<Engine::Object> render;  // what stands there; the island's
};

class MapSceneResPointRender : public MapSceneTileRender {
 public:
  void Init(const MapResPointData& record);
  void OnDispose() override;

  void UnLock(VQD::NpcLand& npcLand);  // its land is the player's now
  bool OnClick();                      // whether the bar was there, so that the gold was asked for
  bool TryCollect();                   // false when there was nothing to fetch
  void Gather(int64_t seconds);        // that the player was away
  void UpdateResPointTime();           // into the save's record, without writing it
  int64_t CalcResOutput() const;

  MapResType ResType() const { return _data.type; }
  bool IsUnlock() const;
  const Game::Meta::MetaIslandResource* ResMeta() const { return _resMeta; }
  Engine::Object* TileRenderGo() const override { return _data.render; }
  IMapTileData* TileData() const override;

 private:
  void ResOutput();
  void OnSecond();

  MapResPointData _data;
  Engine::Ref<MapLandNodeData> _landData;
  std::shared_ptr<MapResBarWindow> _resBar;
  Engine::Ref<Engine::Animation> _anim;
  const Game::Meta::MetaIslandResource* _resMeta = nullptr;
  int32_t showCollectBtnTime = 0;
  Engine::TimerHandle timerHandle;
  int64_t curAccumulativeTime = 0;  // seconds whose gold was not fetched yet
  bool isOutputMax = false;
  double preRefreshTime = 0;
};

}  // namespace HotFix_Project
