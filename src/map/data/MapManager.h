// The owner of everything that runs the world map. The scene switch builds it with InitMap once the map's
// scene is there, and enters the map when the clouds have closed; from then on it works once in every late
// frame. Others reach the controllers through its fields:
//
//   MapManager::Instance().popupMenuCtrl->TryHidePopupMenu();
#pragma once

#include <memory>
#include <vector>

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Ref.h"
#include "map/data/IMapController.h"

namespace HotFix_Project {

class MapBigCityController;
class MapBigCityDataController;
class MapBigGroundController;
class MapCameraController;
class MapCityRenderDayNightController;
class MapDayNightController;
class MapFrameActionController;
class MapGroundController;
class MapLeader;
class MapPopupMenuController;
class MapResController;
class MapSceneCityBuildingScopeController;
class MapSceneCityController;
class MapSceneController;
class MapSceneEventsController;
class MapSceneFrameTickController;
class MapSceneLandController;
class MapSceneMoveMsgController;
class MapSceneStateController;
class MapStartCloudEffectController;

class MapManager : public Singleton<MapManager> {
 public:
  // There from InitMap to Dispose.
  MapSceneStateController* sceneStateCtrl = nullptr;
  MapFrameActionController* mapFrameActionCtrl = nullptr;
  MapCameraController* cameraCtrl = nullptr;
  MapSceneFrameTickController* sceneFrameTickCtrl = nullptr;
  MapSceneLandController* sceneLandCtrl = nullptr;
  MapSceneMoveMsgController* sceneMoveMsgCtrl = nullptr;
  MapSceneController* sceneCtrl = nullptr;
  MapResController* resCtrl = nullptr;
  MapStartCloudEffectController* startCloudEffectCtrl = nullptr;  // gone when the clouds have parted
  MapPopupMenuController* popupMenuCtrl = nullptr;

  // Only for a map that a server feeds: none on the device's own map, so ask before use.
  MapSceneCityController* sceneCityCtrl = nullptr;
  MapSceneEventsController* sceneEventCtrl = nullptr;
  MapSceneCityBuildingScopeController* sceneCityBuildingScopeCtrl = nullptr;
  MapCityRenderDayNightController* cityRenderDayNightCtrl = nullptr;
  MapDayNightController* dayNightController = nullptr;
  MapGroundController* groundCtrl = nullptr;
  MapBigCityController* bigCityContorller = nullptr;
  MapBigGroundController* bigGroundController = nullptr;
  MapBigCityDataController* bigCityDataController = nullptr;

  ~MapManager() override;

  void InitMap();  // a second one ends the map before it builds the new one
  void EnterMap();
  void AskServerForMap();  // it answers with what is in view
  void ShowMap();
  void OnCloudEffectDone();
  void Dispose() override;

  // Whether touches reach the map: once the clouds have parted, and while nobody keeps them from it. Each who does
  // ends only his own part in that, and ends it by going, too: SetIsCanInputInteractive(false, *this).
  bool IsCanInputInteractive() const { return _isCanInputInteractive; }
  void SetIsCanInputInteractive(bool value, const Engine::Referable& who);

  // What a server tells before the map can be entered.
  void SetSelfLandInfoInit();
  void SetSelfCityInfoInit();

 private:
  void InitController();
  void DisposeControllers();
  void OnLateUpdate();
  void UpdateInput();
  template <class T>
  void Make(T*& field);
  template <class T>
  void End(T*& field);  // harmless when there is none

  std::vector<std::unique_ptr<IMapController>> controllers;
  MapLeader* leader = nullptr;  // of this map
  std::vector<Engine::Ref<Engine::Referable>> inputBlockers;
  bool haveCloudsParted = false, _isCanInputInteractive = false;
  bool isSelfLandInfoInit = false, isSelfCityInfoInit = false;
  bool isWaitingForInfo = false;  // to ask for the map
};

}  // namespace HotFix_Project
