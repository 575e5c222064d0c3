/*
 * Picks one of eight directions for a soldier from its own place and its target's, and starts the
 * matching clip. SetDirState goes by GetDirNew, which projects both places onto the screen and
 * compares the slope between them with two limits. GetDirection uses an angle on the screen and a
 * table of angles instead, and GetDir the target's place relative to an object's own axes, without
 * the camera.
 */
#include "map/draw/ActorUtils.h"

#include <cmath>

#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"

namespace HotFix_Project::VQD {

using Engine::Vector2, Engine::Vector3;

void ActorUtils::SetDirState(ActorAnimController* animCtrl, Engine::Object* dirTr, Vector3 start,
                             Vector3 target, ActorAnimController::State state, Vector3 dir) {
  if (!animCtrl) return;
  animCtrl->SetAnimDirection(GetDirNew(start, target));
  animCtrl->SetAnimState(state);
  if (dirTr && dir != Vector3(0)) dirTr->SetForward(dir);
  // Comes last, because it plays the name that the two setters have just put together.
  animCtrl->PlayAnim();
}

Vector2 ActorUtils::GetScreenPosition(Vector3 position) {
  const Engine::Camera* camera = Engine::Camera::Main();
  // Without a camera the ground seen from above stands in, with z as up.
  return camera ? Vector2(camera->WorldToScreen(position)) : Vector2(position.x, position.z);
}

Direction ActorUtils::GetDirNew(Vector3 startPos, Vector3 target) {
  Vector2 from = GetScreenPosition(startPos), to = GetScreenPosition(target);
  return GetDirectionByTan(to.x, to.y, from.x, from.y);
}

Direction ActorUtils::GetDirectionByTan(double targetX, double targetY, double currentX, double currentY) {
  // The tangents of 22.5 and 67.5 degrees cut the circle into eight sectors of 45. With dx 10, a
  // dy of 3 gives E, 10 gives NE and -30 gives S. Straight up or down the slope is infinite, which
  // gives N or S.
  constexpr double tan22 = 0.41421356237309503, tan67 = 2.414213562373095;
  double dx = targetX - currentX, dy = targetY - currentY;
  double slope = std::abs(dy / dx);  // no number at the same place, which no comparison accepts
  if (dy > 0 && slope >= tan67) return Direction::N;
  if (dy < 0 && slope >= tan67) return Direction::S;
  if (slope <= tan22) return dx >= 0 ? Direction::E : Direction::W;
  if (slope > tan22 && dx > 0) return dy >= 0 ? Direction::NE : Direction::SE;
  if (slope > tan22 && dx < 0) return dy >= 0 ? Direction::NW : Direction::SW;
  return Direction::S;
}

// Other ways to tell

Direction ActorUtils::GetDirection(Vector3 start, Vector3 target) {
  return GetDirByAngle(ClockwiseAngleOf3Points(GetScreenPosition(start - Vector3(0, 0, 1)),
                                               GetScreenPosition(start), GetScreenPosition(target)));
}

float ActorUtils::ClockwiseAngleOf3Points(Vector2 a, Vector2 b, Vector2 c) {
  Vector2 u = a - b, v = c - b;
  float cross = u.x * v.y - u.y * v.x;
  float angle = glm::degrees(std::atan2(std::abs(cross), glm::dot(u, v)));
  // With y up, a negative cross product means that c lies clockwise from a. For a below b, a
  // target to the left gives 90 and one to the right 360 - 90 = 270.
  if (cross < 0) return angle;
  return angle > 0 ? 360 - angle : 0;
}

Direction ActorUtils::GetDirByAngle(float angle) {
  struct Entry {
    float angle;
    Direction direction;
  };
  constexpr Entry _angleToDirectionMap[] = {{0, Direction::SE},   {51, Direction::S},   {110, Direction::SW},
                                            {153, Direction::W},  {190, Direction::NW}, {220, Direction::N},
                                            {290, Direction::NE}, {357, Direction::E}};
  const Entry* nearest = _angleToDirectionMap;
  // The nearest entry wins: 90 is 39 away from 51 but 20 from 110, so it gives SW.
  for (const Entry& entry : _angleToDirectionMap)
    if (std::abs(entry.angle - angle) < std::abs(nearest->angle - angle)) nearest = &entry;
  return nearest->direction;
}

Direction ActorUtils::GetDir(const Engine::Object& tr, Vector3 targetPosition) {
  Vector3 toTarget = Engine::Normalized(targetPosition - tr.Position());
  bool isAhead = glm::dot(toTarget, tr.Forward()) > 0;
  float right = glm::dot(toTarget, tr.Right());
  // The wide limits must be tried first, since the narrow ones below would also accept these
  // values. A target at 0.3 and behind gives SE.
  if (right > 0.5f) return Direction::E;
  if (right < -0.5f) return Direction::W;
  if (right >= 0.2f) return isAhead ? Direction::NE : Direction::SE;
  if (right <= -0.2f) return isAhead ? Direction::NW : Direction::SW;
  return isAhead ? Direction::N : Direction::S;
}

}  // namespace HotFix_Project::VQD
