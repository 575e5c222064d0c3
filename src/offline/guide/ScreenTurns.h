// Screens that ask for all of the player's attention, one after the other: a story waits until the new
// soldier has been looked at, and the soldier until the story is over. Only a remark keeps nobody waiting.
#pragma once

#include <any>
#include <cstdint>

namespace HotFix_Project::VQD {

struct ScreenTurns {
  // Opens it now, or when its turn comes.
  static void Open(int32_t panelId, std::any data);
  // Whether a remark would be made at once.
  static bool CanRemark();
  // He has opened a price, or the menu of a land.
  static bool IsPlayerChoosing();
  // By one of them that leaves nothing of it to be seen, or by a screen.
  static bool IsMapCovered();
};

}  // namespace HotFix_Project::VQD
