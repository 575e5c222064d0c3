// What a place's menu and screens ask before scouts set out, and what they have told.
#pragma once

#include "features/world/ReconViewModel.h"

namespace HotFix_Project {

struct ReconUtils {
  // Sends scouts there, if it is a land and the player can pay them; else a notice says what is missing.
  static void ReconMapTileData(IMapTileData* tile);
  static bool CheckScoutCostAndNotice(IMapTileData* tile);
  static ReconViewModelPtr ReportOf(MapLandNodeData* land);  // what they have told of the city there, or none
  static int32_t CalcScoutCost(IMapTileData* tile);          // gold, by the level of the city or land

  static std::string GetReconTimeFormat(int64_t reconTime);  // "3 hours ago"
};

}  // namespace HotFix_Project
