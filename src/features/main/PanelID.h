// Parts of the main screen.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t MainUI_PlayerInfoPanel = 5;
inline constexpr int32_t MainUI_QueuePanel = 47;
inline constexpr int32_t MainUI_TrainQueuePanel = 94;

}  // namespace HotFix_Project::PanelID
