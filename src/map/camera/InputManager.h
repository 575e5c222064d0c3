// The gate between touches and the map's camera. The map opens and closes it.
#pragma once

#include "Code/Framework/core/Singleton.h"
#include "engine/base/Ref.h"

namespace Engine {
struct Gesture;
}

namespace Code::Map {

class MapCameraController;

class InputManager : public ::Frame::Utils::Singl<InputManager> {
 public:
  bool canInput = false;

  void Init(MapCameraController* camCtrl);
  void Destroy() { canInput = false; }

  void OnTouchStart(const Engine::Gesture& gesture);
  void OnCancel2Fingers(const Engine::Gesture& gesture);
  void OnSwipeStart(const Engine::Gesture& gesture);
  void OnSwipe(const Engine::Gesture& gesture);
  void OnSwipeEnd(const Engine::Gesture& gesture);
  void OnPinch();  // however it moves, and its end

 private:
  MapCameraController* Camera() const;  // none while the map takes no touches
  Engine::Ref<MapCameraController> _camCtrl;
};

}  // namespace Code::Map
