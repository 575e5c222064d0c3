#include "boot/ServerModules.h"

#include "features/armies/ArmyModule.h"
#include "features/armies/ArmyScreens.h"
#include "features/buildings/BuildingMoule.h"
#include "features/heroes/HeroModules.h"
#include "features/officials/OfficialModules.h"
#include "features/rewards/RewardModule.h"
#include "map/panels/EventModule.h"
#include "map/panels/EventSpecialPanel.h"
#include "map/panels/MapCityInfoModule.h"
#include "map/panels/ReconModule.h"

namespace HotFix_Project {

Modules ServerModules() {
  return GameFrame::New<ArmyModule, MapCityInfoModule, MapNodeInfoModule, EventModule, EventSpecialModule,
                        ReconModule, OfficaleListModule, RewardModule, BuildingMoule, HeroListModule, HeroDetailModule, HeroStarUpModule, HeroTestShowModule, ArmyChooseModule,
                        ChooseArmyHeroModule, ArmyCreateModule, SoliderManageModule>();
}

}  // namespace HotFix_Project
