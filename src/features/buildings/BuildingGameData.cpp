/*
 * Reads the level of the main building from the player's state at each call, keeping no copy, and
 * checks it against rows of MetaBuilding.
 */
#include "features/buildings/BuildingGameData.h"

#include <iterator>

#include "config/CityTables.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

int32_t BuildingGameData::PlayerMainBuildingLevel() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  // Any link of the chain may be absent; the level then counts as 0.
  if (!player || !player->buildingModule || !player->buildingModule->mainBuilding) return 0;
  return player->buildingModule->mainBuilding->level.value_or(0);
}

bool BuildingGameData::BuildingLevelConditionCheck(int32_t metaID) const {
  const auto* row = Game::Meta::MetaBuilding::Get(metaID);
  // An unknown metaID fails the condition.
  return row && PlayerMainBuildingLevel() >= row->level;
}

const char* MetaBuildingExtend::GetBuildingQualityBg(int32_t quality) {
  constexpr const char* frames[] = {"jianzhukuang_bai", "jianzhukuang_lv", "jianzhukuang_lan",
                                    "jianzhukuang_zi", "jianzhukuang_cheng"};
  // Qualities 1 to 5 map to places 0 to 4; anything else, such as 0 or 6, gets the second frame.
  return frames[quality >= 1 && quality <= std::ssize(frames) ? quality - 1 : 1];
}

}  // namespace HotFix_Project
