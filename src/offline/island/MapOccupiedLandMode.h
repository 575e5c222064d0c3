// Who chooses which land is attacked next.
#pragma once

#include <cstdint>

namespace HotFix_Project::VQD {

enum class MapOccupiedLandMode : int32_t {
  Auto,       // idle soldiers go to the next land by themselves
  Initiative  // the player sends them
};

}  // namespace HotFix_Project::VQD
