#include "features/world/MapEventUtils.h"

#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "features/rewards/RewardUtils.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"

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

RewardList MapEventUtils::GetMapEventNodeRewards(MapEventNodeData& event) {
  using Kind = MetaNodeEvent::EventTypeEnum;
  const auto* row = dynamic_cast<const MetaNodeEvent*>(event.TableMeta());
  if (!row || (row->EventType() != Kind::Event_Drop && row->EventType() != Kind::Event_Reward))
    return GetMapNodeRewards(&event);
  const int32_t reward[] = {Engine::ParseInt32(row->param1).value_or(0)};
  return RewardUtils::ConvertToRewardList(reward);
}

}  // namespace HotFix_Project
