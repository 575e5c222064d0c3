// Armies are formed in the officials' hall: whoever leads stands there, and the map waits behind it. One
// screen hands over to the next, and the last one gives back the map.
#pragma once

#include "features/heroes/HeroGameData.h"
#include "features/officials/OfficaleRoom.h"

namespace HotFix_Project {

struct ArmyHall {
  using View = OfficaleRoomUtils::OfficialCamMoveEnum;

  static void Enter(View view);
  static void ShowLeader(const HeroViewModelPtr& hero);  // or nobody
  static void Leave(int32_t panelId);                    // the screen that goes
};

}  // namespace HotFix_Project
