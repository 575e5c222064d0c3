// The music behind the map: by day and by night, on the island and in the wide world, and while swords are
// near. One piece fades into the next.
#pragma once

#include <cstdint>

namespace HotFix_Project {

struct MapMusic {
  static constexpr const char *day = "Res/Audios/island_bgm01.ogg", *world = "Res/Audios/world_bgm01.ogg";

  static void Begin();                       // harmless while it plays
  static void HearBlows(int32_t count = 1);  // somebody strikes in the player's sight
};

}  // namespace HotFix_Project
