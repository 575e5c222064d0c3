#include "map/camera/SceneCameraController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Code/Framework/scene/BloomEffect.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "engine/base/Clock.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "map/camera/GameCameraVision.h"
#include "map/camera/InputManager.h"
#include "map/grid/MapUtils.h"
#include "ui/widgets/UIFollowTarget.h"

namespace Code::Map {

using Engine::Gesture, Engine::Vector2, Engine::Vector3;
using ::Frame::Utils::GameCameraUtils;

namespace {

// A flick faster than this glides on. Each half second it keeps a fifth of its speed, until next to nothing
// is left.
constexpr float slowestGlide = 4.5f, restSpeed = 0.02f, keptSpeed = 0.2f, glideStep = 0.5f;
// Reports of a finger come unevenly. How fast it is, is measured over about so many seconds.
constexpr float flickMemory = 0.08f;
// A long frame is no leap in a glide.
constexpr float longestGlideFrame = 0.03333f;
// An automatic move advances by its speed times this in every frame, however long the frame is.
constexpr float autoMoveStep = 0.15f;
// The view makes up for this share of the wheel's way in a second, and for all of it when little is left.
constexpr float wheelEase = 14, leastWheel = 0.01f;
constexpr float usualKey = 500;  // of the view in which a notch of the wheel counts as it is

// What stands on the map, as a castle's bar with its button, is no screen.
bool IsOverScreen(Vector2 point) {
  const Engine::Pick pick = Engine::PickAt(point);
  return pick.isInterface && !pick.object->IsBelow(HotFix_Project::HUDRoot::Get().infoContainer.Get());
}

float InOutExpoEase(float time, float duration) {
  return time == duration ? 1 : static_cast<float>(1 - std::pow(2.0, -10.0 * time / duration));
}

}  // namespace

void MapCameraController::FindCamera() {
  _camera = object.Get<Engine::Camera>();
  cameraVision = object.Get<GameCameraVision>();
  CamBloomEffect = object.Get<HotFix_Project::BloomEffect>();
}

void MapCameraController::Dispose() {
  _camera = nullptr;
  _continueScroll = false;
  _cameScrollInfo.Clear();
}

void MapCameraController::OnDestroy() {
  Dispose();
  InputManager::Instance().Destroy();
}

void MapCameraController::InitListenInput() { InputManager::Instance().Init(this); }
void MapCameraController::SetInputState(bool state) {
  InputManager::Instance().canInput = state;
  if (state) return;
  isSwipe = false;          // where the finger goes now, nobody sees
  _continueScroll = false;  // and whoever takes the touches may move the view himself
}

// Placement

Vector3 MapCameraController::GetWorldByGrid(int32_t row, int32_t col) const {
  Vector3 place = MapUtils::GridPosToCameraWorldPos(row, col, object.Forward(), cameraVision->visionDistacne);
  place.y = object.Position().y;
  return place;
}

void MapCameraController::InitCameraPos(int32_t row, int32_t col) {
  SetSceneMinMaxPos(MapUtils::GridPosToWorldPos(0, 0),
                    MapUtils::GridPosToWorldPos(MapConfig::MAP_ROWS - 1, MapConfig::MAP_COLS - 1));
  SetCameraPos(GetWorldByGrid(row, col), false, true);
  InitListenInput();
}

void MapCameraController::SetSceneMinMaxPos(Vector3 sceneMinPos, Vector3 sceneMaxPos) {
  MapConfig::sceneMinPos = sceneMinPos;
  MapConfig::sceneMaxPos = sceneMaxPos;
}

// The middle of the view stays on the scene, so the camera stays as far behind its edges as it looks ahead.
void MapCameraController::UpdateMinMax() {
  Vector3 back = -object.Forward() * cameraVision->visionDistacne;
  Vector3 min = *MapConfig::sceneMinPos + back, max = *MapConfig::sceneMaxPos + back;
  boundXMin = min.x;
  boundZMin = min.z;
  boundXMax = max.x;
  boundZMax = max.z;
}

void MapCameraController::SetCameraPos(Vector3 curPos, bool isFitlerY, bool checkOverflow) {
  if (checkOverflow) {
    UpdateMinMax();
    curPos.x = std::max(boundXMin, std::min(curPos.x, boundXMax));
    curPos.z = std::max(boundZMin, std::min(curPos.z, boundZMax));
  }
  if (!isFitlerY) curPos.y = object.LocalPosition().y;
  object.SetLocalPosition(curPos);
  cameraVision->CameraPosChange();
}

// One finger drags the map, and may flick it on.

Vector3 MapCameraController::GroundUnder(const Gesture& gesture) const {
  return GameCameraUtils::GetWorldPos(*_camera, gesture.position);
}

void MapCameraController::StopGlide() {
  _continueScroll = false;
  _cameScrollInfo.Clear();
  DoSendAutoMoveCallback(false);
}

void MapCameraController::OnTouchStart(const Gesture&) {
  isPinch = isSwipe = false;
  StopGlide();
}

void MapCameraController::OnSwipeStart(const Gesture& gesture) {
  if (isPinch) return;
  _nextSwipePos = object.LocalPosition();
  _prevSwipePos = GroundUnder(gesture);
  _lastSwipeOffset = Vector2(0);
  _lastSwipeSpeed = _lastSwipeTime = 0;
  isSwipe = true;
  StopGlide();
}

void MapCameraController::OnSwipe(const Gesture& gesture) {
  if (isPinch) return;
  // Its beginning was missed while the map took no touches.
  if (!isSwipe) return OnSwipeStart(gesture);
  Vector3 way = _prevSwipePos - GroundUnder(gesture);
  _nextSwipePos += Vector3(way.x, 0, way.z);
  SetCameraPos(_nextSwipePos, false, true);
  _prevSwipePos = GroundUnder(gesture);
  if (gesture.sinceLast <= 0) return;
  const float kept = way == Vector3(0) ? 0 : std::exp(-gesture.sinceLast / flickMemory);
  _lastSwipeOffset = _lastSwipeOffset * kept + Vector2(way.x, way.z);
  _lastSwipeTime = _lastSwipeTime * kept + gesture.sinceLast;
  _lastSwipeSpeed = glm::length(_lastSwipeOffset) / _lastSwipeTime;
}

void MapCameraController::OnSwipeEnd(const Gesture& gesture) {
  if (!isSwipe || isPinch) return;
  isSwipe = false;
  float speed = _lastSwipeSpeed;
  Vector2 direction = _lastSwipeOffset;
  if (speed <= 0) {
    Vector3 way = _prevSwipePos - GroundUnder(gesture);
    direction = {way.x, way.z};
    speed = gesture.sinceLast > 0 ? glm::length(direction) / gesture.sinceLast : 0;
  }
  _cameScrollInfo.Clear();
  _continueScroll = speed > slowestGlide;
  if (!_continueScroll) return;
  float steps = std::ceil(std::log(restSpeed / speed) / std::log(keptSpeed));
  float way = glideStep * speed * (1 - std::pow(keptSpeed, steps + 1)) / (1 - keptSpeed);
  direction = Engine::Normalized(direction);
  _cameScrollInfo.totalTime = glideStep * steps;
  _cameScrollInfo.startPos = object.LocalPosition();
  _cameScrollInfo.endPos = _cameScrollInfo.startPos + way * Vector3(direction.x, 0, direction.y);
}

void MapCameraController::OnPinch() {
  isPinch = true;
  isSwipe = false;
}

void MapCameraController::OnCancel2Fingers(const Gesture&) {
  Engine::Gestures().SetEnabled(true);
  isPinch = isSwipe = false;
}

// Moves by itself

void MapCameraController::MoveToTarget(Engine::Vector2Int gridPos, bool isCheckPos) {
  if (isCheckPos && MapUtils::WorldPosToGridPos(GetVisionCenterPos()) == gridPos) return;
  MoveToTarget(gridPos.x, gridPos.y, 0, nullptr);
}

void MapCameraController::MoveToTarget(int32_t gridX, int32_t gridZ, float speed, MoveCallback callBack) {
  _continueScroll = false;
  AutoMoveToTarget(GetWorldByGrid(gridX, gridZ), speed, std::move(callBack));
}

void MapCameraController::AutoMoveToTarget(Vector3 lookat, float moveSpeed, MoveCallback callback) {
  if (moveSpeed > 0) curMoveSpeed = moveSpeed;
  targetPosition = lookat;
  startPosition = object.Position();
  autoMoveLerpTime = 0;
  DoSendAutoMoveCallback(false);
  onAutoMoveComplete = std::move(callback);
}

void MapCameraController::DoSendAutoMoveCallback(bool autoMoveTargetSuccess) {
  if (MoveCallback callback = std::exchange(onAutoMoveComplete, nullptr))
    callback(autoMoveTargetSuccess, object.LocalPosition());
}

void MapCameraController::ResetAutoMoveCallback(bool notify) {
  if (notify) DoSendAutoMoveCallback(false);
  onAutoMoveComplete = nullptr;
}

void MapCameraController::UpdateController() {
  if (!_camera) return;
  UpdateCameraPos();
  UpdateZoom();
}

void MapCameraController::UpdateCameraPos() {
  if (_continueScroll) {
    isPinch = false;
    auto& [startPos, endPos, currTime, totalTime] = _cameScrollInfo;
    if (currTime < totalTime) {
      currTime += std::clamp(Engine::Time().smoothDelta, 0.0f, longestGlideFrame);
      _nextSwipePos = Engine::Mix(startPos, endPos, InOutExpoEase(currTime, totalTime));
      SetCameraPos(_nextSwipePos, false, true);
    } else {
      _continueScroll = false;
    }
  }
  if (autoMoveLerpTime >= 0) {
    autoMoveLerpTime = std::min(autoMoveLerpTime + curMoveSpeed * autoMoveStep, 1.0f);
    SetCameraPos(Engine::Mix(startPosition, targetPosition, autoMoveLerpTime), false, true);
    if (autoMoveLerpTime < 1) return;
    autoMoveLerpTime = -1;
    DoSendAutoMoveCallback(true);
  }
}

// Field of view

void MapCameraController::SetFov(float fov) { _camera->fieldOfView = fov; }

void MapCameraController::AutoFov(float newTargetFov, float speed, std::function<void()> callback) {
  fovFinishCallback = std::move(callback);
  if (speed > 0) curFovSpeed = 1 / speed;
  targetFov = newTargetFov;
  startFov = _camera->fieldOfView;
  autoFovLerpTime = 0;
}

void MapCameraController::AutoFovUpdate(float elapseSeconds) {
  if (autoFovLerpTime < 0) return;
  autoFovLerpTime = std::min(autoFovLerpTime + curFovSpeed * elapseSeconds, 1.0f);
  SetFov(Engine::Mix(startFov, targetFov, autoFovLerpTime));
  if (autoFovLerpTime < 1) return;
  autoFovLerpTime = -1;
  if (auto callback = std::exchange(fovFinishCallback, nullptr)) callback();
}

void MapCameraController::ScaleOutFov(float scrollWheel, bool isMouse) {
  cameraVision->OnZoom(-(isMouse ? 1 : 0.1f) * scrollWheel);
}
void MapCameraController::ScaleInFov(float scrollWheel, bool isMouse) {
  cameraVision->OnZoom((isMouse ? 1 : 0.1f) * scrollWheel);
}

// With a mouse the wheel zooms, unless it is over a screen that may scroll.
void MapCameraController::UpdateZoom() {
  const Engine::InputState& input = Engine::Input();
  if (!InputManager::Instance().canInput)
    _wheelLeft = 0;
  else if (input.Wheel() != 0 && !IsOverScreen(input.PointerPosition()))
    _wheelLeft += input.Wheel();
  if (cameraVision && _wheelLeft != 0) FollowWheel(input.PointerPosition());
  AutoFovUpdate(Engine::Time().delta);
}

// The view follows the wheel softly, and what is under the pointer stays there.
void MapCameraController::FollowWheel(Vector2 pointer) {
  float part = _wheelLeft * std::min(1.0f, Engine::Time().delta * wheelEase);
  if (std::abs(_wheelLeft) < leastWheel) part = _wheelLeft;
  _wheelLeft -= part;

  // From far away a notch covers more than from near, so it always looks the same.
  float key = cameraVision->visionDistanceXFov, speed = cameraVision->zommSpeed * key / usualKey;
  if (speed == 0) return;
  float nearest = std::min(key, cameraVision->nearestByWheel);
  float farthest = std::max(key, cameraVision->farthestByWheel);
  float next = std::clamp(key + speed * part, nearest, farthest);
  if (next == key) {
    _wheelLeft = 0;
    return;
  }
  Vector3 held = GameCameraUtils::GetWorldPos(*_camera, pointer);
  float rate = (next - key) / cameraVision->zommSpeed;
  if (rate < 0)
    ScaleOutFov(-rate, true);
  else
    ScaleInFov(rate, true);
  Vector3 way = held - GameCameraUtils::GetWorldPos(*_camera, pointer);
  SetCameraPos(object.LocalPosition() + Vector3(way.x, 0, way.z), false, true);
}

Vector3 MapCameraController::GetVisionCenterPos() const {
  return cameraVision ? cameraVision->visionCenter : object.LocalPosition();
}

bool MapCameraController::CityIsInVision(Vector3 worldPos) const {
  return GameCameraUtils::ViewPortContainsPos(_camera, worldPos, cameraVision->cityGridBorder);
}

}  // namespace Code::Map
