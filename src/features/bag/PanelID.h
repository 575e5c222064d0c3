// The question before something is paid.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t CostConfirmPanel = 15;

}  // namespace HotFix_Project::PanelID
