// Shows the cities of a map that a server feeds: each with its hall on its ground, and a bar over it.
#pragma once

#include <memory>

#include "map/data/IMapController.h"
#include "map/data/MapCityData.h"
#include "map/draw/RenderTable.h"

namespace HotFix_Project {

class MapCityBaseInfoWindow;
class MapSceneCityTileRender;

class MapSceneCityRender : public MapSceneRenderBase {
 public:
  void Init(MapCityData& city);
  void OnDispose() override;
  void SwitchShowState() override;
  MapCityBaseInfoWindow* InfoBar() const { return _uiMapCityBaseInfo.get(); }

 private:
  void RenderMainBuilding();
  void RenderMainGround();
  void RenderUIInfo();
  void OnFieldChanged(std::string_view field);

  Engine::Ref<MapCityData> _data;
  Engine::Ref<MapSceneCityTileRender> _mainTileRender, _mainGroundRender;
  std::shared_ptr<MapCityBaseInfoWindow> _uiMapCityBaseInfo;
};

class MapScenePlayerCityRender : public MapSceneCityRender {
 public:
  void OnDispose() override;
};

class MapSceneNPCCityRender : public MapSceneCityRender {
 public:
  void OnDispose() override;
};

class MapSceneCityController : public IMapController {
 public:
  void Add(MapCityData* data);
  void Del(const std::string& cityId) { renders.Del(cityId); }
  void SwitchShowState() { renders.SwitchShowState(); }
  void Dispose() override { renders.Dispose(); }

  // The bar over a city that is shown, or none.
  MapCityBaseInfoWindow* GetRender(const MapCityData* city) const;
  MapCityBaseInfoWindow* GetMainRender() const;
  void RefreshRelations();  // when friends may have become enemies
  int32_t Count() const { return renders.Count(); }

 private:
  RenderTable<std::string, MapSceneCityRender> renders;
};

}  // namespace HotFix_Project
