// What guides the player.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t GuidePanel = 93;

}  // namespace HotFix_Project::PanelID
