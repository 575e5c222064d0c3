/*
 * Surrounds each city with houses in rings and finds them again by city and tile. The controller
 * keeps a group for each city id, and the group keeps its houses by tile index. A group listens to
 * its city's data, and a new level clears its houses and builds them anew. Requests for a single
 * house go from city to group to tile and end quietly where one of them is missing.
 */
#include "map/draw/MapSceneCityBuildingScopeController.h"

#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapSceneCityTileRender.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

void MapSceneCityScopeBuildingRender::Init(MapCityData& city) {
  _data = &city;
  // OnDispose has to take this back with the same object and method: the group returns to a pool,
  // and could otherwise serve another city while still hearing this one.
  city.OnFieldChanged.Add({this, &MapSceneCityScopeBuildingRender::OnFieldChanged});
  Render();
}

void MapSceneCityScopeBuildingRender::Render() {
  auto [modelId, outside] = MapCityUtils::GetCityModel(_data->X, _data->Y, _data->Level());
  const MetaCityModel* model = MetaCityModel::Get(modelId);
  if (!model) {
    return Debug::LogError("GetCityModel faild cityModelId = {3},cityLv={0},cityX={1},cityY={2}",
                           _data->Level(), _data->X, _data->Y, modelId);
  }
  // The core of a city of size 3, 5 or 7 has so many rings; then come the houses outside.
  std::vector<std::vector<int32_t>> rings{model->round1Model, model->round2Model, model->round3Model};
  // Whole-number division makes size 1 into no ring and size 4 into one. The clamp keeps larger
  // sizes to the three lists there are.
  rings.resize(std::clamp((model->size - 1) / 2, 0, 3));
  std::vector<int32_t> edge = model->edgeModel;
  // Around a single hall the list begins anew where it ends too soon.
  for (size_t i = 0; rings.empty() && !edge.empty() && edge.size() < 8; i++) edge.push_back(edge[i]);
  if (outside > 0) rings.push_back(std::move(edge));
  // Grows by one with each list: a core of one ring and the houses outside give 2 + 2 = 4.
  int32_t lastRing = 2 + static_cast<int32_t>(rings.size());
  MapCityUtils::CreateBuildingByRound(
      _data->X, _data->Y, 2, lastRing, 3, rings, outside,
      [this](int32_t model, int32_t x, int32_t y) { CreateBuilding(model, x, y); });
}

void MapSceneCityScopeBuildingRender::CreateBuilding(int32_t modelId, int32_t x, int32_t y) {
  MapSceneCityBuildingParam house{_data, {x, y}, MapCityResType::Building, modelId};
  // The key is made from the tile as in Find, so both have to use the same conversion.
  buildings.Add(MapUtils::GetIndexFromGrid(x, y), house, [] {
    return MapObjPool::GetMapObj<MapSceneCityBuildingRender>(MapObjPoolType::CityBuildingRender);
  });
}

void MapSceneCityScopeBuildingRender::OnFieldChanged(std::string_view field) {
  if (field != MapCityDataField::LEVEL) return;
  // The old houses go first, because the new ones are added under the same tile indexes.
  buildings.Dispose();
  Render();
}

MapSceneCityBuildingRender* MapSceneCityScopeBuildingRender::Find(int32_t x, int32_t y) const {
  return buildings.Find(MapUtils::GetIndexFromGrid(x, y));
}

void MapSceneCityScopeBuildingRender::OnDispose() {
  // There is no data if Init never ran.
  if (_data) _data->OnFieldChanged.Remove({this, &MapSceneCityScopeBuildingRender::OnFieldChanged});
  buildings.Dispose();
  // Comes last, since from here on the pool may hand this object out again. The pool type must be
  // the one that Add takes it from.
  MapObjPool::RecycleMapObj(this, MapObjPoolType::CityRenderGroup);
}

void MapSceneCityBuildingScopeController::Add(MapCityData* data) {
  if (!data) return;
  renders.Add(data->Id, *data, [] {
    return MapObjPool::GetMapObj<MapSceneCityScopeBuildingRender>(MapObjPoolType::CityRenderGroup);
  });
}

MapSceneCityBuildingRender* MapSceneCityBuildingScopeController::FindBuilding(const MapCityData* city,
                                                                              int32_t x, int32_t y) const {
  // Only the city's id is used for the search, so a city that was never added simply has no group.
  const MapSceneCityScopeBuildingRender* render = city ? renders.Find(city->Id) : nullptr;
  return render ? render->Find(x, y) : nullptr;
}

void MapSceneCityBuildingScopeController::UpdateCityBuildingFadeByEevent(const MapCityData* city, int32_t x,
                                                                         int32_t y, bool remove) {
  if (auto* house = FindBuilding(city, x, y)) house->RefreshStateByEvent(remove);
}

void MapSceneCityBuildingScopeController::UpdateCityBuildingState(const MapCityData* cityData,
                                                                  const MapLandNodeData& landData) {
  if (auto* house = FindBuilding(cityData, landData.x, landData.y)) house->SpawnEffect();
}

}  // namespace HotFix_Project
