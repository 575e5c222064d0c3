// What the player may change about himself.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t PlayerFlag = 35;
inline constexpr int32_t ChangeAvator = 61;
inline constexpr int32_t ChangeName = 62;

}  // namespace HotFix_Project::PanelID
