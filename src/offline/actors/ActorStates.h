// What a soldier can be doing.
#pragma once

#include "offline/actors/SAIController.h"

namespace HotFix_Project::VQD {

class StandState : public SAIController::State {
  void OnEnter() override;
};

// In a straight line, at an even speed. Only the player's soldiers walk.
class MoveState : public SAIController::State {
  void OnEnter() override;
  void OnUpdate() override;
  void ShowOnWay();
  void NoticeLand();
  void ReachTaget();

  Engine::Vector3 startPosition{0}, targetPosition{0}, currPos{0}, dir{0};
  float speed = 0;
  Engine::Vector3 legEnd{0};  // of the straight piece of the way that is seen
  bool isNoticed = false;     // the target knows that the soldier is coming
};

// Only looks: what a fight does is settled when the march ends.
class AttackState : public SAIController::State {
  void OnEnter() override;
};

}  // namespace HotFix_Project::VQD
