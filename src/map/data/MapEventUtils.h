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

struct MapEventUtils {
  static const Game::Meta::MetaInitialNpc* GetMetaInitialNpcByTileData(const IMapTileData* data);  // or none
  static std::vector<std::shared_ptr<BaseRewardInfo>> GetMapNodeRewards(const IMapTileData* data);
};

}  // namespace HotFix_Project
