// Which of the eight pictures of a soldier shows it looking from one place to another. What counts is where
// both are on the screen, so that north is up whatever the camera does.
#pragma once

#include "map/draw/ActorAnimController.h"

namespace Engine {
class Object;
}

namespace HotFix_Project::VQD {

struct ActorUtils {
  // Turns the soldier and plays the clip. Nothing happens without an animation.
  static void SetDirState(ActorAnimController* animCtrl, Engine::Object* dirTr, Engine::Vector3 start,
                          Engine::Vector3 target, ActorAnimController::State state, Engine::Vector3 dir);

  static Direction GetDirNew(Engine::Vector3 startPos, Engine::Vector3 target);
  static Engine::Vector2 GetScreenPosition(Engine::Vector3 position);
  static Direction GetDirectionByTan(double targetX, double targetY, double currentX, double currentY);

  // The same by an angle on the ground, from the south-east clockwise, and by where the target is for
  // somebody who looks along an object's forward axis.
  static Direction GetDirection(Engine::Vector3 start, Engine::Vector3 target);
  static float ClockwiseAngleOf3Points(Engine::Vector2 a, Engine::Vector2 b, Engine::Vector2 c);
  static Direction GetDirByAngle(float angle);
  static Direction GetDir(const Engine::Object& tr, Engine::Vector3 targetPosition);
};

}  // namespace HotFix_Project::VQD
