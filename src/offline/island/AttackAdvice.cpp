#include "offline/island/AttackAdvice.h"

#include <algorithm>

#include "config/OfflineTables.h"
#include "engine/base/Text.h"
#include "map/draw/MapCityUtils.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/actors/SActorController.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SMapController.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Key;

namespace {

SMapManager& Island() { return SMapManager::Instance(); }

template <class... Values>
std::string Tell(std::string_view key, const Values&... values) {
  return Engine::FormatLeniently(MetaDemo_Key::GetStrByKey(key), {values...});
}

std::string WhyNobodyMarches() {
  if (Island().armyCtrl->MarchCount() >= SGameConfig::maxMarchSoldierCount)
    return Tell("tipAllMarchersOut", SGameConfig::maxMarchSoldierCount);
  const auto& soldiers = Island().actorCtrl->AllPlayerSoldier();
  const bool isSomebodyHurt = std::any_of(soldiers.begin(), soldiers.end(), [](const auto& entry) {
    return entry.second && entry.second->CheckIsStandState() && !entry.second->Lossless();
  });
  return Tell(isSomebodyHurt ? "tipSoldiersHurt" : "tipNoSoldier");
}

}  // namespace

AttackObstacle FindAttackObstacle(const NpcLand& land) {
  const SMapController& map = *Island().mapCtrl;
  const SActorController& actors = *Island().actorCtrl;
  if (!MapCityUtils::CanAttackLand(land.landPos.x, land.landPos.y)) {
    const NpcLand* next = map.FirstLandOnTheWayTo(land);
    return next ? AttackObstacle{Tell("tipLandFirst", next->landNpcMeta->Name()), next}
                : AttackObstacle{Tell("tipCloudsFirst")};
  }
  if (actors.AllPlayerSoldier().Empty()) return {WhyNobodyMarches()};
  if (std::string reason = map.WhyNoAttack(land); !reason.empty()) return {reason};
  if (actors.GetFormationByPower(land, land.CurPower()).empty()) return {WhyNobodyMarches()};
  if (SimulationDataCenter::Instance().playerGameData->GetCurEnergy() < SGameConfig::battleEnergeyCost)
    return {Tell("tipNoEnergy")};
  return {};
}

std::vector<NpcLand*> LandsInReach() {
  std::vector<NpcLand*> lands;
  for (const auto& [index, land] : Island().actorCtrl->AllNpcLand())
    if (!land->LandData() && Island().CheckCanClick(index, land->landPos) &&
        !Island().mapCtrl->IsUnderCloud(land->landPos) &&
        MapCityUtils::CanAttackLand(land->landPos.x, land->landPos.y))
      lands.push_back(land);
  return lands;
}

bool MayAnyLandFall() {
  const SActorController& actors = *Island().actorCtrl;
  return Island().armyCtrl->MarchCount() > 0 || std::ranges::any_of(LandsInReach(), [&](const NpcLand* land) {
           return actors.HaveSoldierByLevel(land->landNpcMeta->condition) &&
                  actors.Foresee(*land, actors.GetFormationByPower(*land, land->CurPower())) !=
                      BattleDifficulty::Hard;
         });
}

}  // namespace HotFix_Project::VQD
