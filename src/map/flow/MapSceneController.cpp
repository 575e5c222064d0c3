/*
 * Keeps the tile in the middle of the camera's view, tells the game when it changes, and queues
 * the drawing of what enters or leaves. Init sets the first tile and must come before
 * ShowWorldMap, which hooks the controller to the camera's vision and places the camera. From then
 * on the vision's events move the tile, and the move controller works out the field from it. The
 * frame tick controller stands apart from this path: it turns lands, cities and events into
 * actions on the pipeline's queues.
 */
#include "map/flow/MapSceneController.h"

#include <cmath>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/input/Gestures.h"
#include "engine/scene/Object.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneLandController.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/MapFrameActionController.h"
#include "map/flow/MapSwitchUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Vector2Int;

namespace {

constexpr double fieldCheckInterval = 1;  // seconds

void TellVisionGridPos(int32_t gridX, int32_t gridZ) {
  GameFrame::DispatchEvent(ME_VisionGridPosChange{.gridX = gridX, .gridZ = gridZ});
}

// The fields whose data are kept: two on each side of the one in the middle.
Engine::Rect DataAreaOf(int32_t fieldRow, int32_t fieldCol) {
  // With fields of 24 by 15 tiles, field (3, 4) gives a box that begins at tile (24, 30) and
  // measures 120 by 75, which is fields 1 to 5 by 2 to 6. The box is not cut at the map's edge:
  // field row 0 makes it begin at -48.
  constexpr int32_t rows = MapConfig::FIELD_ROWS, cols = MapConfig::FIELD_COLS;
  return {static_cast<float>((fieldRow - 2) * rows), static_cast<float>((fieldCol - 2) * cols), 5 * rows,
          5 * cols};
}

}  // namespace

// The view

void MapSceneController::Init(int32_t curX, int32_t curZ) {
  _curEnterGridX = curX;
  _curEnterGridZ = curZ;
  // Both controllers are fetched once, so they have to be in the manager by now; ShowWorldMap uses
  // them without asking.
  _camCtrl = MapManager::Instance().cameraCtrl;
  _moveMsgCtrl = MapManager::Instance().sceneMoveMsgCtrl;
}

void MapSceneController::ShowWorldMap() {
  Engine::Gestures().twists = false;
  // Reads the starting tile back from this object to set the data area, and does so before the
  // camera is placed.
  _moveMsgCtrl->Init(this, _camCtrl);
  // The vision doubles as the mark that the listeners are in place. A second call adds none, but
  // still places the camera anew.
  if (!vision) {
    vision = &_camCtrl->CameraVision();
    vision->enterCityEvent.Add({this, &MapSceneController::OnEnterCityEvent});
    vision->exitCityEvent.Add({this, &MapSceneController::OnExitCityEvent});
    vision->enterTileEvent.Add({this, &MapSceneController::OnEnterTileEvent});
    vision->exitTileEvent.Add({this, &MapSceneController::OnExitTileEvent});
    vision->gridPosChangeEvent.Add({this, &MapSceneController::OnGridPosChangeEvent});
  }
  Debug::Log("ShowWorldMap ================ X={0},Y={1}", _curEnterGridX, _curEnterGridZ);
  _camCtrl->InitCameraPos(_curEnterGridX, _curEnterGridZ);
  // The first position is told by hand, so that listeners need not wait for the camera to move.
  TellVisionGridPos(_curEnterGridX, _curEnterGridZ);
}

void MapSceneController::UpdateController() {
  // Before the map is shown the move controller has not been given its scene and camera, which its
  // update uses unchecked.
  if (vision) _moveMsgCtrl->MoveMsgUpdate();
}

// The camera stays when the map is furnished anew.
void MapSceneController::Dispose() {
  if (!vision) return;
  // Each removal names the same object and method as the addition in ShowWorldMap. A listener left
  // behind would be called on a controller that is gone.
  vision->enterCityEvent.Remove({this, &MapSceneController::OnEnterCityEvent});
  vision->exitCityEvent.Remove({this, &MapSceneController::OnExitCityEvent});
  vision->enterTileEvent.Remove({this, &MapSceneController::OnEnterTileEvent});
  vision->exitTileEvent.Remove({this, &MapSceneController::OnExitTileEvent});
  vision->gridPosChangeEvent.Remove({this, &MapSceneController::OnGridPosChangeEvent});
}

