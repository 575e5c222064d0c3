#include "boot/ServerModules.h"

#include "features/buildings/BuildingMoule.h"
#include "features/rewards/RewardModule.h"
#include "map/panels/EventModule.h"
#include "map/panels/MapCityInfoModule.h"

namespace HotFix_Project {

Modules ServerModules() {
  return GameFrame::New<MapCityInfoModule, MapNodeInfoModule, EventModule, RewardModule, BuildingMoule>();
}

}  // namespace HotFix_Project
