// What stands between the camera, the map's data and the pending work on its picture: where the player looks,
// and which changes of the data are to be seen.
#pragma once

#include <unordered_map>

#include "Code/Framework/core/ModuleEvents.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace Engine {
class Object;
}

namespace Code::Map {
class GameCameraVision;
}

namespace HotFix_Project {

class MapCameraController;
class MapFrameActionController;
class MapSceneMoveMsgController;

// Opens the view on the player's city and tells the game which tile is in the middle of it
// (ME_VisionGridPosChange).
class MapSceneController : public IMapController {
 public:
  void Init(int32_t curX, int32_t curZ);
  void ShowWorldMap();
  void UpdateController() override;
  void Dispose() override;

  int32_t CurEnterGridX() const { return _curEnterGridX; }
  int32_t CurEnterGridZ() const { return _curEnterGridZ; }

  void OnGridPosChangeEvent(int32_t preX, int32_t preZ, int32_t curX, int32_t curZ);
  // These four only mark what they are told, and only while MapDebugUtils::debugCameraVisionData is on.
  void OnEnterTileEvent(int32_t index, Engine::Vector2Int cell);
  void OnExitTileEvent(int32_t index, Engine::Vector2Int cell);
  void OnEnterCityEvent(int32_t index, Engine::Vector2Int cell);
  void OnExitCityEvent(int32_t index, Engine::Vector2Int cell);

 private:
  using Markers = std::unordered_map<int32_t, Engine::Ref<Engine::Object>>;
  static void ShowMarker(Markers& markers, int32_t index, Engine::Vector2Int cell, Engine::Object* marker);

  MapCameraController* _camCtrl = nullptr;
  MapSceneMoveMsgController* _moveMsgCtrl = nullptr;
  Engine::Ref<Code::Map::GameCameraVision> vision;  // once the map is shown
  int32_t _curEnterGridX = 0, _curEnterGridZ = 0;
  Markers tileDic, cityDic;
};

// Follows the view from field to field, boxes of 24 by 15 tiles, at most once in a second.
class MapSceneMoveMsgController : public IMapController {
 public:
  int32_t curFieldRow = 0, curFieldCol = 0;

  void Init(MapSceneController* sceneController, MapCameraController* cameraController);
  void InitVisionDataArea();
  void MoveMsgUpdate();
  void ClearOtherNodes();  // forgets what lies outside the fields around the view

 private:
  void CheckDisChangeLogic();

  MapSceneController* _sceneCtrl = nullptr;
  MapCameraController* _camCtrl = nullptr;
  double _lastVisionMoveTime = 0;
  int32_t newFieldRow = 0, newFieldCol = 0;
};

// Turns changes of the map's data into pending work on its picture. Its four queues are the pipeline's first.
class MapSceneFrameTickController : public IMapController {
 public:
  int32_t cityLayer = 0, eventLayer = 0, landLayer = 0, cityScopeLayer = 0;

  MapSceneFrameTickController() { InitController(); }
  void InitController() override;
  void Dispose() override;

  void LandDataChange(MapLandNodeData* landData, MapSceneDataChangeType dataChangeType);
  // Nothing shows these by their changes.
  void CityDataChange(MapCityData*, MapSceneDataChangeType) {}
  void EventsDataChange(MapEventNodeData*, MapSceneDataChangeType) {}
  void ArmyDataChange(MapArmyNodeData*, MapSceneDataChangeType) {}

  void ViewCityEnter(MapCityData* city);
  void ViewCityExit(MapCityData* city);
  void ViewLandEnter(MapLandNodeData* land);
  void ViewLandExit(MapLandNodeData* land);
  void ViewEventEnter(MapEventNodeData* event);
  void ViewEventExit(MapEventNodeData* event);

 private:
  MapFrameActionController* pipeline = nullptr;
};

}  // namespace HotFix_Project
