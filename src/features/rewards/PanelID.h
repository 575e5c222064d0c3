// What new soldiers come with.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t RewardSoldierAnimPanel = 59;

}  // namespace HotFix_Project::PanelID
