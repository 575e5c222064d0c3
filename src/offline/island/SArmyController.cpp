/*
 * Sends soldiers against lands and settles the fights there. Automatic targets and the player's
 * own choice both end in ArmyMarchTargetLogic, which keeps one march for each soldier uid and sets
 * a timer for its arrival. That timer, not the walking seen on the island, leads to
 * ArmyMarchFinish, where soldier and land trade one blow each unless the land is already taken.
 * What follows is chosen in SArmyUtils, by the land mode: another march, or the way home.
 */
#include "offline/island/SArmyController.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Random.h"
#include "engine/scene/Object.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/actors/TargetUtils.h"
#include "offline/island/FloatLabelUtils.h"
#include "offline/island/MapDropController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/SGameConfig.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "services/sdk/SDK.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"

namespace HotFix_Project::VQD {

using Engine::Ref, Engine::Vector2Int, Engine::Vector3;

namespace {

constexpr Vector3 signHeight(0, 3.5f, 0);  // of a fight's end

bool Happens(int32_t chanceInTenThousand) {
  // A chance of 500 comes up about 5 times in 100. The lowest roll is 1, so a chance of 0 never
  // happens.
  return Engine::Chance().Between(1, 10001) <= chanceInTenThousand;
}

}  // namespace

SArmyController::SArmyController()
    : _occupiedEffect("Res/Prefabs/Effects/Map/map_land_get.prefab", 1.4f),
      _battleWinEffect("Res/Prefabs/Effects/Map/map_win.prefab", 3.5f),
      _battleLostEffect("Res/Prefabs/Effects/Map/map_lost.prefab", 3.5f) {}

void SArmyController::Dispose() {
  // The timers call back into this controller, so they are cancelled before the marches they
  // belong to are cleared.
  Engine::CancelTimers(&timerOwner);
  armyMarchInfos.Clear();
  _occupiedEffect.Dispose();
  _battleWinEffect.Dispose();
  _battleLostEffect.Dispose();
}

void SArmyController::CreateArmyByAutoTarget(PlayerSoldier* soldier) {
  if (TheIsland().IsInHand(*soldier)) return;  // it goes when it is put down
  NpcLand* target = TargetUtils::TryGetAutoTargetLand();
  // At its own land it finds nothing to do, and asks again.
  if (!target) target = soldier->GetPlaceholderLand();
  if (!target) return;
  ArmyMarchTargetLogic(soldier, target, MapUtils::WorldPosToGridPos(soldier->Position()));
}

// Returns the soldiers that go, or with isLook those that would go, in which case no energy is
// spent and nobody marches. It is empty without a land, without soldiers or without enough energy.
// targetPower is only logged.
std::vector<PlayerSoldier*> SArmyController::CreateArmyByInitiativeTarget(NpcLand* npcLand,
                                                                          int64_t targetPower, bool isLook) {
  if (!npcLand) return {};
  std::vector<PlayerSoldier*> army = TheIsland().actorCtrl->FormationByNpcLand(*npcLand);
  BILog::UserClick("SArmyController.CreateArmyByInitiativeTarget", "", "",
                   {"targetPower=" + Engine::ToText(targetPower),
                    "soldierList.Count=" + Engine::ToText(static_cast<int32_t>(army.size()))});
  if (army.empty()) {
    SCommonUtils::Refuse("tipNoSoldier");
    return army;
  }
  if (isLook) return army;
  int32_t energy = SimulationDataCenter::Instance().playerGameData->GetCurEnergy();
  if (energy < SGameConfig::battleEnergeyCost) {
    SCommonUtils::Refuse("tipNoEnergy");
    // Nobody goes, so it is no army: else it would count as one that is out.
    for (PlayerSoldier* soldier : army) TheIsland().actorCtrl->RemoveInitiativeSoldierByFinishLogic(soldier);
    return {};
  }
  // The energy is paid once for the whole army, however many soldiers march.
  SaveUtils::SaveActionPoint(energy - SGameConfig::battleEnergeyCost);
  for (PlayerSoldier* soldier : army) CreateArmyByInitiativeTargetBySoldier(soldier, npcLand);
  GameSounds::Play(AudioConst::ARMY_RUNNING);
  return army;
}

void SArmyController::CreateArmyByInitiativeTargetBySoldier(PlayerSoldier* soldier, NpcLand* npcLand) {
  ArmyMarchTargetLogic(soldier, npcLand, MapUtils::WorldPosToGridPos(soldier->Position()));
}

void SArmyController::ArmyMarchTargetLogic(PlayerSoldier* soldier, NpcLand* npcLand, Vector2Int startPos) {
  constexpr float secondsPerLand = 3;
  constexpr float fightTime = 2;  // of the march, in which the soldier is seen fighting
  // A soldier has one march at a time; the timer of an earlier one must not fire for the new one.
  TryRemoveArmyMarchInfo(soldier);
  ArmyMarchInfo march;
  march.soldier = soldier;
  march.npcActor = npcLand;
  march.dist = glm::distance(Engine::Vector2(startPos), Engine::Vector2(npcLand->landPos));
  // From (0, 0) to (3, 4) the distance is 5, so the march takes 15 seconds at a speed of a third.
  // At distance 0 it still takes 3 seconds, which also keeps the division below from dividing by
  // zero.
  march.time = march.dist > 0 ? march.dist * secondsPerLand : secondsPerLand;
  march.speed = march.dist / march.time;
  march.timerHandle =
      Engine::CallAfter(&timerOwner, march.time, [this, uid = soldier->uid] { ArmyMarchFinish(uid); });
  // Of 15 seconds the walk takes 13. A march of 2 seconds or less would leave nothing, so it walks
  // for 1.
  float viewTime = march.time - fightTime;
  // The march is moved away here, so viewTime had to be worked out before.
  armyMarchInfos.Set(soldier->uid, std::move(march));
  npcLand->AddAttackSoldier(soldier);
  soldier->StartMarch(npcLand, viewTime > 0 ? viewTime : 1);
}

void SArmyController::TryRemoveArmyMarchInfo(PlayerSoldier* soldier) {
  ArmyMarchInfo* march = armyMarchInfos.Find(soldier->uid);
  if (!march) return;
  // The handle lives in the record, so it is cancelled before the record is removed.
  march->timerHandle.Cancel();
  armyMarchInfos.Remove(soldier->uid);
}

void SArmyController::ArmyMarchFinish(int32_t soldierUid) {
  // Copied and removed before anything else, because the steps below may start a new march under
  // the same uid, and that one must stay.
  const ArmyMarchInfo march = armyMarchInfos.Get(soldierUid);
  armyMarchInfos.Remove(soldierUid);
  PlayerSoldier* soldier = march.soldier;
  NpcLand* land = march.npcActor;
  if (!soldier || soldier->IsDead() || !land) return;
  if (land->LandData() || land->IsDead()) soldier->IsMarch = false;  // somebody was faster
  // A taken land means no fight: the soldier is sent on by TryAutoNext. A land that has fallen but
  // has no land data yet ends the matter here, too.
  if (SArmyUtils::TryAutoNext(land, soldier, AutoTriggetType::MarchFinish) || land->IsDead()) return;
  CalculatingBattleResults(*soldier, *land);
}

// Either may be back in its pool after its last blow, so the rest goes by references that know.
void SArmyController::CalculatingBattleResults(PlayerSoldier& attacker, NpcLand& land) {
  const Ref<PlayerSoldier> soldier = &attacker;
  const bool isCritical = Happens(SGameConfig::criticalAttack);
  const int64_t damage = attacker.CurPower() * (isCritical ? 2 : 1);
  // Read before the land is hit, so the order of the blows doesn't matter: a soldier of 100
  // against a land of 80 wins and still loses 80, which leaves 20.
  const int64_t counter = land.CurPower();  // also of a land that falls now
  FloatLabelUtils::ShowDamageLabel("-" + Engine::ToText(damage), land.Center(), isCritical);
  land.TakeDamage(damage);
  attacker.TakeDamage(counter * (Happens(SGameConfig::criticalEnemyAttack) ? 2 : 1));
  if (soldier && !soldier->IsDead()) {
    soldier->IsMarch = false;
    soldier->RefreshMarchState(false);
  }
  if (!land.IsDead()) {
    // Soldiers join this list when they set off, so the fight isn't lost while one of them is
    // alive, even if it is still on its way.
    const bool isLost = std::ranges::none_of(land.GetAttackerList(),
                                             [](const auto& other) { return other && !other->IsDead(); });
    if (isLost) BattleLost(land);
    return;
  }
  BattleWin(land);
  // The taking is reported before the attackers are told, since TryAutoNext sends nobody on from a
  // land without land data.
  TheIsland().mapCtrl->OccupiedLandSuccess(&land);
  TargetUtils::OccupiedLandSuccess(&land);
  NoticyAttackerChangeTarget(land);
}

void SArmyController::BattleLost(NpcLand& land) {
  GameSounds::Play(AudioConst::BATTLE_LOSE);
  _battleLostEffect.ShowEffect(land.Center() + signHeight);
}

void SArmyController::BattleWin(NpcLand& land) {
  const Vector3 place = land.Center();
  _occupiedEffect.ShowEffect(place);
  _battleWinEffect.ShowEffect(place + signHeight);
  // A reward of 50 is normally dropped as 50 gold; the rare case puts 100 into a chest instead.
  if (Happens(SGameConfig::criticalReward)) {
    TheIsland().dropCtrl->AddChestDrop(land.index, place, 2 * land.landNpcMeta->reward);
    GameSounds::Play(AudioConst::BATTLE_WIN);  // a fanfare for what is rare
  } else {
    TheIsland().dropCtrl->DropGold(place, land.landNpcMeta->reward);
    SCommonUtils::PlaySound(SAudioConst::BattleVictory);
  }
}

// The winner goes on, too. Those still on their way find the land taken when their march ends.
void SArmyController::NoticyAttackerChangeTarget(NpcLand& land) {
  // A copy, because sending a soldier on may change the land's own list during the loop.
  const std::vector<Ref<PlayerSoldier>> attackers = land.GetAttackerList();
  for (const Ref<PlayerSoldier>& soldier : attackers)
    if (soldier && !soldier->IsDead() && !soldier->CheckIsMoveState())
      SArmyUtils::TryAutoNext(&land, soldier, AutoTriggetType::AttackerChangeTarget);
  land.RemoveAllAttacker();
}

void SArmyUtils::InitiativeMarch(NpcLand* npcLand) {
  TheIsland().armyCtrl->CreateArmyByInitiativeTarget(npcLand, npcLand->CurPower(), false);
}

void SArmyUtils::TryAutoMarch(PlayerSoldier* soldier, AutoTriggetType autoTriggetType) {
  if (!soldier) return;
  // In automatic mode the soldier looks for its next target. Otherwise LandPlaceholder means that
  // it has reached its own land, so its way is finished, and any other trigger sends it home.
  if (TheIsland().mapCtrl->LandMode() == MapOccupiedLandMode::Auto) {
    TheIsland().armyCtrl->CreateArmyByAutoTarget(soldier);
  } else if (autoTriggetType == AutoTriggetType::LandPlaceholder) {
    soldier->MoveToLandFinish();
  } else {
    TryAutoMoveToLand(soldier, false);
  }
}

// True means that the land was already taken and the soldier has been dealt with, so the caller
// must not let it fight.
bool SArmyUtils::TryAutoNext(NpcLand* npcActor, PlayerSoldier* soldier, AutoTriggetType autoTriggetType) {
  if (!npcActor->LandData()) return false;
  TryAutoMarch(soldier, autoTriggetType);
  return true;
}

void SArmyUtils::TryAutoMoveToLand(PlayerSoldier* soldier, bool isSetToTargetPos) {
  constexpr float near = 0.1f, walkingSpeed = 1;
  NpcLand* home = soldier->GetPlaceholderLand();
  if (!home) home = TheIsland().actorCtrl->GetWaitPlaceholderNpcLand(soldier);
  if (!home) return Debug::LogError("SArmyUtils try get npc land target ,but targetNpcLand is null!!!!! ");
  // Puts the soldier straight onto its land without walking, which SetToLand can do only if the
  // land has its data.
  if (isSetToTargetPos && home->LandData()) return soldier->SetToLand(home);
  const Vector3 place = soldier->Position();
  // Already at home, in the same cell and within 0.1 of its centre: there is nothing to walk, so
  // the soldier is only taken off the list of those that are out.
  if (MapUtils::WorldPosToGridPos(place) == home->landPos && glm::distance(place, home->Center()) <= near)
    return TheIsland().actorCtrl->RemoveInitiativeSoldierByFinishLogic(soldier);
  soldier->MoveToNpcLandPlaceholder(home, walkingSpeed);
}

}  // namespace HotFix_Project::VQD
