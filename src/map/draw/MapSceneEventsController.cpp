/*
 * Places a figure on the tile of an event and has the house there tinted as long as the event is
 * shown. Init and OnDispose mirror each other: tint on and figure taken, then tint off, figure
 * given back and render recycled. The controller keeps the renders by event id and ignores null
 * data.
 */
#include "map/draw/MapSceneEventsController.h"

#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "engine/scene/Object.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

void MapSceneEventRender::Init(MapEventNodeData& event) {
  _data = &event;
  // The tile is copied, so TintHouse works from it at disposal without reading the event.
  cell = {event.x, event.y};
  // Comes before the table lookup, so an event without a row or a prefab has the house tinted all
  // the same.
  TintHouse(false);
  const auto* meta = static_cast<const MetaNodeEvent*>(event.TableMeta());
  if (!meta) return;
  _showResPath = Engine::Format("Res/Prefabs/{0}.prefab", {meta->chessman});
  _renderGo = MapResController::GetMapGameObj(_showResPath);
  if (!_renderGo) return;
  _renderGo->SetParent(&MapResController::MapEventContainerTran());
  _renderGo->SetPosition(event.worldPos);
  _renderGo->SetActive(true);
}

void MapSceneEventRender::TintHouse(bool remove) const {
  auto* houses = MapManager::Exists() ? MapManager::Instance().sceneCityBuildingScopeCtrl : nullptr;
  if (!houses) return;
  Engine::Vector2Int center = MapUtils::GetrCityCenteGridPos(cell.x, cell.y);
  const MapCityData* city = GameData::Instance().MapSceneData->GetCityData(center.x, center.y);
  houses->UpdateCityBuildingFadeByEevent(city, cell.x, cell.y, remove);
}

void MapSceneEventRender::OnDispose() {
  TintHouse(true);
  MapResController::RecycleMapGameObj(_renderGo, _showResPath);
  MapObjPool::RecycleMapObj(this, MapObjPoolType::EventsRender);
}

void MapSceneEventsController::Add(MapEventNodeData* data) {
  if (!data) return;
  renders.Add(data->id, *data,
              [] { return MapObjPool::GetMapObj<MapSceneEventRender>(MapObjPoolType::EventsRender); });
}

void MapSceneEventsController::SetShown(const std::string& id, bool isShown) {
  const MapSceneEventRender* render = renders.Find(id);
  // An event whose prefab could not be had has a render but no figure.
  if (render && render->TileRenderGo()) render->TileRenderGo()->SetActive(isShown);
}

}  // namespace HotFix_Project
