// The flight of an arrow: over the ground at one speed, in an arc that is the higher the longer the shot, its
// head first up, then down. And curves for paths over the map.
#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/scene/Object.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class Trajectory {
 public:
  float rotateX = 45;                          // degrees that it is tilted at the start and at the end
  float speed = 3.3f;                          // units a second
  float maxDistance = 13, currHeight = 1.67f;  // a shot of this length rises so high
  Engine::Callback<> finishCallBack;

  explicit Trajectory(Engine::Object* object) : _tran(object) {}

  void Fire(Engine::Vector3 start, Engine::Vector3 stop);
  void Update();  // once a frame
  void Reset() { isFiring = false; }
  bool IsArrived() const { return _totalDistance <= _curDistance; }

  // Degrees from +z towards +x, from -180 to 180.
  static float GetAngleToStop(Engine::Vector3 startPos, Engine::Vector3 stopPos);

 private:
  Engine::Ref<Engine::Object> _tran;
  Engine::Vector3 _startPos{0}, _stopPos{0};
  float _angleToStop = 0, height = 0, _totalDistance = 0, _curDistance = 0;
  bool isFiring = false;
};

// Straight lines and curves with one bend. Outside of 0 to 1 a position is zero.
struct BezierUtil {
  static constexpr float maxHeight = 10, curveRate = 0.3f;

  static Engine::Vector3 LerpPosition(Engine::Vector3 from, Engine::Vector3 to, float t);
  static Engine::Vector3 LerpPosition(Engine::Vector3 from, Engine::Vector3 middle, Engine::Vector3 to,
                                      float t);
  static Engine::Vector3 LerpDirection(Engine::Vector3 from, Engine::Vector3 to) { return to - from; }
  static Engine::Vector3 LerpDirection(Engine::Vector3 from, Engine::Vector3 middle, Engine::Vector3 to,
                                       float t);
  // Raised over the middle of the way, the more the longer it is; or by a distance of one's own.
  static Engine::Vector3 GetMiddlePosition(Engine::Vector3 from, Engine::Vector3 to, float distance = -1);
};

}  // namespace HotFix_Project
