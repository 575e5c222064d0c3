// Who stands on a tile of the map, and what beating him or taking it brings.
#pragma once

#include <memory>
#include <vector>

namespace Game::Meta {
struct MetaInitialNpc;
}

namespace HotFix_Project {

class BaseRewardInfo;
class IMapTileData;
class MapEventNodeData;

struct MapEventUtils {
  static const Game::Meta::MetaInitialNpc* GetMetaInitialNpcByTileData(const IMapTileData* data);  // or none
  // Of whoever guards the land; of the event itself, if it has any of its own.
  static std::vector<std::shared_ptr<BaseRewardInfo>> GetMapNodeRewards(const IMapTileData* data);
  static std::vector<std::shared_ptr<BaseRewardInfo>> GetMapEventNodeRewards(MapEventNodeData& event);
};

}  // namespace HotFix_Project
