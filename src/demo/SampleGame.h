// The whole game with its content and a player who has played for a while, without its start, login and
// servers: to look at single screens, and to test them.
#pragma once

#include <string_view>

namespace HotFix_Project {

struct SampleGame {
  // Modules, tables and texts. Needs the interface (UIManager) before any screen opens.
  static void Start();
  // The player's state, as JSON of MPlayerData: the whole at first, then changes, which listeners hear of.
  static void UpdateState(std::string_view json);
};

}  // namespace HotFix_Project
