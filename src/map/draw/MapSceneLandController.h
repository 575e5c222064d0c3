// Shows whose a land is: a block on the ground with a border where the territory ends.
#pragma once

#include <string_view>

#include "map/data/IMapController.h"
#include "map/data/MapNodeData.h"
#include "map/draw/GenerateBlockTool.h"
#include "map/draw/RenderTable.h"

namespace Engine {
class Animation;
}

namespace HotFix_Project {

class LandBlock;
class MapSceneLandController;

class MapSceneTerritoryRender : public MapSceneTileRender {
 public:
  MapSceneLandController* controller = nullptr;  // has the renders of the neighbours

  void Init(MapLandNodeData& land);
  void OnDispose() override;

  void Recolor();          // anew; the neighbours' borders adapt to it
  void RefreshRelation();  // when the land belongs to another side now
  void RefreshConnection(
      int32_t dir);  // a neighbour changed; seen from there, this land lies in that direction
  void PlayClickAnim();

  Engine::Object* TileRenderGo() const override { return _renderGo; }
  IMapTileData* TileData() const override;

 private:
  void OnFieldChanged(std::string_view field);
  void ShowBorders();

  Engine::Ref<MapLandNodeData> _data;
  Engine::Ref<Engine::Object> _renderGo;
  Engine::Ref<LandBlock> _block;
  Engine::Ref<Engine::Animation> _anim;
  LandDirectionColor directionColor;
  MapNodeRelation curRelation = MapNodeRelation::NONE;
};

class MapSceneLandController : public IMapController {
 public:
  void Dispose() override { renders.Dispose(); }

  void Add(MapLandNodeData* data);
  void Del(const std::string& id);
  void SwitchShowState() { renders.SwitchShowState(); }
  // These ignore lands that are not shown.
  void TryRefreshLand(MapLandNodeData* land);
  void TryPlayClickLandAnim(MapLandNodeData* land);
  void TryRefreshLandConnection(const IMapTileData* tile, int32_t dir);
  void RefreshRelations();                      // when friends may have become enemies
  void RefreshAround(Engine::Vector2Int tile);  // the borders that its neighbours share with it

  int32_t Count() const { return renders.Count(); }

 private:
  RenderTable<std::string, MapSceneTerritoryRender> renders;
};

}  // namespace HotFix_Project
