/*
 * Swaps the near map for the view of the whole world and back, as the camera reaches or leaves its
 * farthest level of detail. UpdateController compares that level with isShown each time, calls
 * Switch on a change and, while far, lets the city, area and ground controllers follow the view.
 * Receive is static and works apart from this: it stores what the server sends in GameData's
 * MapBigData, and reaches the city controller through MapManager only if there is one.
 */
#include "map/overview/MapOverview.h"

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/scene/GameInstance.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSelfGameData.h"
#include "map/draw/MapGroundController.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"
#include "map/overview/MapBigCity.h"
#include "map/overview/MapBigCityController.h"
#include "map/overview/MapBigCityDataController.h"
#include "map/overview/MapBigGroundController.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/map.h"
#include "schema/records.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Game::Protocols;
using Engine::Vector2Int;

// Counts as false without a camera. At a share of exactly 0.2 the land still looks as on the near
// map.
bool MapOverview::IsInSymbols() {
  constexpr float from = 0.2f;
  const MapCameraController* camera = MapManager::Instance().cameraCtrl;
  return camera && camera->CameraVision().ShareOfHighest() > from;
}

MapOverview::MapOverview() {
  // The wheel leads here, too.
  if (const MapCameraController* camera = MapManager::Instance().cameraCtrl)
    camera->CameraVision().farthestByWheel = GameCameraVision::CameraLodLimitMax().distancXFov;
}
MapOverview::~MapOverview() { MapOverview::Dispose(); }

void MapOverview::UpdateController() {
  const MapManager& map = MapManager::Instance();
  const MapCameraController* camera = map.cameraCtrl;
  if (!camera) return;
  bool isFar = camera->GetVisionLodId() == GameCameraVision::CameraLodLimitMax().id;
  if (isFar != isShown) Switch(isFar);
  // Until the first Switch to the far view the three controllers are null, and this return keeps
  // them from being used.
  if (!isShown) return;
  cities->FlushCityInfo();
  area->FlushServerArea();
  ground->FlushGround();
  // Asked anew on each update, since the camera can cross the symbol height without leaving the
  // far view.
  if (map.groundCtrl) map.groundCtrl->SetSceneryVisible(!IsInSymbols());
}

void MapOverview::Switch(bool isNowShown) {
  isShown = isNowShown;
  MapManager& map = MapManager::Instance();
  // The first Switch is always one to the far view, because isShown starts as false. Cities and
  // ground then stay for later visits and are merely hidden in between.
  if (!cities) {
    cities = std::make_unique<MapBigCityController>();
    ground = std::make_unique<MapBigGroundController>();
    map.bigCityContorller = cities.get();
    map.bigGroundController = ground.get();
  }
  if (isShown) {
    cities->InitCity();
    // Unlike the other two, this one is made afresh at each entry, so the pointer in MapManager
    // has to be set again as well.
    area = std::make_unique<MapBigCityDataController>();  // from here on
    map.bigCityDataController = area.get();
    Vector2Int tile = MapUtils::WorldPosToGridPos(map.cameraCtrl->GetVisionCenterPos());
    NetManager::Instance().Send(CgScalingEnterEyeshot{.destX = tile.x, .destY = tile.y});
  }
  ground->SetBigGroungVisible(isShown);
  MapResController::CityBigContainer().SetActive(isShown);
  // UpdateController leaves the scenery alone once the far view is gone, so what was hidden from
  // high above must come back here.
  if (map.groundCtrl && !isShown) map.groundCtrl->SetSceneryVisible(true);
  for (Engine::Object* near :
       {&MapResController::CityContainer(), &MapResController::TerritoryContainer(),
        &MapResController::MapEventContainerTran(), &GameInstance::ArmyRootTran(), HUDRoot::Get().go.Get()})
    if (near) near->SetActive(!isShown);
}

void MapOverview::Dispose() {
  // Null cities mean that the view was never opened or is already taken down; then nothing is
  // touched, MapBigData included. This lets the destructor call Dispose once more.
  if (!cities) return;
  MapManager& map = MapManager::Instance();
  // The shared pointers are cleared before the objects die, so that nobody can reach a dead
  // controller through MapManager.
  map.bigCityContorller = nullptr;
  map.bigGroundController = nullptr;
  map.bigCityDataController = nullptr;
  cities.reset();
  ground.reset();
  area.reset();
  GameData::Instance().MapBigData->Dispose();
}

// What the server tells

namespace {

void Keep(int32_t x, int32_t y, const std::string& alliance, bool isMain, bool isLeader) {
  int32_t index = MapUtils::GetIndexFromGrid(x, y);
  if (index < 0) return;  // beyond this map
  MapBigCityData& known = *GameData::Instance().MapBigData;
  // Has to be asked before UpdateBigCity, after which the city would be found in any case.
  const bool isNew = !known.GetBigCityByPos(x, y);
  auto city = std::make_shared<MapBigCity>(x, y, alliance, isMain, isLeader);
  city->InitCityMsg();
  known.UpdateBigCity(index, city);
  // The near map has made room for those that it knows.
  MapGroundController* ground = MapManager::Instance().groundCtrl;
  if (isNew && ground && !city->GetCityData()) ground->Refresh({x, y});
}

// Goes over all known cities and not just those that have come, because a new neighbour also
// changes the borders of the ones beside it. Neighbours are looked up one block away, at
// blockTiles times the step.
void ColourAreas() {
  const MapBigCityData& known = *GameData::Instance().MapBigData;
  for (const auto& [index, city] : known.GetBigCityDic()) {
    city->PlanColor = known.GetBigCityColor().Get(city->AlianceID);
    LandNeighbours neighbours;
    for (const auto& [direction, step] : LandNeighbours::ways) {
      Vector2Int place = Vector2Int(city->PosX, city->PosY) + step * MapBigCity::blockTiles;
      auto neighbour = known.GetBigCityByPos(place.x, place.y);
      neighbours.Set(direction, neighbour && neighbour->IsSameSide(*city));
    }
    city->PlanBorders = GenerateBlockTool::GetColor(neighbours);
  }
}

}  // namespace

void MapOverview::Receive(const GcSendScalingCityList& message) {
  for (const auto& city : message.cityList)
    Keep(city->x, city->y, city->allianceId, !city->isSubCity, city->isLeaderCity);
  // The server tells of the own cities by their alliance.
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // Without an alliance, or while the player's data is still lacking, the own cities are taken
  // from MapSelfData and kept under an empty alliance id. A city with no subCity flag counts as a
  // main one.
  if (!player || !player->playerInfo || player->playerInfo->allianceId.value_or("").empty())
    for (const auto& [id, city] : GameData::Instance().MapSelfData->GetSelfAllCityData())
      Keep(city->x.value_or(0), city->y.value_or(0), "", !city->subCity.value_or(false), false);
  // Comes after every Keep, since borders depend on which neighbours are known, and before the
  // cities are shown.
  ColourAreas();

  if (MapBigCityController* cities = MapManager::Instance().bigCityContorller) cities->ShowNewCities();
}

}  // namespace HotFix_Project
