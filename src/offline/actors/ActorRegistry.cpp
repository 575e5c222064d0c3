/*
 * Answers questions about the island's lands and soldiers by going through the tables that the
 * derived class fills. Entries can be empty, so each search checks them, and the pointers given
 * out do not keep an actor from going back to the pool.
 */
#include "offline/actors/ActorRegistry.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "map/data/MapNodeData.h"
#include "map/grid/MapUtils.h"
#include "offline/island/PlayerSoldier.h"

namespace HotFix_Project::VQD {

NpcLand* ActorRegistry::GetUnoccupiedNpcLandByPos(Engine::Vector2Int pos) const {
  NpcLand* land = GetNpcLandByIndex(MapUtils::GetIndexFromGrid(pos));
  // A tile without a land gives none quietly; a land that has data is held already, which is
  // logged as an error.
  if (!land || !land->LandData()) return land;
  Debug::LogError("try GetUnoccupiedNpcLandByPos Error pos=({0}, {1}) LandData not null!", pos.x, pos.y);
  return nullptr;
}

std::vector<NpcLand*> ActorRegistry::GetNpcLandDataList() const {
  std::vector<NpcLand*> lands;
  for (const auto& [index, land] : _npcLandActorDic) {
    // Two are enough for the callers, so the rest of the table is not searched.
    if (lands.size() == 2) break;
    const MapLandNodeData* data = land ? land->LandData() : nullptr;
    if (data && !data->IsCityBase()) lands.push_back(land);
  }
  return lands;
}

bool ActorRegistry::HaveSoldierByLevel(int32_t level) const {
  return std::ranges::any_of(_allPlayerSoldierDic, [&](const auto& entry) {
    return entry.value && entry.value->soldierInfo->meta->level >= level;
  });
}

// Gives the first pair found in the table's order: with kinds A, B, A it is the first and the
// third. Hurt, dead or busy soldiers do not count.
std::vector<PlayerSoldier*> ActorRegistry::CheckIsContainsSameSoldier(int32_t level) const {
  Engine::OrderedMap<int32_t, PlayerSoldier*> firstOfKind;
  for (const auto& [uid, soldier] : _allPlayerSoldierDic) {
    if (!soldier || soldier->IsDead() || !soldier->Lossless() || !soldier->CheckIsStandState()) continue;
    const MetaDemo_Soldier& meta = *soldier->soldierInfo->meta;
    if (level >= 1 && meta.level != level) continue;
    // Same table id means same kind, level included.
    if (PlayerSoldier* first = firstOfKind.Get(meta.id)) return {first, soldier};
    firstOfKind.Add(meta.id, soldier);
  }
  return {};
}

int64_t ActorRegistry::TotalPower() const {
  int64_t power = 0;
  // Power, not CurPower: a hurt soldier who is still fit counts in full.
  for (const auto& [uid, soldier] : _allPlayerSoldierDic)
    if (soldier && soldier->IsFit()) power += soldier->Power();
  return power;
}

}  // namespace HotFix_Project::VQD
