/*
 * Turns orders to a soldier into a state and the data that it needs. Each order first fills the
 * shared context and then changes state, and this order matters, because the new state reads its
 * target, land and pace from there. After that the late update drives the current state until Stop
 * is called or the soldier dies.
 */
#include "offline/actors/SAIController.h"

#include "Code/Framework/core/UpdateManager.h"
#include "offline/actors/ActorStates.h"
#include "offline/actors/NpcLand.h"
#include "offline/island/PlayerSoldier.h"

namespace HotFix_Project::VQD {

SAIController::SAIController(Soldier& soldier) : stateMachine(_context) {
  _context.owner = &soldier;
  stateMachine.changeType = Frame::StateChangeType::Immediately;
  stateMachine.AddState(std::make_shared<StandState>());
  stateMachine.AddState(std::make_shared<MoveState>());
  stateMachine.AddState(std::make_shared<AttackState>());
  UpdateManager::AddLateUpdate(lateUpdate);
}

SAIController::~SAIController() { UpdateManager::RemoveLateUpdate(lateUpdate); }

void SAIController::LateUpdate() {
  if (inited && !_context.owner->IsDead()) stateMachine.Update();
}

void SAIController::ChangeToStand() { stateMachine.ChangeState<StandState>(); }

void SAIController::AttackTarget(PlayerSoldier& attackTarget) {
  // His place is noted as it is now; the reference beside it is what leads to him later.
  _context.attackTarget = attackTarget.Position();
  _context.npcAckSoldier = &attackTarget;
  stateMachine.ChangeState<AttackState>();
}

void SAIController::MoveToNpcLandOccupied(NpcLand& targetNpcLand, float armyViewMarchTime) {
  _context.moveToTargetType = MoveToTargetType::LandOccupied;
  _context.targetLand = &targetNpcLand;
  _context.armyViewMarchTime = armyViewMarchTime;
  // This takes the place off the land's list, so it has to be given back with RecycleTargetPos.
  _context.target = targetNpcLand.GetTargetPos(_context.owner->Position());
  stateMachine.ChangeState<MoveState>();
}

void SAIController::MoveToNpcLandPlaceholder(NpcLand& targetNpcLand, float speed) {
  _context.moveToTargetType = MoveToTargetType::LandPlaceholder;
  _context.targetLand = &targetNpcLand;
  _context.placeholderSpeed = speed;
  // The middle of the land is nobody's reserved place, so nothing needs giving back.
  _context.target = targetNpcLand.Center();
  stateMachine.ChangeState<MoveState>();
}

}  // namespace HotFix_Project::VQD
