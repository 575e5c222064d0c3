// Screens between an order and its march.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t ArmyChoosePanel = 36;
inline constexpr int32_t ChooseArmyHeroPanel = 43;

}  // namespace HotFix_Project::PanelID
