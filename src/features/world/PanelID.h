// What is told of a place on the map.
#pragma once

#include <cstdint>

namespace HotFix_Project::PanelID {

inline constexpr int32_t MapCityInfoPanel = 21;
inline constexpr int32_t MapNodeInfoPanel = 22;
inline constexpr int32_t MapLandInfoPanel = 40;
inline constexpr int32_t EventInfoPanel = 41;
inline constexpr int32_t ReconReportPanel = 64;

}  // namespace HotFix_Project::PanelID
