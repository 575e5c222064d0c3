/*
 * Shows and sounds what happens to soldiers, with one set of effects for the player's and another
 * for the defenders. The soldier's class picks the set, the settings pick how a hit looks, and his
 * type and level pick the weapon that is heard. Targets are read from the soldier's state context,
 * so that has to be filled before an attack is shown.
 */
#include "offline/actors/ActorEffects.h"

#include "config/OfflineTables.h"
#include "map/flow/MapMusic.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SAIController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

using Engine::Vector3, Game::Meta::MetaDemo_Setting, Game::Meta::MetaDemo_Soldier;

// Healing and the defenders' appearance last as long as the soldiers' own appearance, and both
// kinds of death share one time.
ActorEffects::ActorEffects()
    : _soldierSpawnEffect(SMapConst::MapSoldierSpawnEffect, SMapConst::MapSoldierSpawnEffectTime),
      _npcSpawnEffect(SMapConst::MapNpcSpawnEffect, SMapConst::MapSoldierSpawnEffectTime),
      _soldierDeadEffect(SMapConst::MapSoldierDeadEffect, SMapConst::MapSoldierDeadEffectTime),
      _npcDeadEffect(SMapConst::MapNpcDeadEffect, SMapConst::MapSoldierDeadEffectTime),
      _soldierAckEffect(SMapConst::MapSoldierAckEffect, SMapConst::MapSoldierAckEffectTime),
      _npcAckEffect(SMapConst::MapNpcAckEffect, SMapConst::MapNpcAckEffectTime),
      _cureEffect(SMapConst::MapCureEffect, SMapConst::MapSoldierSpawnEffectTime) {}

void ActorEffects::OnActorSpawn(const Soldier& soldier) {
  // Whoever is not a PlayerSoldier counts as a defender.
  const bool isOwn = dynamic_cast<const PlayerSoldier*>(&soldier);
  (isOwn ? _soldierSpawnEffect : _npcSpawnEffect).ShowEffect(soldier.Position());
}

void ActorEffects::OnActorFalls(const Soldier& soldier) {
  const bool isOwn = dynamic_cast<const PlayerSoldier*>(&soldier);
  (isOwn ? _soldierDeadEffect : _npcDeadEffect).ShowEffect(soldier.Position());
}

// A common blow is heard first and the weapon on top of it. A soldier without table data has just
// the common blow.
void ActorEffects::PlayAttackSound(const Soldier& soldier) {
  SCommonUtils::PlayOneOf(SAudioConst::AttackSoundsList);
  MapMusic::HearBlows();
  const MetaDemo_Soldier* meta = soldier.soldierInfo ? soldier.soldierInfo->meta : nullptr;
  if (!meta) return;
  constexpr int32_t infantry = 1, cavalry = 2, archers = 3, lastWithForks = 2;  // types, a level
  if (meta->type == archers) return SCommonUtils::PlayOneOf(SAudioConst::BowSoundsList);
  // Infantry of level 2 still has staffs; from level 3 on it sounds like cavalry, with blades.
  if (meta->type == infantry && meta->level <= lastWithForks)
    return SCommonUtils::PlayOneOf(SAudioConst::StaffSoundsList);
  if (meta->type == infantry || meta->type == cavalry) SCommonUtils::PlayOneOf(SAudioConst::BladeSoundsList);
}

void ActorEffects::PlaySoldierAttackEffect(PlayerSoldier* soldier) {
  Vector3 point = soldier->aiManager->GetContext().attackTarget;
  // One or the other: the soldier plays his own effect at the target, or the shared one is shown
  // there.
  if (MetaDemo_Setting::Inst()->soldierHitEffectMode) {
    soldier->PlayAttackEffect(point);
  } else {
    _soldierAckEffect.ShowEffect(point);
  }
  PlayAttackSound(*soldier);
}

void ActorEffects::PlayNpcAttackEffect(NpcSoldier* npcSoldier) {
  const ActorStateContext& context = npcSoldier->aiManager->GetContext();
  // An attacker is struck where he is seen, which can differ from his place on the map; without
  // one the stored target has to do.
  Vector3 point = context.npcAckSoldier ? context.npcAckSoldier->SeenAt() : context.attackTarget;
  if (MetaDemo_Setting::Inst()->soldierHitEffectMode) {
    npcSoldier->PlayAttackEffect(point);
  } else {
    _npcAckEffect.ShowEffect(point);
  }
  PlayAttackSound(*npcSoldier);
}

void ActorEffects::ShowCureEffect(PlayerSoldier* playerSoldier) {
  _cureEffect.ShowEffect(playerSoldier->Position());
}

}  // namespace HotFix_Project::VQD
