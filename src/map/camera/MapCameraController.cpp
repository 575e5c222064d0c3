/*
 * Links the game to the camera in the map's scene. Two classes share a name here: this one finds
 * the camera and sets the bounds, while Code::Map::MapCameraController, added to the camera's
 * object, does the moving. InitController runs in the constructor, InitCameraPos then places the
 * view and limits it, and later calls go to that controller or read GameCameraVision.
 */
#include "map/camera/MapCameraController.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/scene/BloomEffect.h"
#include "engine/scene/Object.h"
#include "map/camera/SceneCameraController.h"
#include "map/flow/MapLeader.h"
#include "map/grid/MapUtils.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using Engine::Vector2Int, Engine::Vector3;

namespace {

// In tiles, added to the lower bound in InitCameraPos.
constexpr int32_t cityOffset = 10;  // the view goes less far to the south and west of the city

}  // namespace

// Throws when the camera or its GameCameraVision is absent, so the methods below can use both
// without a test. The bloom effect is not checked.
void MapCameraController::InitController() {
  _camera = UIManager::GetInst()->MainCamera();
  if (!_camera) throw std::runtime_error("The map's scene has no camera");
  cameraVision = _camera->object.Get<GameCameraVision>();
  if (!cameraVision) throw std::runtime_error("The map's camera has no GameCameraVision");
  CamBloomEffect = _camera->object.Get<BloomEffect>();
  _camCtrl = &_camera->object.Add<Code::Map::MapCameraController>();
  _camCtrl->FindCamera();  // now, also behind a screen that hides the map
}

// Places the camera first, then works out the bounds, which are the whole map unless the leader
// stays around the city.
void MapCameraController::InitCameraPos(int32_t row, int32_t col) {
  _camCtrl->InitCameraPos(row, col);
  Vector2Int min(0), max(MapConfig::MAP_ROWS - 1, MapConfig::MAP_COLS - 1);
  if (TheMapLeader().StaysAroundCity()) {
    const Vector2Int start(row, col);
    using Range = VQD::SPlayerData;
    // With a range of 30 tiles in all, a city at 100 gives 100 + 10 - 30 = 80, and one at 5 gives
    // -15, which is raised to 0. The upper bound is kept from falling below the lower.
    min = glm::max(min, start + cityOffset - Range::mapRangeMin - Range::mapRangeOffset);
    max = glm::max(min, start + Range::mapRangeMax + Range::mapRangeOffset);
  }
  Debug::Log("InitCameraPos row={0} ,col={1},minX={2},minY={3} ,maxX={4},maxY={5}", row, col, min.x, min.y,
             max.x, max.y);
  // The bounds are shared through MapConfig, as tiles and as world positions. The four values
  // belong together, and the controller gets the same two positions.
  MapConfig::sceneMinGridPos = min;
  MapConfig::sceneMaxGridPos = max;
  MapConfig::sceneMinPos = MapUtils::GridPosToWorldPos(min.x, min.y);
  MapConfig::sceneMaxPos = MapUtils::GridPosToWorldPos(max.x, max.y);
  _camCtrl->SetSceneMinMaxPos(MapConfig::sceneMinPos, MapConfig::sceneMaxPos);
}

void MapCameraController::SetCameraToPos(Vector3 target) { _camCtrl->SetCameraToPos(target); }
void MapCameraController::SetCameraToPos(int32_t gridX, int32_t gridZ) {
  SetCameraToPos(_camCtrl->GetWorldByGrid(gridX, gridZ));
}
void MapCameraController::MoveToTarget(Vector2Int gridPos, bool isCheckPos) {
  _camCtrl->MoveToTarget(gridPos, isCheckPos);
}
void MapCameraController::MoveToTarget(int32_t gridX, int32_t gridZ) {
  _camCtrl->MoveToTarget(gridX, gridZ, 0, nullptr);
}
void MapCameraController::SetInputState(bool state) { _camCtrl->SetInputState(state); }
bool MapCameraController::isPinch() const { return _camCtrl->isPinch; }

// Null once Dispose has run, whereas GetCameraPos needs the camera to be there.
Engine::Object* MapCameraController::CameraTran() const { return _camera ? &_camera->object : nullptr; }
Vector3 MapCameraController::GetCameraPos() const { return _camera->object.Position(); }
Vector3 MapCameraController::GetVisionCenterPos() const { return cameraVision->visionCenter; }
float MapCameraController::GetVisionLodDistance() const { return cameraVision->GetVisionLodDistance(); }
int32_t MapCameraController::GetVisionLodId() const { return cameraVision->GetVisionLodId(); }
int32_t MapCameraController::GetVisionGridRectWidth() const { return cameraVision->checkCityGridRangeX; }
int32_t MapCameraController::GetVisionGridRectHeight() const { return cameraVision->checkCityGridRangeZ; }
bool MapCameraController::CityIsInVision(Vector3 worldPos) const {
  return _camCtrl->CityIsInVision(worldPos);
}
bool MapCameraController::TileIsInVision(const Engine::Rect& rect) const {
  // viewRect includes the view's offsets, so with positive ones a tile just beyond the screen's
  // edge can count as in view.
  return MapUtils::TestIntersectBetween(cameraVision->viewRect, rect);
}

// The camera stays when the map is furnished anew, and gets another controller then.
void MapCameraController::Dispose() {
  // The controller is disposed of before it is destroyed. GameCameraVision came with the scene and
  // stays on the camera, where the next InitController finds it.
  if (_camCtrl) _camCtrl->Dispose();
  Engine::Destroy(_camCtrl);
  _camera = nullptr;
}

}  // namespace HotFix_Project
