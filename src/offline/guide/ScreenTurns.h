// Screens that ask for all of the player's attention, one after the other: a story waits until the new soldier has
// been looked at, and the soldier until the story is over.
#pragma once

#include <any>
#include <cstdint>

namespace HotFix_Project::VQD {

struct ScreenTurns {
  // Opens it now, or when its turn comes.
  static void Open(int32_t panelId, std::any data);
  static bool IsOpenOrWaits(int32_t panelId);
};

}  // namespace HotFix_Project::VQD
