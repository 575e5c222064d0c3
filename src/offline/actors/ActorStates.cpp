/*
 * Runs what a soldier does from one state to the next: he walks to a target, and there he stands
 * or, at a land to be taken, begins to fight. His place on the map moves in a straight line and
 * decides when he arrives, while the place where he is seen follows a footpath in step with it.
 * The states share the context, so target, land and speed have to be set in it before a state is
 * entered.
 */
#include "offline/actors/ActorStates.h"

#include <algorithm>
#include <cmath>

#include "Code/Framework/core/UpdateManager.h"
#include "engine/scene/Object.h"
#include "map/draw/ActorUtils.h"
#include "map/grid/MapUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/LandGuards.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"

namespace HotFix_Project::VQD {

using Engine::Vector3;

namespace {
// From here on the land is told of the attacker, before he arrives.
constexpr float noticeDistance = 0.5f;
constexpr float mostBeyond = 0.05f;  // the place, however long a frame takes

// At home he doesn't stand in line.
Vector3 PlaceToStand(const Soldier& soldier) {
  // Home counts only when he is practically on its center; a soldier with a home who stands
  // elsewhere is shown where he is.
  constexpr float near = 0.1f;
  const auto* own = dynamic_cast<const PlayerSoldier*>(&soldier);
  const NpcLand* home = own ? own->GetPlaceholderLand() : nullptr;
  const bool isHome = home && glm::distance(home->Center(), soldier.Position()) < near;
  return isHome ? LandGuards::PlaceOn(*home) : soldier.Position();
}

// Beside those who are there already, or will be, and away from who holds the next lands.
Vector3 PlaceToFight(const Soldier& soldier, const NpcLand& land) {
  std::vector<Vector3> taken;
  // The land and its eight neighbours; the land itself is left out below.
  for (int32_t x = -1; x <= 1; x++)
    for (int32_t y = -1; y <= 1; y++) {
      const NpcLand* next = SMapManager::Instance().actorCtrl->GetNpcLandByIndex(
          MapUtils::GetIndexFromGrid(land.landPos + Engine::Vector2Int(x, y)));
      if (next && next != &land && !next->IsDead()) taken.push_back(LandGuards::PlaceOn(*next));
    }
  // The end of the way counts, not the present place, so two who are still walking do not choose
  // the same spot. Who has no way yet takes none.
  for (const Engine::Ref<PlayerSoldier>& other : land.GetAttackerList())
    if (other && other != &soldier && !other->way.Corners().empty()) taken.push_back(other->way.End());
  return Footpath::BesideEnemy(LandGuards::PlaceOn(land), soldier.SeenAt(),
                               SMapManager::Instance().mapCtrl->mainCityWorldPos, taken);
}
}  // namespace

void StandState::OnEnter() {
  Soldier& owner = *context->owner;
  owner.ShowAt(PlaceToStand(owner));
  // The bar goes only if he is unhurt; a wounded soldier keeps it.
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
  // A march on a land has a fixed time, so its speed follows from the distance: 6 units in 3
  // seconds make 2 per second. Other walks have a given speed.
  speed = context->moveToTargetType == MoveToTargetType::LandOccupied
              ? glm::distance(currPos, targetPosition) / context->armyViewMarchTime
              : context->placeholderSpeed;
  isNoticed = false;
  startPosition = currPos;
  const bool isAttack = context->moveToTargetType == MoveToTargetType::LandOccupied && context->targetLand;
  // An attacker is seen to stop beside the enemy, though his place on the map still goes to the
  // target itself.
  owner.way = Footpath(owner.SeenAt(), isAttack ? PlaceToFight(owner, *context->targetLand) : targetPosition,
                       SMapManager::Instance().mapCtrl->mainCityWorldPos);
  // No real leg ends there, so the first call of ShowOnWay sets direction and animation.
  legEnd = Vector3(INFINITY);
  ShowOnWay();
}

void MoveState::ShowOnWay() {
  Soldier& owner = *context->owner;
  const float length = glm::distance(startPosition, targetPosition);
  // The share of the straight line that is behind him is the share of the footpath: 3 of 6 units
  // give 0.5. A walk without length counts as finished, which also avoids dividing by 0.
  const Footpath::Step step = owner.way.At(length > 0 ? glm::distance(startPosition, currPos) / length : 1);
  owner.ShowAt(step.place);
  // On the same leg only the place changes; turning and starting the animation wait for the next
  // corner.
  if (step.to == legEnd) return;
  legEnd = step.to;
  ActorUtils::SetDirState(owner.animCtrl, owner.dirTr, step.from, step.to, ActorAnimController::State::move,
                          Engine::Normalized(step.to - step.from));
}

void MoveState::OnUpdate() {
  Soldier& owner = *context->owner;
  const float left = glm::distance(currPos, targetPosition);
  // A long frame must not carry him far past the target: with 0.2 left and a step of 1 he moves
  // 0.25. The small excess is needed, because arrival is noticed by having passed the place.
  currPos += dir * std::min(speed * UpdateManager::deltaTime(), left + mostBeyond);
  if (owner.rootTr) owner.rootTr->SetLocalPosition(currPos);
  ShowOnWay();
  owner.RefreshBarPos();
  if (!isNoticed && glm::distance(currPos, targetPosition) <= noticeDistance) NoticeLand();
  // There once it has passed the place; who stands on it already is there, too.
  bool hasPassed = glm::dot(Engine::Normalized(targetPosition - currPos), dir) < 0;
  // Past the target, the direction to it points against the walk and the product is negative.
  // Without a distance there is no direction, and the walk would never end but for the second
  // test.
  if (hasPassed || dir == Vector3(0)) ReachTaget();
}

void MoveState::NoticeLand() {
  auto* soldier = dynamic_cast<PlayerSoldier*>(context->owner);
  // Walking to a land of his own alarms nobody.
  if (!soldier || context->moveToTargetType != MoveToTargetType::LandOccupied) return;
  isNoticed = true;
  if (context->targetLand) context->targetLand->AttackState(soldier);
}

void MoveState::ReachTaget() {
  auto* soldier = dynamic_cast<PlayerSoldier*>(context->owner);
  if (!soldier) return;
  if (context->moveToTargetType == MoveToTargetType::LandPlaceholder) {
    // Standing comes first: done afterwards, it would end a march that TryAutoMarch had just
    // begun.
    soldier->ToStandState();
    return SArmyUtils::TryAutoMarch(soldier, AutoTriggetType::LandPlaceholder);
  }
  NpcLand* land = context->targetLand;
  // When he is sent on to another land there is no fight here.
  if (!land || SArmyUtils::TryAutoNext(land, soldier, AutoTriggetType::LandOccupied)) return;
  // AttackState reads the target on entering, so it is stored before the change.
  context->attackTarget = land->Center();
  context->soldierAckTarget = land;
  machine->ChangeState<VQD::AttackState>();
}

// Fighting

void AttackState::OnEnter() {
  Soldier& owner = *context->owner;
  const Vector3 position = owner.SeenAt();
  Vector3 enemy = context->attackTarget;
  // The defender looks at where the attacker will stop, so he need not turn again when the
  // attacker gets there.
  if (context->npcAckSoldier && !context->npcAckSoldier->way.Corners().empty())
    enemy = context->npcAckSoldier->way.End();  // he may still be a step away
  ActorUtils::SetDirState(owner.animCtrl, owner.dirTr, position, enemy, ActorAnimController::State::attack,
                          Engine::Normalized(enemy - position));
  owner.SetBarState(true);
}

}  // namespace HotFix_Project::VQD
