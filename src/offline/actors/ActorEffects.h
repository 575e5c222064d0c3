// What is seen and heard of the island's soldiers: they appear, strike, are healed and fall.
#pragma once

#include "map/draw/MapArmyBattleEffect.h"

namespace HotFix_Project::VQD {

class NpcSoldier;
class PlayerSoldier;
class Soldier;

class ActorEffects {
 public:
  void PlaySoldierAttackEffect(PlayerSoldier* soldier);
  void PlayNpcAttackEffect(NpcSoldier* npcSoldier);
  void ShowCureEffect(PlayerSoldier* playerSoldier);

 protected:
  ActorEffects();
  ~ActorEffects() = default;
  void OnActorSpawn(const Soldier& soldier);
  void OnActorFalls(const Soldier& soldier);

 private:
  static void PlayAttackSound(const Soldier& soldier);

  MapArmyBattleEffect _soldierSpawnEffect, _npcSpawnEffect, _soldierDeadEffect, _npcDeadEffect;
  MapArmyBattleEffect _soldierAckEffect, _npcAckEffect, _cureEffect;
};

}  // namespace HotFix_Project::VQD
