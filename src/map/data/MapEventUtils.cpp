/*
 * Goes from a tile's position to the resource row there, and from that row's npcId to the defender
 * whose npcReward becomes the reward list. A missing tile, row or defender gives null or an empty
 * list.
 */
#include "map/data/MapEventUtils.h"

#include "config/MapTables.h"
#include "features/GameData.h"
#include "features/rewards/RewardUtils.h"
#include "map/data/MapSceneGameData.h"

namespace HotFix_Project {

const MetaInitialNpc* MapEventUtils::GetMetaInitialNpcByTileData(const IMapTileData* data) {
  if (!data) return nullptr;
  const MetaResource* land =
      GameData::Instance().MapSceneData->GetMetaResourceByPos(data->TilePosX(), data->TilePosZ());
  return land ? MetaInitialNpc::Get(land->npcId) : nullptr;
}

RewardList MapEventUtils::GetMapNodeRewards(const IMapTileData* data) {
  const MetaInitialNpc* defender = GetMetaInitialNpcByTileData(data);
  return defender ? RewardUtils::ConvertToRewardList(defender->npcReward) : RewardList();
}

}  // namespace HotFix_Project