// The new tile is stored before it is told, so a listener that asks CurEnterGridX or CurEnterGridZ
// gets the new one too.
void MapSceneController::OnGridPosChangeEvent(int32_t, int32_t, int32_t curX, int32_t curZ) {
  _curEnterGridX = curX;
  _curEnterGridZ = curZ;
  TellVisionGridPos(curX, curZ);
}

// Marks of what is in view, for whoever looks for a fault

void MapSceneController::ShowMarker(Markers& markers, int32_t index, Vector2Int cell,
                                    Engine::Object* marker) {
  // A null marker is recorded as well, so the index counts as marked and no other marker is asked
  // for until it leaves the view.
  markers[index] = marker;
  if (!marker) return;
  marker->SetPosition(MapUtils::GridPosToWorldPos(cell.x, cell.y, true));
  marker->SetActive(true);
}

void MapSceneController::OnEnterTileEvent(int32_t index, Vector2Int cell) {
  // An index that entered twice would overwrite its first marker, which then could not be given
  // back.
  if (!MapDebugUtils::debugCameraVisionData || tileDic.contains(index)) return;
  ShowMarker(tileDic, index, cell, MapManager::Instance().resCtrl->CityAttackLandFX());
}

void MapSceneController::OnExitTileEvent(int32_t index, Vector2Int) {
  // The debug switch is not asked here, so markers made while it was on are given back even after
  // it is turned off. An index without a marker yields an empty handle.
  auto marker = tileDic.extract(index);
  if (marker) MapManager::Instance().resCtrl->RecycleCityAttackLandFX(marker.mapped());
}

void MapSceneController::OnEnterCityEvent(int32_t index, Vector2Int cell) {
  if (!MapDebugUtils::debugCameraVisionData || cityDic.contains(index)) return;
  ShowMarker(cityDic, index, cell, MapManager::Instance().resCtrl->GetMapGameObj(MapConst::cityTemplatePath));
}

void MapSceneController::OnExitCityEvent(int32_t index, Vector2Int) {
  auto marker = cityDic.extract(index);
  if (marker) MapManager::Instance().resCtrl->RecycleMapGameObj(marker.mapped(), MapConst::cityTemplatePath);
}

// Fields

void MapSceneMoveMsgController::Init(MapSceneController* sceneController,
                                     MapCameraController* cameraController) {
  _sceneCtrl = sceneController;
  _camCtrl = cameraController;
  InitVisionDataArea();
}

void MapSceneMoveMsgController::InitVisionDataArea() {
  // Whole division turns a tile into its field: with 24 rows to a field, tile 50 lies in field 2.
  // X goes with rows and Z with columns.
  curFieldRow = _sceneCtrl->CurEnterGridX() / MapConfig::FIELD_ROWS;
  curFieldCol = _sceneCtrl->CurEnterGridZ() / MapConfig::FIELD_COLS;
  _camCtrl->CameraVision().dataArea = DataAreaOf(curFieldRow, curFieldCol);
}

void MapSceneMoveMsgController::MoveMsgUpdate() {
  double now = Engine::Time().unscaledNow;
  // A pinch leaves the time of the last check as it was, so once the pinch ends the next update
  // may check at once. The unscaled clock keeps the interval in real seconds.
  if (_camCtrl->pinchType || now - _lastVisionMoveTime < fieldCheckInterval) return;
  _lastVisionMoveTime = now;
  newFieldRow = _sceneCtrl->CurEnterGridX() / MapConfig::FIELD_ROWS;
  newFieldCol = _sceneCtrl->CurEnterGridZ() / MapConfig::FIELD_COLS;
  CheckDisChangeLogic();
}

