/*
 * Draws a city out of three parts: the hall and the ground plate, both renders from the pool, and
 * an info bar over them. MapSceneCityController keeps the city renders by city id and has the
 * factory pick the class for a new one. Init subscribes to the city's OnFieldChanged and builds
 * the parts; the same three Render methods run again when the level changes. OnDispose
 * unsubscribes and gives the parts back, after which the derived class recycles the render itself.
 */
#include "map/draw/MapSceneCityController.h"

#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "engine/scene/Object.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapGroundController.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneCityTileRender.h"
#include "map/draw/MapSceneRenderFactory.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

namespace {

// The ground plate is that of the city's model; a city without one has the last one's.
int32_t GroundModelOf(const MapCityData& city) {
  int32_t model = MapCityUtils::GetCityModel(city.X, city.Y, city.Level()).id;
  const MetaCityModel* meta = MetaCityModel::Get(model);
  if (!meta) {
    Debug::LogError("MapSceneCityRender 2GetCityModel faild cityModelId = {3},cityLv={0},cityX={1},cityY={2}",
                    city.Level(), city.X, city.Y, model);
    meta = MetaCityModel::GetLast();
  }
  // 0 when even the last row is missing; RenderMainGround takes it as nothing to draw.
  return meta ? meta->chassis : 0;
}

}  // namespace

void MapSceneCityRender::Init(MapCityData& city) {
  _data = &city;
  city.OnFieldChanged.Add({this, &MapSceneCityRender::OnFieldChanged});
  RenderMainBuilding();
  RenderMainGround();
  RenderUIInfo();
}

namespace {

// Gives none when the factory has no render; the caller's reference then stays empty, and its next
// call tries again.
Engine::Ref<MapSceneCityTileRender> Build(MapCityData& city, MapCityResType type, int32_t model) {
  MapSceneCityTileRender* render = MapSceneRenderFactory::GetMapCityResRender(type);
  if (render) render->Init({&city, {city.X, city.Y}, type, model});
  return render;
}

}  // namespace

// Builds the hall at the first call and later swaps the model in the render that exists. A level
// without a MetaBuilding is logged and leaves the hall as it was.
void MapSceneCityRender::RenderMainBuilding() {
  const MetaBuilding* building = MetaBuilding::GetMetaBuildingByLevel(_data->Level());
  if (!building) return Debug::LogError("get metaBuilding error by citylevel ={0}", _data->Level());
  if (_mainTileRender) return _mainTileRender->RefreshModel(building->model);
  _mainTileRender = Build(*_data, MapCityResType::MainBuilding, building->model);
}

void MapSceneCityRender::RenderMainGround() {
  int32_t model = GroundModelOf(*_data);
  if (model <= 0) return;
  if (_mainGroundRender) return _mainGroundRender->RefreshModel(model);
  _mainGroundRender = Build(*_data, MapCityResType::Ground, model);
}

// The window is fetched once and kept, so later calls just fill it anew; if there was none, the
// next call asks again.
void MapSceneCityRender::RenderUIInfo() {
  if (!_uiMapCityBaseInfo) _uiMapCityBaseInfo = MapResController::GetCityInfoWindow();
  if (!_uiMapCityBaseInfo) return;
  _uiMapCityBaseInfo->SetData(_data.Get());
  _uiMapCityBaseInfo->go->SetActive(true);
  if (Engine::Object* anchor = _uiMapCityBaseInfo->Anchor())
    anchor->SetPosition(MapUtils::GridPosToWorldPos(_data->X, _data->Y, true));
}

// The alias shows in the bar alone, while the level picks the models of hall and ground too.
void MapSceneCityRender::OnFieldChanged(std::string_view field) {
  if (field == MapCityDataField::ALLIANCE_ALIAS) return RenderUIInfo();
  if (field != MapCityDataField::LEVEL) return;
  RenderMainBuilding();
  RenderMainGround();
  RenderUIInfo();
}

void MapSceneCityRender::SwitchShowState() {
  if (_mainTileRender) _mainTileRender->SwitchShowState();
  if (_mainGroundRender) _mainGroundRender->SwitchShowState();
}

void MapSceneCityRender::OnDispose() {
  // Comes first, so that a change of the city no longer reaches a render that is being given back.
  if (_data) _data->OnFieldChanged.Remove({this, &MapSceneCityRender::OnFieldChanged});
  if (_uiMapCityBaseInfo) MapResController::RecycleCityInfoWindow(std::move(_uiMapCityBaseInfo));
  if (_mainTileRender) _mainTileRender->OnDispose();
  if (_mainGroundRender) _mainGroundRender->OnDispose();
}

void MapScenePlayerCityRender::OnDispose() {
  // The pool may hand this object to another city, so the parts have to be gone before it is
  // recycled.
  MapSceneCityRender::OnDispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::PlayerCityRender);
}

void MapSceneNPCCityRender::OnDispose() {
  MapSceneCityRender::OnDispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::NPCCityRender);
}

void MapSceneCityController::Add(MapCityData* data) {
  if (!data) return;
  renders.Add(data->Id, *data, [&] { return MapSceneRenderFactory::GetMapCityRender(*data); });
  if (MapGroundController* ground = MapManager::Instance().groundCtrl) ground->Refresh({data->X, data->Y});
}

MapCityBaseInfoWindow* MapSceneCityController::GetRender(const MapCityData* city) const {
  const MapSceneCityRender* render = city ? renders.Find(city->Id) : nullptr;
  return render ? render->InfoBar() : nullptr;
}

void MapSceneCityController::RefreshRelations() {
  for (const auto& [id, render] : renders)
    if (MapCityBaseInfoWindow* bar = render ? render->InfoBar() : nullptr) bar->ShowRelation();
}

MapCityBaseInfoWindow* MapSceneCityController::GetMainRender() const {
  return GetRender(GameData::Instance().MapSceneData->MainCityData);
}

}  // namespace HotFix_Project
