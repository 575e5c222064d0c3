// Screens of the heroes.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

// Gives each hero screen a number of its own, as a compile-time constant that can serve as a
// template argument.
inline constexpr int32_t HeroDetailPanel = 28;
inline constexpr int32_t HeroStarUpPanel = 38;
inline constexpr int32_t HeroSkillPop = 39;
inline constexpr int32_t HeroEquipPop = 46;
inline constexpr int32_t ResolvePanel = 48;
inline constexpr int32_t BuyExpPanel = 49;
inline constexpr int32_t HeroTestShowPanel = 1001;

}  // namespace HotFix_Project::PanelID
