// The player's power at the game server. The game on the device counts its own (offline/save), which is what
// the screens show.
#pragma once

#include <cstdint>

namespace HotFix_Project {

struct RoleGameData {
  int64_t TotalPower = 0;
};

}  // namespace HotFix_Project
