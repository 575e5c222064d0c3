// The player's own cities and lands on the map. Still to be written.
#pragma once

namespace HotFix_Project {

class MapSelfGameData {};

}  // namespace HotFix_Project
