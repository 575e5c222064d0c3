#include "offline/island/LandGuards.h"

#include "Code/Framework/utilities/CommonUtil.h"
#include "config/OfflineTables.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/draw/SceneText.h"
#include "engine/scene/Object.h"
#include "engine/scene/Timer.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapResController.h"
#include "offline/SMapManager.h"
#include "offline/actors/ActorAnimController.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/SMapController.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Soldier, Game::Meta::MetaSoldierEffect;

namespace {

constexpr const char* strengthPath = "Res/Prefabs/WorldMap/Items/Strength.prefab";

std::string ModelOf(const NpcLand& land) {
  for (const auto& [soldierId, count] : land.landNpcMeta->soilder)
    if (const MetaDemo_Soldier* row = MetaDemo_Soldier::Get(soldierId))
      return Engine::Format(SMapConst::SoldierModelPath,
                            {SMapManager::Instance().actorCtrl->GetSoldierInfo(*row)->asset});
  return "";
}

}  // namespace

void LandGuards::Begin() {
  End();
  Engine::CallEvery(&timerOwner, 1, 1, Engine::forever, {this, &LandGuards::Look});
}

void LandGuards::End() {
  while (guards.Count() > 0) Leave(guards.begin()->first);
}

bool LandGuards::IsSeenOn(NpcLand& land) {
  return !land.IsDead() && !land.LandData() && land.garrisonSoldierList.empty() &&
         MapCityUtils::CanAttackLand(land.landPos.x, land.landPos.y) &&
         !SMapManager::Instance().mapCtrl->IsUnderCloud(land.landPos);
}

void LandGuards::Look() {
  for (const auto& [index, land] : SMapManager::Instance().actorCtrl->AllNpcLand()) {
    if (!land) continue;
    const bool isThere = guards.Contains(index);
    if (IsSeenOn(*land) == isThere) continue;
    if (isThere) {
      Leave(index);
    } else {
      Stand(*land);
    }
  }
}

void LandGuards::Stand(NpcLand& land) {
  Guard guard;
  guard.path = ModelOf(land);
  guard.model = guard.path.empty() ? nullptr : MapResController::GetMapGameObj(guard.path);
  if (!guard.model) return;
  guard.model->SetActive(true);
  guard.model->SetPosition(land.Center());
  if (auto* body = guard.model->GetBelow<ActorAnimController>(true); body && body->Anim())
    body->Anim()->Play("SE_stand");
  guard.strength = MapResController::GetMapGameObj(strengthPath);
  if (guard.strength) {
    guard.strength->SetActive(true);
    guard.strength->SetPosition(land.Center());
    for (auto* text : guard.strength->GetAllBelow<Engine::SceneText>(true))
      text->text = CommonUtil::GetResourceString(land.Power());
  }
  guards.Set(land.index, guard);
}

void LandGuards::Leave(int32_t landIndex) {
  if (!guards.Contains(landIndex)) return;
  const Guard guard = guards.Get(landIndex);
  guards.Remove(landIndex);
  if (guard.model) MapResController::RecycleMapGameObj(guard.model, guard.path);
  if (guard.strength) MapResController::RecycleMapGameObj(guard.strength, strengthPath);
}

}  // namespace HotFix_Project::VQD
