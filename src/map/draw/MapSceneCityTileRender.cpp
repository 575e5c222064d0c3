/*
 * Puts one model on a tile of a city and gives it back. Init and RefreshModel both end in the
 * virtual RenderBuilding, which takes an object for the model id in param; the building class
 * extends that step with the event tint and, on land that an enemy holds, smoke. Disposal runs the
 * steps of the base class first and ends with the render going into the pool of its kind.
 */
#include "map/draw/MapSceneCityTileRender.h"

#include "Code/Framework/log/Debug.h"
#include "engine/scene/Object.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Color;
using Engine::Object;

void MapSceneCityTileRender::Init(const MapSceneCityBuildingParam& building) {
  param = building;
  RenderBuilding();
}

void MapSceneCityTileRender::RenderBuilding() {
  _tileRenderGo = MapCityUtils::RenderBuilding(param.metaModelId, param.tileGridPos.x, param.tileGridPos.y,
                                               param.cityResType, _tileResPath);
}

void MapSceneCityTileRender::RefreshModel(int32_t newMetaModelId) {
  if (newMetaModelId == param.metaModelId) return;
  param.metaModelId = newMetaModelId;
  // The old object goes back while _tileRenderGo still points at it, as RenderBuilding then
  // overwrites it.
  MapResController::RecycleMapGameObj(_tileRenderGo, _tileResPath);
  RenderBuilding();
}

MapLandNodeData* MapSceneCityTileRender::LandData() const {
  return GameData::Instance().MapSceneData->GetMapLandTileDataByPos(param.tileGridPos.x, param.tileGridPos.y);
}

void MapSceneCityTileRender::OnDispose() {
  MapResController::RecycleMapGameObj(_tileRenderGo, _tileResPath);
  _tileRenderGo = nullptr;
}

void MapSceneCityGroundRender::OnDispose() {
  MapSceneCityTileRender::OnDispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::CityGroundRender);
}

void MapSceneCityBuildingRender::RenderBuilding() {
  RemoveEffect();
  MapSceneCityTileRender::RenderBuilding();
  if (!TileRenderGo()) return Debug::LogError("renderGo is null");
  SetColor({});
  // The hall ends here: smoke and event tint are set up for the other buildings of a city.
  if (param.cityResType == MapCityResType::MainBuilding) return;
  SpawnEffect();
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  if (scene.GetMapEventTileDataByPos(param.tileGridPos.x, param.tileGridPos.y)) RefreshStateByEvent(false);
}

void MapSceneCityBuildingRender::SetColor(Color color) {
  if (!TileRenderGo()) return;
  for (auto* piece : TileRenderGo()->GetAllBelow<MapPiece>(true)) piece->color = color;
}

void MapSceneCityBuildingRender::SpawnEffect() {
  const MapLandNodeData* land = LandData();
  bool isPlundered =
      land && param.cityData && param.cityData->IsSelf() && land->Relation() == MapNodeRelation::ENEMY;
  // Wanted and present state are compared: smoke that is due and there, or neither, needs nothing.
  // Past this line it is either missing or left over.
  if (isPlundered == (effectPrefab != nullptr)) return;
  if (!isPlundered) return RemoveEffect();
  effectPrefab = MapResController::GetMapGameObj(MapResController::SmokeEffectPath);
  if (!effectPrefab) return;
  effectPrefab->SetParent(TileRenderGo(), false);
  effectPrefab->SetLocalPosition({0, 0, 0});
  effectPrefab->SetActive(true);
}

void MapSceneCityBuildingRender::RemoveEffect() {
  MapResController::RecycleMapGameObj(effectPrefab, MapResController::SmokeEffectPath);
  effectPrefab = nullptr;
}

void MapSceneCityBuildingRender::RefreshStateByEvent(bool remove) {
  SetColor(remove ? Color() : Color{0.546875f, 1, 1, 1});
}

void MapSceneCityBuildingRender::OnDispose() {
  RemoveEffect();
  // Needs the model: once the base's OnDispose has cleared _tileRenderGo, SetColor would return at
  // once.
  SetColor({});  // the next one to take the model finds it plain
  MapSceneCityTileRender::OnDispose();
  MapObjPool::RecycleMapObj(this, MapObjPoolType::CityBuildingRender);
}

}  // namespace HotFix_Project
