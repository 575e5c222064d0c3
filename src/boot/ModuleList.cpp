/*
 * Gives the game its modules: first the set that every start gets, then, if the settings ask for
 * all screens, the ones that ServerModules makes. Place in the list matters, so a new module goes
 * where its turn should come.
 */
#include "boot/ModuleList.h"

#include <algorithm>
#include <iterator>

#include "Code/Framework/core/Settings.h"
#include "boot/LoadResModule.h"
#include "boot/ServerModules.h"
#include "boot/console/GMModule.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/login/LoginModule.h"
#include "features/login/ReconnectModule.h"
#include "features/main/MainUIModule.h"
#include "features/main/ResourceBarModule.h"
#include "features/officials/OfficialModules.h"
#include "features/profile/ProfileModules.h"
#include "features/rewards/TipsPanels.h"
#include "features/world/MapLandInfoModule.h"
#include "map/flow/InputModule.h"
#include "map/flow/MapModule.h"
#include "map/flow/SceneModule.h"
#include "offline/guide/GuideStory.h"
#include "offline/screens/CityHallLevelUpModule.h"
#include "offline/screens/FirstSynthesisModule.h"
#include "offline/screens/WorldMapUIModule.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/dialogs/WaitingPanel.h"

namespace HotFix_Project {

Modules ModuleList::ListModules() {
  Modules modules =
      New<LoadResModule, SceneModule, InputModule, MapModule, LoginModule, NoticeModule, ResourceBarModule,
          AlertModule, WaitingModule, ConfirmModule, MainUIModule, ReconnectModule, OfficaleRoomModule,
          PlayerSettingModule, TipsModule, VQD::CityHallLevelUpModule, VQD::FirstSynthesisModule,
          VQD::GuideStoryModule, VQD::WorldMapUIModule, GMModule, MapLandInfoModule>();
  // The list of ServerModules is a temporary, so its elements are moved out of it and not copied.
  // They land behind the whole first set, so they are made last and hear an event after it.
  if (HotFix::TheSettings().screens == HotFix::Settings::Screens::All)
    std::ranges::move(ServerModules(), std::back_inserter(modules));
  return modules;
}

}  // namespace HotFix_Project
