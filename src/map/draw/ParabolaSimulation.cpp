/*
 * Throws an object along arcs through a list of targets, one after another. StartMove begins with
 * the first; Update moves the object, waits detonateDelay after an arc and throws on to the next
 * target. After the last one it resets and calls TargetOnArriveHandler.
 */
#include "map/draw/ParabolaSimulation.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace HotFix_Project {

using Engine::Vector3;

void ParabolaSimulation::Describe(Engine::Fields& fields) {
  fields("gravity", gravity);
  fields("detonateDelay", detonateDelay);
  fields("target", target);
  fields("enableRotSimulation", enableRotSimulation);
  fields("yRotUnchanged", yRotUnchanged);
  fields("zRotUnchanged", zRotUnchanged);
}

void ParabolaSimulation::StartMove() {
  idx = 0;
  if (!target.empty()) Throw(target[0]);
}

void ParabolaSimulation::Throw(Vector3 desiredPosition) {
  Vector3 start = object.Position(), way = desiredPosition - start;
  float height = glm::length(Vector3(way.x, 0, way.z)) / 3;  // over the middle
  Vector3 top = (start + desiredPosition) / 2.0f + Vector3(0, height, 0);
  // With a position of a*t*t + b*t + c, t = 0 gives the start, 0.5 the top and 1 the target.
  a = 2.0f * (start + desiredPosition - 2.0f * top);
  b = 4.0f * top - 3.0f * start - desiredPosition;
  c = start;
  // Twice the fall time from the top: a target 9 away on the level has height 3, and a gravity of
  // 6 then gives 2 seconds.
  flightDuration = 2 * std::sqrt(2 * height / gravity);
  flightTime = 0;
  thrown = true;
  auto turn = [] { return Engine::Chance().Between(-180.0f, 180.0f); };
  deltaAngles = {turn(), yRotUnchanged ? 0 : turn(), zRotUnchanged ? 0 : turn()};
}

void ParabolaSimulation::ResetData() {
  thrown = false;
  flightTime = flightDuration = 0;
}

std::vector<Vector3> ParabolaSimulation::GetTrajectory(int32_t segmentsCount) const {
  std::vector<Vector3> points;
  // segmentsCount counts points: 5 give t = 0, 0.25, 0.5, 0.75 and 1.
  for (int32_t i = 0; i < segmentsCount; i++)
    points.push_back(
        SamplePosition(static_cast<float>(i) / static_cast<float>(std::max(segmentsCount - 1, 1))));
  return points;
}

void ParabolaSimulation::Update() {
  if (!thrown) return;
  // Taken before the time is added, so the frame that passes the end still samples t = 1.
  bool flew = flightTime < flightDuration;
  flightTime += Engine::Time().delta;
  if (flew) {
    object.SetPosition(SamplePosition(std::min(flightTime / flightDuration, 1.0f)));
    if (enableRotSimulation) object.SetLocalAngles(object.LocalAngles() + deltaAngles * Engine::Time().delta);
  }
  if (flightTime < flightDuration + detonateDelay) return;
  if (++idx < target.size()) return Throw(target[idx]);
  // Comes before the handler, so a throw started there is not reset.
  ResetData();
  TargetOnArriveHandler();
}

}  // namespace HotFix_Project
