// Films that bring energy back, so many on a day. The main screen has a button for them.
#pragma once

#include "map/flow/MapLeader.h"

namespace HotFix_Project::VQD {

struct EnergyVideos {
  static VideoOffer Tell();
  static void Ask();  // whether the player wants to see one, and plays it then
};

}  // namespace HotFix_Project::VQD
