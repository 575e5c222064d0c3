// What the save asks of the island, which stands above it. offline/SavedIsland.cpp answers; without an island
// there is nothing to ask for.
#pragma once

#include <cstdint>

namespace HotFix_Project::VQD {

struct SavedIsland {
  static bool IsThere();                // it stands, and what happens on it is saved
  static int64_t GoldInFlight();        // that the save has and the counter doesn't show yet
  static void Gather(int64_t seconds);  // its points go on while the player is away
  static void SaveAllResPointTime();    // into the save's record, without writing it
};

}  // namespace HotFix_Project::VQD