// A step to the next field is none: who looks about at the edge of two would change all the time.
void MapSceneMoveMsgController::CheckDisChangeLogic() {
  // From field 3 a look into field 4 changes nothing, while field 5 does. The kept data reach two
  // fields to each side, so a view one field off is still inside them.
  if (std::abs(curFieldRow - newFieldRow) < 2 && std::abs(curFieldCol - newFieldCol) < 2) return;
  // Only the field is moved here. The vision's data area stays behind until ClearOtherNodes or
  // InitVisionDataArea sets it again.
  curFieldRow = newFieldRow;
  curFieldCol = newFieldCol;
}

void MapSceneMoveMsgController::ClearOtherNodes() {
  // This is a reference, so the assignment moves the vision's own area, and the same area then
  // decides which nodes stay.
  Engine::Rect& dataArea = _camCtrl->CameraVision().dataArea;
  dataArea = DataAreaOf(curFieldRow, curFieldCol);
  GameData::Instance().MapSceneData->ClearSceneNodes(dataArea);
}

// Changes that are to be seen

void MapSceneFrameTickController::InitController() {
  // The constructor runs this, so the manager must have its frame action controller before this
  // object is made.
  pipeline = MapManager::Instance().mapFrameActionCtrl;
  // Each call returns the number by which the View methods name their queue; additions and
  // removals of one kind share a queue.
  cityLayer = pipeline->AddQueue();
  eventLayer = pipeline->AddQueue();
  landLayer = pipeline->AddQueue();
  cityScopeLayer = pipeline->AddQueue();
  GameData::Instance().MapSceneData->OnLandDataChange.Add(
      {this, &MapSceneFrameTickController::LandDataChange});
}

void MapSceneFrameTickController::Dispose() {
  GameData::Instance().MapSceneData->OnLandDataChange.Remove(
      {this, &MapSceneFrameTickController::LandDataChange});
}

void MapSceneFrameTickController::LandDataChange(MapLandNodeData* landData,
                                                 MapSceneDataChangeType dataChangeType) {
  // Its neighbours stand alone from now on, whether it was shown or not.
  if (MapSceneLandController* lands = MapManager::Instance().sceneLandCtrl;
      lands && dataChangeType == MapSceneDataChangeType::Del)
    lands->RefreshAround({landData->x, landData->y});
  // Only the player's own lands are shown by a change of data. Those of others are shown when they
  // come into view, through ViewLandEnter and ViewLandExit.
  if (!landData->IsSelf()) return;
  if (!MapSwitchUtils::switchServerVisionData || !MapSwitchUtils::switchTerritoryRender) return;
  // A change that is neither Add nor Del queues nothing.
  if (dataChangeType == MapSceneDataChangeType::Add) ViewLandEnter(landData);
  if (dataChangeType == MapSceneDataChangeType::Del) ViewLandExit(landData);
}

// A city has two renders, itself and its building scope, in separate queues. Entering and leaving
// must both deal with the two, or one of them would be left on the map.
void MapSceneFrameTickController::ViewCityEnter(MapCityData* city) {
  pipeline->AddAction(cityLayer, MapCityAddFrameAction::Get(city));
  pipeline->AddAction(cityScopeLayer, MapCityScopeAddFrameAction::Get(city));
}
void MapSceneFrameTickController::ViewCityExit(MapCityData* city) {
  pipeline->AddAction(cityLayer, MapCityDelFrameAction::Get(city));
  pipeline->AddAction(cityScopeLayer, MapCityScopeDelFrameAction::Get(city));
}
void MapSceneFrameTickController::ViewLandEnter(MapLandNodeData* land) {
  pipeline->AddAction(landLayer, MapLandAddFrameAction::Get(land));
}
void MapSceneFrameTickController::ViewLandExit(MapLandNodeData* land) {
  pipeline->AddAction(landLayer, MapLandDelFrameAction::Get(land));
}
void MapSceneFrameTickController::ViewEventEnter(MapEventNodeData* event) {
  pipeline->AddAction(eventLayer, MapEventAddFrameAction::Get(event));
}
void MapSceneFrameTickController::ViewEventExit(MapEventNodeData* event) {
  pipeline->AddAction(eventLayer, MapEventDelFrameAction::Get(event));
}

}  // namespace HotFix_Project
