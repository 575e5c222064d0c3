#include "features/buildings/BuildingGameData.h"

#include <algorithm>
#include <iterator>

#include "config/CityTables.h"
#include "config/RewardKinds.h"
#include "features/resources/CurrencyGameData.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"

namespace HotFix_Project {

int32_t BuildingGameData::PlayerMainBuildingLevel() const {
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  if (!player || !player->buildingModule || !player->buildingModule->mainBuilding) return 0;
  return player->buildingModule->mainBuilding->level.value_or(0);
}

bool BuildingGameData::BuildingLevelConditionCheck(int32_t metaID) const {
  const auto* row = Game::Meta::MetaBuilding::Get(metaID);
  return row && PlayerMainBuildingLevel() >= row->level;
}

NextCastle::NextCastle(int32_t levelNow) {
  const GameData& data = GameData::Instance();
  const auto* next = levelNow > 0 ? Game::Meta::MetaBuilding::GetMetaBuildingByLevel(levelNow + 1) : nullptr;
  if (!next) return;
  level = next->level;
  honourMissing = std::max(0, next->landPoint - data.MapSceneData->HonorPoint());
  const int64_t price = next->needResource.empty() ? 0 : next->needResource[0].b;
  const int64_t gold = data.CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  goldMissing = std::max<int64_t>(0, price - gold);
}

const char* MetaBuildingExtend::GetBuildingQualityBg(int32_t quality) {
  constexpr const char* frames[] = {"jianzhukuang_bai", "jianzhukuang_lv", "jianzhukuang_lan",
                                    "jianzhukuang_zi", "jianzhukuang_cheng"};
  return frames[quality >= 1 && quality <= std::ssize(frames) ? quality - 1 : 1];
}

}  // namespace HotFix_Project
