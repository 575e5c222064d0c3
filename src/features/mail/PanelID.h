// The mail's lists and letters.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t MailCategaryPanel = 32;
inline constexpr int32_t MailCategaryDetailPanel = 33;

}  // namespace HotFix_Project::PanelID
