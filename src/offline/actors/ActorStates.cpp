#include "offline/actors/ActorStates.h"

#include "Code/Framework/core/UpdateManager.h"
#include "engine/scene/Object.h"
#include "offline/actors/ActorUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyUtils.h"

namespace HotFix_Project::VQD {

using Engine::Vector3;

namespace {
constexpr float noticeDistance = 0.5f;
}

void StandState::OnEnter() {
  Soldier& owner = *context->owner;
  if (owner.Lossless()) owner.SetBarState(false);
  if (!owner.animCtrl) return;
  owner.animCtrl->SetAnimState(ActorAnimController::State::stand);
  owner.animCtrl->PlayAnim();
}

// Walking

void MoveState::OnEnter() {
  Soldier& owner = *context->owner;
  if (owner.Lossless()) owner.SetBarState(false);
  targetPosition = context->target;
  currPos = owner.Position();
  dir = Engine::Normalized(targetPosition - currPos);
  speed = context->moveToTargetType == MoveToTargetType::LandOccupied
              ? glm::distance(currPos, targetPosition) / context->armyViewMarchTime
              : context->placeholderSpeed;
  isNoticed = false;
  ActorUtils::SetDirState(owner.animCtrl, owner.dirTr, currPos, targetPosition,
                          ActorAnimController::State::move, dir);
}

void MoveState::OnUpdate() {
  Soldier& owner = *context->owner;
  currPos += dir * speed * UpdateManager::deltaTime();
  if (owner.rootTr) owner.rootTr->SetLocalPosition(currPos);
  owner.RefreshBarPos();
  if (!isNoticed && glm::distance(currPos, targetPosition) <= noticeDistance) NoticeLand();
  // There once it has passed the place; who stands on it already is there, too.
  bool hasPassed = glm::dot(Engine::Normalized(targetPosition - currPos), dir) < 0;
  if (hasPassed || dir == Vector3(0)) ReachTaget();
}

void MoveState::NoticeLand() {
  auto* soldier = dynamic_cast<PlayerSoldier*>(context->owner);
  if (!soldier || context->moveToTargetType != MoveToTargetType::LandOccupied) return;
  isNoticed = true;
  if (context->targetLand) context->targetLand->AttackState(soldier);
}

void MoveState::ReachTaget() {
  auto* soldier = dynamic_cast<PlayerSoldier*>(context->owner);
  if (!soldier) return;
  if (context->moveToTargetType == MoveToTargetType::LandPlaceholder) {
    soldier->ToStandState();
    return SArmyUtils::TryAutoMarch(soldier, AutoTriggetType::LandPlaceholder);
  }
  NpcLand* land = context->targetLand;
  if (!land || SArmyUtils::TryAutoNext(land, soldier, AutoTriggetType::LandOccupied)) return;
  context->attackTarget = land->Center();
  context->soldierAckTarget = land;
  machine->ChangeState<VQD::AttackState>();
}

// Fighting

void AttackState::OnEnter() {
  Soldier& owner = *context->owner;
  Vector3 position = owner.Position();
  ActorUtils::SetDirState(owner.animCtrl, owner.dirTr, position, context->attackTarget,
                          ActorAnimController::State::attack,
                          Engine::Normalized(context->attackTarget - position));
  owner.SetBarState(true);
}

}  // namespace HotFix_Project::VQD
