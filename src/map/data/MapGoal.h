// What an order is for: a tile, and who would be met there when the player saw it. Before anybody marches he may choose an army
// first; meanwhile others move, and a login makes all of the map's records anew.
//
//   if (!order.goal.Refuses()) Send(march);
#pragma once

#include <cstdint>

#include "engine/base/Math.h"

namespace HotFix_Project {

class IMapTileData;

class MapGoal {
 public:
  MapGoal() = default;  // nowhere, which is never refused
  explicit MapGoal(const IMapTileData& tile);

  // Says so to a player whose army would meet somebody else there by now.
  bool Refuses() const;

 private:
  MapGoal Now() const;  // what nobody tells of any more is as it was
  bool operator==(const MapGoal&) const = default;

  Engine::Vector2Int tile{-1};
  int64_t owner = 0;  // nobody
  bool isFriendly = false;
  int32_t event = 0;  // its kind, or none
};

}  // namespace HotFix_Project
