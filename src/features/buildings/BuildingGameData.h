// The player's main building, the city hall, as the player's state has it now.
#pragma once

#include <cstdint>

namespace HotFix_Project {

class BuildingGameData {
 public:
  int32_t PlayerMainBuildingLevel() const;  // 0 without one
  // Whether it has reached the level of this row of MetaBuilding.
  bool BuildingLevelConditionCheck(int32_t metaID) const;
};

struct MetaBuildingExtend {
  static const char* GetBuildingQualityBg(int32_t quality);  // the frame around its picture
};

}  // namespace HotFix_Project
