/*
 * Sends the camera to the main city's tile, and does nothing while the city record, the map or its
 * camera controller is missing.
 */
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

void MapUtils::MoveToSelfCity() {
  const MapCityData* city = GameData::Instance().MapSceneData->MainCityData;
  if (!city || !MapManager::Exists()) return;
  if (auto* camera = MapManager::Instance().cameraCtrl) camera->MoveToTarget(city->X, city->Y);
}

}  // namespace HotFix_Project
