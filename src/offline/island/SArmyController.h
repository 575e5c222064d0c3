// Carries the player's soldiers to the lands that they attack, and settles the fights. A march is a timer,
// which alone decides when the fight happens; the soldier that is seen walking gets there a little earlier,
// so that it is seen fighting, too.
#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Timer.h"
#include "map/draw/MapArmyBattleEffect.h"

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

// One soldier on its way to attack.
struct ArmyMarchInfo {
  Engine::Ref<PlayerSoldier> soldier;
  Engine::Ref<NpcLand> npcActor;  // the target
  float time = 0;                 // seconds, in all
  float dist = 0;                 // tiles, in a straight line
  float speed = 0;
  Engine::TimerHandle timerHandle;
};

class SArmyController : public IMapController {
 public:
  SArmyController();
  void Dispose() override;

  // By the soldiers' uids.
  const Engine::OrderedMap<int32_t, ArmyMarchInfo>& GetArmyMarchData() const { return armyMarchInfos; }
  int32_t MarchCount() const { return static_cast<int32_t>(armyMarchInfos.Count()); }

  void CreateArmyByAutoTarget(PlayerSoldier* soldier);  // the soldier goes to the next land by itself
  // The player's order: the soldiers of the land's preview go, for one payment of energy. With isLook they
  // are only named.
  std::vector<PlayerSoldier*> CreateArmyByInitiativeTarget(NpcLand* npcLand, int64_t targetPower,
                                                           bool isLook);
  void CreateArmyByInitiativeTargetBySoldier(PlayerSoldier* soldier, NpcLand* npcLand);
  void ArmyMarchTargetLogic(PlayerSoldier* soldier, NpcLand* npcLand, Engine::Vector2Int startPos);
  void TryRemoveArmyMarchInfo(PlayerSoldier* soldier);

 private:
  void ArmyMarchFinish(int32_t soldierUid);
  void CalculatingBattleResults(PlayerSoldier& soldier, NpcLand& land);
  void BattleWin(NpcLand& land);
  void BattleLost(NpcLand& land);
  void NoticyAttackerChangeTarget(NpcLand& land);

  Engine::OrderedMap<int32_t, ArmyMarchInfo> armyMarchInfos;
  MapArmyBattleEffect _occupiedEffect, _battleWinEffect, _battleLostEffect;
  Engine::Referable timerOwner;
};

}  // namespace HotFix_Project::VQD
