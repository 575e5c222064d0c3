// One building of a city, on its tile: the hall, the ground plate, or a house around them.
#pragma once

#include "map/data/MapCityData.h"
#include "map/data/MapNodeData.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapSceneRenderBase.h"

namespace HotFix_Project {

struct MapSceneCityBuildingParam {
  Engine::Ref<MapCityData> cityData;
  Engine::Vector2Int tileGridPos{0};
  MapCityResType cityResType{};
  int32_t metaModelId = 0;  // of the table Model
};

class MapSceneCityTileRender : public MapSceneTileRender {
 public:
  void Init(const MapSceneCityBuildingParam& building);
  void RefreshModel(int32_t newMetaModelId);
  void OnDispose() override;

  Engine::Object* TileRenderGo() const override { return _tileRenderGo; }
  IMapTileData* TileData() const override { return LandData(); }
  int32_t MetaModelId() const { return param.metaModelId; }

 protected:
  virtual void RenderBuilding();
  MapLandNodeData* LandData() const;  // on which it stands, or none

  MapSceneCityBuildingParam param;

 private:
  Engine::Ref<Engine::Object> _tileRenderGo;
  std::string _tileResPath;
};

class MapSceneCityGroundRender : public MapSceneCityTileRender {
 public:
  void OnDispose() override;
};

// Shows also what happens to it: an event on its tile tints it, and it smokes while an enemy holds the land
// below a building of the player.
class MapSceneCityBuildingRender : public MapSceneCityTileRender {
 public:
  void OnDispose() override;

  void SetColor(Engine::Color color);
  void SpawnEffect();  // looks anew at whose the land is
  void RefreshStateByEvent(bool remove);

 protected:
  void RenderBuilding() override;

 private:
  void RemoveEffect();
  Engine::Ref<Engine::Object> effectPrefab;
};

}  // namespace HotFix_Project
