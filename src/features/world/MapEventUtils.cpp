/*
 * Answers questions about map tiles from the scene's lands and events and the tables behind them:
 * who guards a tile, what it is called, what its guards give, and which free tiles border on the
 * player's. For guards and names an event goes before the ground it lies on, while
 * GetMapNodeRewards looks at the ground alone. Nothing is kept between calls.
 */
#include "features/world/MapEventUtils.h"

#include <set>

#include "Code/Framework/texts/Localization.h"
#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "features/rewards/RewardUtils.h"
#include "map/data/MapSceneGameData.h"
#include "map/data/MapSelfGameData.h"
#include "map/grid/MapUtils.h"
#include "map/menus/MapPopupMenuItems.h"
#include "model/GameData.h"
#include "schema/records.h"

namespace HotFix_Project {

const MetaInitialNpc* MapEventUtils::GetMetaInitialNpcByTileData(const IMapTileData* data) {
  if (!data) return nullptr;
  const MetaResource* land =
      GameData::Instance().MapSceneData->GetMetaResourceByPos(data->TilePosX(), data->TilePosZ());
  return land ? MetaInitialNpc::Get(land->npcId) : nullptr;
}

const MetaInitialNpc* MapEventUtils::GuardsAt(Engine::Vector2Int tile) {
  if (auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(tile.x, tile.y)) {
    const auto* kind = MetaNodeEvent::Get(event->metaId);
    // An event settles the matter: if it is no battle, or its kind is unknown, the answer is
    // nobody, even where the ground has guards.
    return kind && kind->IsBattleEvent() ? MetaInitialNpc::Get(event->NpcMetaId) : nullptr;
  }
  MapFakeNodeData place;
  place.x = tile.x;
  place.y = tile.y;
  return GetMetaInitialNpcByTileData(&place);
}

int32_t MapEventUtils::DifficultyOf(int64_t guards, int64_t army) {
  if (guards < 0) return -1;
  // Against guards of 100 an army of 201 gets 0, one of 200 or 101 gets 1, and one of 100 gets 2.
  return army > 2 * guards ? 0 : army > guards ? 1 : 2;
}

std::string MapEventUtils::NameOf(Engine::Vector2Int tile) {
  auto* event = GameData::Instance().MapSceneData->GetMapEventTileDataByPos(tile.x, tile.y);
  const auto* kind = event ? MetaNodeEvent::Get(event->metaId) : nullptr;
  return kind ? LocalizationManager::GetContent(kind->title) : GroundName(tile);
}

std::vector<Engine::Vector2Int> MapEventUtils::Frontier() {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  // A free tile between two own lands is found twice; the set keeps it once and puts the result in
  // order of x, then z.
  std::set<std::pair<int32_t, int32_t>> lands;
  for (const auto& [id, land] : GameData::Instance().MapSelfData->LandDataDic) {
    const Engine::Vector2Int own(land->x.value_or(0), land->y.value_or(0));
    // Lands that lie off the grid have no neighbours to offer.
    if (MapUtils::GetIndexFromGrid(own) < 0) continue;
    for (Engine::Vector2Int way : {Engine::Vector2Int(-1, 0), {0, -1}, {0, 1}, {1, 0}}) {
      const Engine::Vector2Int tile = own + way;
      if (MapUtils::GetIndexFromGrid(tile) >= 0 && !scene.GetMapLandTileDataByPos(tile.x, tile.y))
        lands.emplace(tile.x, tile.y);
    }
  }
  std::vector<Engine::Vector2Int> tiles;
  for (const auto& [x, z] : lands) tiles.emplace_back(x, z);
  return tiles;
}

RewardList MapEventUtils::GetMapNodeRewards(const IMapTileData* data) {
  const MetaInitialNpc* defender = GetMetaInitialNpcByTileData(data);
  return defender ? RewardUtils::ConvertToRewardList(defender->npcReward) : RewardList();
}

}  // namespace HotFix_Project
