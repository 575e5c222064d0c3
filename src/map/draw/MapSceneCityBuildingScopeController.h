// The houses around a city's hall. They stand in rings: those of its core, and outside of them as many as its
// level adds.
#pragma once

#include "map/data/IMapController.h"
#include "map/draw/MapSceneCityTileRender.h"
#include "map/draw/RenderTable.h"

namespace HotFix_Project {

class MapLandNodeData;

class MapSceneCityScopeBuildingRender : public MapSceneRenderBase {
 public:
  void Init(MapCityData& city);
  void OnDispose() override;
  void SwitchShowState() override { buildings.SwitchShowState(); }

  MapSceneCityBuildingRender* Find(int32_t x, int32_t y) const;  // on that tile, or none
  int32_t Count() const { return buildings.Count(); }

 private:
  void Render();
  void CreateBuilding(int32_t modelId, int32_t x, int32_t y);
  void OnFieldChanged(std::string_view field);

  Engine::Ref<MapCityData> _data;
  RenderTable<int32_t, MapSceneCityBuildingRender> buildings;  // by tile index
};

class MapSceneCityBuildingScopeController : public IMapController {
 public:
  void Add(MapCityData* data);
  void Del(const std::string& cityId) { renders.Del(cityId); }
  void SwitchShowState() { renders.SwitchShowState(); }
  void Dispose() override { renders.Dispose(); }

  // These ignore tiles without a house.
  void UpdateCityBuildingFadeByEevent(const MapCityData* city, int32_t x, int32_t y, bool remove);
  void UpdateCityBuildingState(const MapCityData* cityData, const MapLandNodeData& landData);
  const MapSceneCityScopeBuildingRender* Find(const std::string& cityId) const {
    return renders.Find(cityId);
  }

 private:
  MapSceneCityBuildingRender* FindBuilding(const MapCityData* city, int32_t x, int32_t y) const;
  RenderTable<std::string, MapSceneCityScopeBuildingRender> renders;
};

}  // namespace HotFix_Project
