/*
 * Moves an object along an arc frame by frame, and computes points on straight and bent paths.
 * Fire sets the ends and the height; Update then goes on by speed times the frame's time until the
 * way over the ground is used up, and calls finishCallBack. The curve functions keep no state.
 */
#include "map/draw/Trajectory.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using Engine::Vector3;

void Trajectory::Fire(Vector3 start, Vector3 stop) {
  if (!_tran) return;
  _startPos = start;
  _stopPos = stop;
  height = glm::distance(start, stop) * currHeight / maxDistance;
  _angleToStop = GetAngleToStop(start, stop);
  _totalDistance = std::hypot(stop.x - start.x, stop.z - start.z);
  _curDistance = 0;
  isFiring = true;
  _tran->SetPosition(start);
  _tran->SetLocalAngles({-rotateX, _angleToStop, 0});
  _tran->SetActive(true);
}

void Trajectory::Update() {
  if (!isFiring || !_tran) return;
  _curDistance = std::min(_curDistance + speed * Engine::Time().delta, _totalDistance);
  // A shot straight up or down has no way over the ground and arrives at the first Update.
  float share = _totalDistance > 0 ? _curDistance / _totalDistance : 1;
  Vector3 place = Engine::Mix(_startPos, _stopPos, share);
  // A parabola: 0 at both ends, the full height halfway, 0.75 of it after a quarter.
  place.y += 4 * height * share * (1 - share);
  _tran->SetPosition(place);
  _tran->SetLocalAngles({(2 * share - 1) * rotateX, _angleToStop, 0});
  if (!IsArrived()) return;
  // Cleared before the call, so that the callback may Fire again.
  isFiring = false;
  finishCallBack();
}

float Trajectory::GetAngleToStop(Vector3 startPos, Vector3 stopPos) {
  return glm::degrees(std::atan2(stopPos.x - startPos.x, stopPos.z - startPos.z));
}

namespace {
bool IsOnTheWay(float t) { return t >= 0 && t <= 1; }
}  // namespace

Vector3 BezierUtil::LerpPosition(Vector3 from, Vector3 to, float t) {
  return IsOnTheWay(t) ? Engine::Mix(from, to, t) : Vector3(0);
}

Vector3 BezierUtil::LerpPosition(Vector3 from, Vector3 middle, Vector3 to, float t) {
  if (!IsOnTheWay(t)) return Vector3(0);
  return (1 - t) * (1 - t) * from + 2 * t * (1 - t) * middle + t * t * to;
}

Vector3 BezierUtil::LerpDirection(Vector3 from, Vector3 middle, Vector3 to, float t) {
  // Half of the curve's derivative: good for the direction, not for the speed.
  return IsOnTheWay(t) ? (t - 1) * from + (1 - 2 * t) * middle + t * to : Vector3(0);
}

Vector3 BezierUtil::GetMiddlePosition(Vector3 from, Vector3 to, float distance) {
  if (distance < 0) distance = glm::distance(from, to);
  // A way of 20 is raised by 6; from about 33 on the raise stays at 10.
  return (from + to) / 2.0f + Vector3(0, std::min(maxHeight, distance * curveRate), 0);
}

}  // namespace HotFix_Project
