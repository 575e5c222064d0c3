/*
 * Makes the modules for alliances, armies, chat, mail and other features in one call. The order of
 * the template arguments is the order of the list, which ModuleList puts behind its own.
 */
#include "boot/ServerModules.h"

#include "features/alliance/AllianceModules.h"
#include "features/armies/ArmyModule.h"
#include "features/armies/ArmyScreens.h"
#include "features/bag/BagModules.h"
#include "features/buildings/BuildingMoule.h"
#include "features/chat/ChatModule.h"
#include "features/guide/GuideModule.h"
#include "features/heroes/HeroModules.h"
#include "features/mail/MailModule.h"
#include "features/officials/OfficialModules.h"
#include "features/profile/ProfileModules.h"
#include "features/rewards/RewardModule.h"
#include "features/world/EventModule.h"
#include "features/world/EventSpecialPanel.h"
#include "features/world/MapCityInfoModule.h"
#include "features/world/MapServerView.h"
#include "features/world/ReconModule.h"
#include "features/world/WorldSounds.h"

namespace HotFix_Project {

// clang-format off
// A line for each feature.
Modules ServerModules() {
  // A module that is only included above is not made; it has to be named here. It belongs either
  // here or in ModuleList, not in both, or it would be made twice when all screens are on.
  // Features can be split between the two: OfficaleListModule is here, OfficaleRoomModule there.
  return GameFrame::New<
      AddAllianceModule, AllianceMainModule, AllianceInfoModule, AllianceMemberModule, AllianceSettingModule, AllianceSaleModule, AllianceAwardModule, AllianceCommonModule,
      ArmyModule, ArmyChooseModule, ChooseArmyHeroModule, ArmyCreateModule, SoliderManageModule,
      BagUIModule, ResourceModule,
      BuildingMoule,
      ChatModule,
      GuideModule,
      HeroListModule, HeroDetailModule, HeroStarUpModule, HeroTestShowModule,
      MailModule,
      MapCityInfoModule, MapNodeInfoModule, EventModule, EventSpecialModule, ReconModule, WorldSoundModule, MapServerModule,
      OfficaleListModule,
      PlayerDetailModule,
      RewardModule>();
}
// clang-format on

}  // namespace HotFix_Project
