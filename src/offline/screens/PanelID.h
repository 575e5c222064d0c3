// Screens of the early game.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t CityHallLevelUpPanel = 95;
inline constexpr int32_t FirstSynthesisPanel = 96;

}  // namespace HotFix_Project::PanelID
