/*
 * Compares the block under the middle of the view with the one last reported, and sends both tiles
 * when they differ.
 */
#include "map/overview/MapBigCityDataController.h"

#include "Code/Framework/core/NetManager.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/grid/MapUtils.h"
#include "schema/messages/map.h"

namespace HotFix_Project {

using Engine::Vector2Int;

namespace {

Vector2Int ViewCenter() {
  return MapUtils::WorldPosToGridPos(MapManager::Instance().cameraCtrl->GetVisionCenterPos());
}

}  // namespace

MapBigCityDataController::MapBigCityDataController() : center(ViewCenter()) {}

void MapBigCityDataController::FlushServerArea() {
  constexpr Vector2Int block(SERVERLENGTH, SERVERWIDTH);
  Vector2Int now = ViewCenter();
  // Whole division gives the block: going from x 239 to 240 leaves block 0 for 1 and is sent,
  // going from 0 to 239 is not.
  if (now / block == center / block) return;
  NetManager::Instance().Send(Game::Protocols::CgScalingMoveEyeshot{
      .srcX = center.x, .srcY = center.y, .destX = now.x, .destY = now.y});
  center = now;
}

}  // namespace HotFix_Project
