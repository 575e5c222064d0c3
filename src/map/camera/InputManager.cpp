/*
 * Hands touches on to the map's camera controller, or drops them when Camera() gives none. Init
 * sets the controller but leaves canInput as it is, so the gate has to be opened separately.
 */
#include "map/camera/InputManager.h"

#include "map/camera/SceneCameraController.h"

namespace Code::Map {

void InputManager::Init(MapCameraController* camCtrl) { _camCtrl = camCtrl; }

// Asked anew for each call: if the gate closes during a swipe, the swipe's end is dropped too.
MapCameraController* InputManager::Camera() const { return canInput ? _camCtrl.Get() : nullptr; }

void InputManager::OnTouchStart(const Engine::Gesture& gesture) {
  if (auto* camera = Camera()) camera->OnTouchStart(gesture);
}
void InputManager::OnCancel2Fingers(const Engine::Gesture& gesture) {
  if (auto* camera = Camera()) camera->OnCancel2Fingers(gesture);
}
void InputManager::OnSwipeStart(const Engine::Gesture& gesture) {
  if (auto* camera = Camera()) camera->OnSwipeStart(gesture);
}
void InputManager::OnSwipe(const Engine::Gesture& gesture) {
  if (auto* camera = Camera()) camera->OnSwipe(gesture);
}
void InputManager::OnSwipeEnd(const Engine::Gesture& gesture) {
  if (auto* camera = Camera()) camera->OnSwipeEnd(gesture);
}
void InputManager::OnPinch() {
  if (auto* camera = Camera()) camera->OnPinch();
}

}  // namespace Code::Map
