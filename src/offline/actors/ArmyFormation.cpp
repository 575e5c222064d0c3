/*
 * Chooses which soldiers go against a land, shows that choice beforehand and keeps the marching
 * ones together as armies. A preview stores its land and soldiers; when the march on that land
 * begins, FormationByNpcLand takes the same soldiers, less those who can no longer go. Armies are
 * kept by number, and each soldier carries the number of his own, so table and soldier have to
 * change together. The number of free marches limits each choice.
 */
#include "offline/actors/ArmyFormation.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "map/grid/MapUtils.h"
#include "offline/SCommonUtils.h"
#include "offline/actors/ActorRegistry.h"
#include "offline/island/PlayerSoldier.h"
#include "offline/island/SArmyController.h"
#include "offline/island/SArmyUtils.h"
#include "offline/island/SMapController.h"
#include "offline/island/SMapManager.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SGameConfig.h"

namespace HotFix_Project::VQD {

using Engine::Ref, Game::Meta::MetaDemo_Setting;

namespace {

// Can be below 0 if more march than the limit allows, so users have to bear that.
int32_t FreeMarches() { return SGameConfig::maxMarchSoldierCount - TheIsland().armyCtrl->MarchCount(); }

}  // namespace

void ArmyFormation::PreviewArmy(int32_t x, int32_t z) {
  NpcLand* land = actors.GetNpcLandByIndex(MapUtils::GetIndexFromGrid(x, z));
  if (!land) return Debug::LogError("PreviewArmy land is null");
  // Lands already held, other modes and single marches have no preview; one that is shown stays as
  // it is.
  if (land->LandData() || TheIsland().mapCtrl->LandMode() != MapOccupiedLandMode::Initiative ||
      !SGameConfig::enableMultiArmyMarch)
    return;
  // Before Choose, which replaces the list: the old soldiers would otherwise stay marked.
  CancelPreviewArmyState();
  isPreviewShown = true;
  Choose(*land);
  for (const Ref<PlayerSoldier>& soldier : previewArmySoldiers) {
    if (!soldier->GetPlaceholderLand())
      Debug::LogError("SActorController OrderList soldier1 GetPlaceholderLand is null");
    soldier->PreviewArmyState(true);
  }
  battleDifficulty = Foresee(*land);
}

// For a preview that found nobody. The choice is tried first, so the preview is built again only
// when somebody can go now; true means that soldiers were added.
bool ArmyFormation::PreviewLatecomers() {
  if (!isPreviewShown || !previewArmySoldiers.empty() || !previewLand ||
      GetFormationByPower(*previewLand, previewLand->CurPower()).empty())
    return false;
  PreviewArmy(previewLand->landPos.x, previewLand->landPos.y);
  return !previewArmySoldiers.empty();
}

void ArmyFormation::Choose(const NpcLand& land) {
  const std::vector<PlayerSoldier*> army = GetFormationByPower(land, land.CurPower());
  previewArmySoldiers.assign(army.begin(), army.end());
  previewLand = &land;
}

BattleDifficulty ArmyFormation::Foresee(const NpcLand& land) const {
  const MetaDemo_Setting& setting = *MetaDemo_Setting::Inst();
  int64_t attackers = 0;
  // The army is chosen by full power but measured by what its soldiers have left, so wounded ones
  // make the fight look harder. 80 against 60 gives about 1.33, which is held against the two
  // limits; exactly the upper one is not Easy yet, exactly the lower one is Hard.
  for (const PlayerSoldier* soldier : GetFormationByPower(land, land.CurPower()))
    attackers += soldier->CurPower();
  const float ratio = static_cast<float>(attackers) / static_cast<float>(land.CurPower());
  if (ratio > setting.powerLevel1) return BattleDifficulty::Easy;
  return ratio <= setting.powerLevel2 ? BattleDifficulty::Hard : BattleDifficulty::Normal;
}

// Takes away the marks but keeps land and soldiers, so a march that follows can still use the
// choice.
void ArmyFormation::CancelPreviewArmyState() {
  isPreviewShown = false;
  for (const Ref<PlayerSoldier>& soldier : previewArmySoldiers)
    if (soldier) soldier->PreviewArmyState(false);
}

// Those without a land first, of equally near ones the stronger; until they are as strong as they have to be.
std::vector<PlayerSoldier*> ArmyFormation::GetFormationByPower(const NpcLand& npcLand,
                                                               int64_t targetPower) const {
  // Each second asks for a hundred lands, and there may be hundreds of soldiers: only who goes is sorted.
  std::vector<std::tuple<float, int64_t, size_t, PlayerSoldier*>> soldiers;
  for (const auto& [uid, soldier] : actors.AllPlayerSoldier()) {
    if (!soldier || !soldier->IsFit() || !soldier->CheckIsStandState()) continue;
    const NpcLand* home = soldier->GetPlaceholderLand();
    // -1 puts those without a home before all others, whose distance is at least 0.
    const float distance =
        home ? glm::distance(Engine::Vector2(home->landPos), Engine::Vector2(npcLand.landPos)) : -1.0f;
    // Power is negated so that the stronger sorts first. The running number settles ties, so the
    // pointers are never compared.
    soldiers.emplace_back(distance, -soldier->Power(), soldiers.size(), soldier.Get());
  }
  // Keeps the end of the sorted part inside the list: negative free marches give 0, and more
  // marches than soldiers give all soldiers.
  const auto most = std::clamp<std::ptrdiff_t>(FreeMarches(), 0, std::ssize(soldiers));
  std::ranges::partial_sort(soldiers, soldiers.begin() + most);
  std::vector<PlayerSoldier*> army;
  int64_t power = 0;
  for (const auto& [distance, weakness, number, soldier] : soldiers | std::views::take(most)) {
    // At least one goes, even against a power of 0. For a target of 60, soldiers of 50, 30 and 20
    // give the first two; if all together are too weak, they are returned all the same.
    if (!army.empty() && power >= targetPower) break;
    army.push_back(soldier);
    power += soldier->Power();
  }
  return army;
}

std::vector<PlayerSoldier*> ArmyFormation::FormationByNpcLand(const NpcLand& land) {
  // A land that was not previewed gets its choice now; a previewed one keeps the soldiers that the
  // player saw.
  if (previewLand != &land) Choose(land);
  std::vector<PlayerSoldier*> army;
  for (const Ref<PlayerSoldier>& soldier : previewArmySoldiers)  // somebody may have gone meanwhile
    if (soldier && !soldier->IsDead() && soldier->CheckIsStandState()) army.push_back(soldier);
  // Single marches need no army number.
  if (!SGameConfig::enableMultiArmyMarch || army.empty()) return army;
  const int32_t armyId = UniqueIDUtils::GetArmyUID();
  for (PlayerSoldier* soldier : army) {
    // Has to come before the new number is set, because the old army is found by the number that
    // the soldier still carries.
    RemoveInitiativeSoldierByFinishLogic(soldier);  // from an army that it was with before
    soldier->armyMarchCountUID = armyId;
    initiativeSoldierDic[armyId].push_back(soldier);
  }
  return army;
}

void ArmyFormation::RemoveInitiativeSoldierByFinishLogic(PlayerSoldier* soldier) {
  auto* army = soldier ? initiativeSoldierDic.Find(soldier->armyMarchCountUID) : nullptr;
  if (!army) return;
  // Clears out references that have become empty as well, so an army does not live on with nobody
  // in it.
  std::erase_if(*army, [&](const Ref<PlayerSoldier>& other) { return !other || other == soldier; });
  if (army->empty()) initiativeSoldierDic.Remove(soldier->armyMarchCountUID);
}

bool ArmyFormation::CheckMarchingSoldierCountOutMax(int32_t curTrainQueueCount) const {
  // In this mode the size of the troop is not limited here.
  if (TheIsland().mapCtrl->LandMode() == MapOccupiedLandMode::Initiative) return false;
  int32_t soldiers = static_cast<int32_t>(actors.AllPlayerSoldier().Count());
  Debug::LogWarning(
      "this._allPlayerSoldierDic.Count={0},curTrainQueueCount={1},SGameConfig.maxMarchSoldierCount={2}",
      soldiers, curTrainQueueCount, *SGameConfig::maxMarchSoldierCount);
  // The larger of the two counts, not their sum: with a limit of 5, 4 soldiers and 5 in training
  // reach it.
  return std::max(soldiers, curTrainQueueCount) >= SGameConfig::maxMarchSoldierCount;
}

void ArmyFormation::CheckIsAutoAttackLand() {
  if (TheIsland().mapCtrl->LandMode() != MapOccupiedLandMode::Auto) return;
  int32_t free = FreeMarches();
  // Goes through a copy, which stays whole if a march changes the table meanwhile.
  for (auto [uid, soldier] : ActorRegistry::Table<int32_t, PlayerSoldier>(actors.AllPlayerSoldier())) {
    if (free <= 0) return;
    // Who marches already is passed over and uses up none of the free places; with 2 free, at most
    // two others are tried.
    if (!soldier || soldier->IsDead() || TheIsland().armyCtrl->GetArmyMarchData().Contains(uid)) continue;
    SArmyUtils::TryAutoMarch(soldier, AutoTriggetType::LandOccupied);
    free--;
  }
}

}  // namespace HotFix_Project::VQD
