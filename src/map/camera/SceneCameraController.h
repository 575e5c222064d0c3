// Moves the world map's camera: it follows a finger, glides on after a flick, eases to a tile, and keeps the
// middle of the view inside the bounds. The game reaches it through HotFix_Project::MapCameraController,
// touches through Code::Map::InputManager.
#pragma once

#include <functional>

#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"

namespace Engine {
struct Gesture;
}  // namespace Engine

namespace HotFix_Project {
class BloomEffect;
}

namespace Code::Map {

class GameCameraVision;

class MapCameraController : public Engine::Component {
 public:
  // Whether the camera has arrived, and where it is.
  using MoveCallback = std::function<void(bool arrived, Engine::Vector3 position)>;

  Engine::Ref<GameCameraVision> cameraVision;
  Engine::Ref<HotFix_Project::BloomEffect> CamBloomEffect;
  bool isPinch = false, isSwipe = false;  // two fingers are or were on the map; one finger drags it

  // The first placement; from now on touches reach this controller.
  void InitCameraPos(int32_t row, int32_t col);
  void InitListenInput();
  void SetInputState(bool state);
  void SetSceneMinMaxPos(Engine::Vector3 sceneMinPos, Engine::Vector3 sceneMaxPos);
  void SetCameraPos(Engine::Vector3 curPos, bool isFitlerY, bool checkOverflow);
  void SetCameraToPos(Engine::Vector3 target) { SetCameraPos(target, false, false); }  // without bounds
  Engine::Vector3 GetWorldByGrid(int32_t row,
                                 int32_t col) const;  // from where it sees the tile in the middle

  void OnTouchStart(const Engine::Gesture& gesture);
  void OnSwipeStart(const Engine::Gesture& gesture);
  void OnSwipe(const Engine::Gesture& gesture);
  void OnSwipeEnd(const Engine::Gesture& gesture);
  // Two fingers don't zoom: they only keep the map from being dragged.
  void OnPinch();
  void OnCancel2Fingers(const Engine::Gesture& gesture);

  // A speed of 0 leaves it as it is. With the check nothing happens when the tile is in the middle of the
  // view already.
  void MoveToTarget(Engine::Vector2Int gridPos, bool isCheckPos);
  void MoveToTarget(int32_t gridX, int32_t gridZ, float speed, MoveCallback callBack);
  void AutoMoveToTarget(Engine::Vector3 lookat, float moveSpeed, MoveCallback callback);
  void ResetAutoMoveCallback(bool notify);

  void SetFov(float fov);
  void AutoFov(float targetFov, float speed, std::function<void()> callback);
  void ScaleOutFov(float scrollWheel, bool isMouse);
  void ScaleInFov(float scrollWheel, bool isMouse);

  Engine::Vector3 GetVisionCenterPos() const;
  bool CityIsInVision(Engine::Vector3 worldPos) const;
  Engine::Vector3 GetCameraPos() const { return object.Position(); }
  Engine::Camera* CurCamera() const { return _camera; }

  void UpdateController();
  void FindCamera();  // on its own object
  void Dispose();     // lets go of the camera

  void OnCreate() override { FindCamera(); }
  void LateUpdate() override { UpdateController(); }
  void OnDestroy() override;

 private:
  // A glide from one place to another.
  struct CameraScrollInfo {
    Engine::Vector3 startPos{0}, endPos{0};
    float currTime = 0, totalTime = 0;
    void Clear() { currTime = totalTime = 0; }
  };
  void UpdateMinMax();
  void StopGlide();  // and tells whoever waits for an automatic move that a finger came in between
  void UpdateCameraPos();
  void UpdateZoom();
  void FollowWheel(Engine::Vector2 pointer);
  void AutoFovUpdate(float elapseSeconds);
  void DoSendAutoMoveCallback(bool autoMoveTargetSuccess);
  Engine::Vector3 GroundUnder(const Engine::Gesture& gesture) const;

  Engine::Ref<Engine::Camera> _camera;
  float boundXMin = 0, boundZMin = 0, boundXMax = 0, boundZMax = 0;

  CameraScrollInfo _cameScrollInfo;
  bool _continueScroll = false;
  Engine::Vector3 _prevSwipePos{0};     // the ground under the finger
  Engine::Vector3 _nextSwipePos{0};     // where the finger wants the camera, whatever the bounds
  Engine::Vector2 _lastSwipeOffset{0};  // in the last moment
  float _lastSwipeTime = 0, _lastSwipeSpeed = 0;

  Engine::Vector3 startPosition{0}, targetPosition{0};
  float curMoveSpeed = 5, autoMoveLerpTime = -1;  // -1: it does not move by itself
  MoveCallback onAutoMoveComplete;

  float _wheelLeft = 0;  // notches that the view has not followed yet
  float startFov = 0, targetFov = 0, curFovSpeed = 1, autoFovLerpTime = -1;
  std::function<void()> fovFinishCallback;
};

}  // namespace Code::Map
