// Shows whose a land is: a block on the ground with a border where the territory ends.
#pragma once

#include "engine/base/Event.h"
#include "map/draw/GenerateBlockTool.h"
#include "map/draw/RenderTable.h"
#include "map/flow/IMapController.h"

namespace Engine {
class Animation;
class MeshRenderer;
}  // namespace Engine

namespace HotFix_Project {

class MapLandNodeData;

class MapSceneTerritoryRender : public MapSceneTileRender {
 public:
  void Init(MapLandNodeData& land);
  void OnDispose() override;

  void RefreshRelation();               // the land has another owner
  void RefreshConnection(int32_t dir);  // its neighbour has: it lies in that LandDirection as seen from there
  void RefreshRender(MapLandNodeData&);  // in the next frame
  void PlayClickAnim();

  Engine::Object* TileRenderGo() const override { return _renderGo; }
  IMapTileData* TileData() const override;
  const LandDirectionColor& DirectionColor() const { return directionColor; }

 private:
  void Render();
  void OnFieldChanged(const std::string& field);
  void ApplyColor();

  Engine::Ref<MapLandNodeData> _data;
  Engine::Ref<Engine::Object> _renderGo;
  LandDirectionColor directionColor;
  Engine::Color mainColor;
  MapNodeRelation curRelation{};
  Engine::Ref<Engine::Animation> _anim;
};

class MapSceneLandController : public IMapController {
 public:
  void Dispose() override { renders.Dispose(); }

  void Add(MapLandNodeData* data);
  void Del(const std::string& id) { renders.Del(id); }
  void Update(MapLandNodeData*) {}
  void SwitchShowState() { renders.SwitchShowState(); }
  // These ignore lands that are not shown.
  void TryRefreshLand(MapLandNodeData* land);
  void TryPlayClickLandAnim(MapLandNodeData* land);
  void TryRefreshLandConnection(IMapTileData* tile, int32_t dir);
  int32_t Count() const { return renders.Count(); }

 private:
  RenderTable<std::string, MapSceneTerritoryRender> renders;
};

}  // namespace HotFix_Project
