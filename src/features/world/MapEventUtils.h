// Who stands on a tile of the map, and what beating him or taking it brings.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"

namespace Game::Meta {
struct MetaInitialNpc;
}

namespace HotFix_Project {

class BaseRewardInfo;
class IMapTileData;

struct MapEventUtils {
  static const Game::Meta::MetaInitialNpc* GetMetaInitialNpcByTileData(const IMapTileData* data);  // or none
  // Who would have to be beaten there: nobody where something waits that needs no fight.
  static const Game::Meta::MetaInitialNpc* GuardsAt(Engine::Vector2Int tile);
  // 0 easy, 1 hard, 2 hopeless for such an army, -1 where nobody knows their power.
  static int32_t DifficultyOf(int64_t guards, int64_t army);
  // What happens on a land is more than its soil.
  static std::string NameOf(Engine::Vector2Int tile);
  // The lands beside the player's own that nobody has yet: where he can go next.
  static std::vector<Engine::Vector2Int> Frontier();
  // Of whoever guards the land.
  static std::vector<std::shared_ptr<BaseRewardInfo>> GetMapNodeRewards(const IMapTileData* data);
};

}  // namespace HotFix_Project
