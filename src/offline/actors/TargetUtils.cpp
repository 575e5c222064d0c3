/*
 * Remembers the land to attack next, as an index into the land list and as the land last found for
 * it. TryGetAutoTargetLand refreshes the land from the index, and OccupiedLandSuccess only moves
 * the index on, so CurTargetLand still gives the taken land until the next lookup.
 */
#include "offline/actors/TargetUtils.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Global.h"
#include "offline/actors/SActorController.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"

namespace HotFix_Project::VQD {

namespace {
constinit Engine::Global<Engine::Ref<NpcLand>> curTargetLand;
}

NpcLand* TargetUtils::CurTargetLand() { return *curTargetLand; }

NpcLand* TargetUtils::TryGetAutoTargetLand() {
  const SMapManager& island = SMapManager::Instance();
  if (island.mapCtrl->LandMode() == MapOccupiedLandMode::Initiative)
    Debug::LogError("TargetUtils TryGetAutoTargetLand 当前已经不在自动模式,不应该走此方法!!!!!!!!!");
  *curTargetLand =
      island.actorCtrl->GetUnoccupiedNpcLandByPos(island.mapCtrl->TryGetLandPos(curTargetLandListIndex));
  return *curTargetLand;
}

void TargetUtils::OccupiedLandSuccess(NpcLand* npcLand) {
  // Other lands that fall leave the index where it is.
  if (npcLand && npcLand == CurTargetLand()) curTargetLandListIndex = curTargetLandListIndex + 1;
}

void TargetUtils::AutoAttackLandModeFinish() {
  curTargetLandListIndex = 0;
  *curTargetLand = nullptr;
}

}  // namespace HotFix_Project::VQD
