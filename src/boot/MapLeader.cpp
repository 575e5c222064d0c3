// The one place that knows both games of the world map.
#include "map/flow/MapLeader.h"

#include "features/world/ServerLeader.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/IslandLeader.h"

namespace HotFix_Project {

MapLeader& TheMapLeader() {
  // What they keep belongs to a map, and ends with it.
  static VQD::IslandLeader island;
  static ServerLeader server;
  if (MapDebugUtils::enabelLocalMode) return island;
  return server;
}

}  // namespace HotFix_Project
