// The land that the player's soldiers attack next, while they choose by themselves: they take one land after
// the other, from the city outwards.
#pragma once

#include "engine/base/GlobalValue.h"
#include "engine/base/Ref.h"

namespace HotFix_Project::VQD {

class NpcLand;

struct TargetUtils {
  static inline Engine::GlobalValue<int32_t> curTargetLandListIndex{3};

  static NpcLand* CurTargetLand();
  static NpcLand* TryGetAutoTargetLand();  // none while there is nothing to attack
  static void OccupiedLandSuccess(NpcLand* npcLand);
  static void AutoAttackLandModeFinish();
  static void StartFindTargetLand() {}
  static void StopFindTargetLand() {}
};

}  // namespace HotFix_Project::VQD
