// Screens of the way into the game.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t LoginPanel = 1;
inline constexpr int32_t ReconnectPanel = 29;

}  // namespace HotFix_Project::PanelID
