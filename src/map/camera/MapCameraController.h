// The game's hand on the world map's camera: MapManager::Instance().cameraCtrl. It finds the scene's camera,
// keeps the view around the player's island, and passes everything else on to the controller on the camera's
// object.
#pragma once

#include "engine/draw/Camera.h"
#include "map/camera/GameCameraVision.h"
#include "map/data/IMapController.h"

namespace Code::Map {
class MapCameraController;
}  // namespace Code::Map

namespace Engine {
class Object;
struct Gesture;
}  // namespace Engine

namespace HotFix_Project {

class BloomEffect;

class MapCameraController : public IMapController {
 public:
  bool pinchType = false;
  Engine::Ref<BloomEffect> CamBloomEffect;

  MapCameraController() { InitController(); }
  void InitController() override;

  void InitCameraPos(int32_t row, int32_t col);
  // At once, and beyond the bounds if need be.
  void SetCameraToPos(Engine::Vector3 target);
  void SetCameraToPos(int32_t gridX, int32_t gridZ);
  // Eased. With the check nothing happens when the tile is in the middle of the view already.
  void MoveToTarget(Engine::Vector2Int gridPos, bool isCheckPos);
  void MoveToTarget(int32_t gridX, int32_t gridZ);
  void MoveByDir(const Engine::Gesture&) {}  // a soldier who is dragged leaves the map where it is
  void SetInputState(bool state);
  bool isPinch() const;

  Code::Map::GameCameraVision& CameraVision() const { return *cameraVision; }
  Engine::Camera* CurCamera() const { return _camera; }
  Engine::Object* CameraTran() const;
  Engine::Vector3 GetCameraPos() const;
  Engine::Vector3 GetVisionCenterPos() const;
  float GetVisionLodDistance() const;
  int32_t GetVisionLodId() const;
  int32_t GetVisionGridRectWidth() const;
  int32_t GetVisionGridRectHeight() const;
  bool CityIsInVision(Engine::Vector3 worldPos) const;
  bool TileIsInVision(const Engine::Rect& rect) const;  // on the ground; touching edges don't count

  void Dispose() override;

 private:
  Engine::Ref<Code::Map::MapCameraController> _camCtrl;
  Engine::Ref<Code::Map::GameCameraVision> cameraVision;
  Engine::Ref<Engine::Camera> _camera;
};

}  // namespace HotFix_Project
