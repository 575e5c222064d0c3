// The one place that knows both games of the world map.
#include "map/flow/MapLeader.h"

#include "engine/base/Global.h"
#include "features/world/ServerLeader.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/IslandLeader.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<VQD::IslandLeader> island;
constinit Engine::Global<ServerLeader> server;
}  // namespace

MapLeader& TheMapLeader() {
  if (MapDebugUtils::enabelLocalMode) return *island;
  return *server;
}

}  // namespace HotFix_Project
