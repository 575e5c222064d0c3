// Screens of the castle in the server's world.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t CastleRaisedPanel = 101;

}  // namespace HotFix_Project::PanelID
