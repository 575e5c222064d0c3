// The music behind the map: by day and by night, on the island and in the wide world, and while swords are
// near. One piece fades into the next.
#pragma once

namespace HotFix_Project {

struct MapMusic {
  static void Begin();     // harmless while it plays
  static void HearBlow();  // somebody strikes in the player's sight
};

}  // namespace HotFix_Project
