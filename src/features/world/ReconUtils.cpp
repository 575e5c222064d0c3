/*
 * Decides whether scouts may go and finds what they have brought back. ReconMapTileData looks at
 * the tile, then at the price, and only then sends ME_StartRecon, whose listener gives the order
 * to the server; ReportOf ties the stored report to the tile that was asked about.
 */
#include "features/world/ReconUtils.h"

#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/SettingTables.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/resources/CurrencyGameData.h"
#include "features/resources/CurrencyUtils.h"
#include "features/world/ReconGameData.h"
#include "map/data/MapCityData.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

namespace {
// No server says yet that a city may not be attacked.
bool CheckCityProtectedState(const std::string& /*cityId*/) { return false; }
}  // namespace

void ReconUtils::ReconMapTileData(IMapTileData* tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(tile);
  if (!land || land->NodeDataType() != MapNodeDataType::Land) return;
  if (CheckCityProtectedState(land->CityId)) return NoticeUtils::Tell("public646");
  if (!CheckScoutCostAndNotice(tile)) return;
  GameFrame::DispatchEvent(ME_StartRecon{.tileData = tile});
}

bool ReconUtils::CheckScoutCostAndNotice(IMapTileData* tile) {
  constexpr auto currency = GameCurrencyEnum::CURRENCY_DOLLAR;
  // Nothing is taken from the balance here; having exactly the price is enough.
  if (GameData::Instance().CurrencyData->GetCurrencyCount(currency) >= CalcScoutCost(tile)) return true;
  NoticeUtils::ShowSimpleNotice(CurrencyUtils::GetShortageText(currency));
  return false;
}

ReconViewModelPtr ReconUtils::ReportOf(MapLandNodeData* land) {
  if (!land || land->IsSelf() || !land->IsCityBase()) return nullptr;
  ReconViewModelPtr report = GameData::Instance().ReconData->GetReconDataById(land->CityId);
  // The record from the store is not given its tile there, so each successful query sets it anew.
  if (report) report->LandNodeData = land;
  return report;
}

int32_t ReconUtils::CalcScoutCost(IMapTileData* tile) {
  auto* land = dynamic_cast<MapLandNodeData*>(tile);
  if (!land || land->NodeDataType() != MapNodeDataType::Land) return 0;
  const MapCityData* city = land->IsCityBase() ? land->CityData() : nullptr;
  // Land that is no city, or whose city data is missing, is priced by the level of its tile, and
  // an index below 0 makes it cost nothing. A city of level 7 at a scoutCost of 100 costs 700.
  int32_t index = MapUtils::GetIndexFromGrid(land->x, land->y);
  int32_t level = city        ? city->Level()
                  : index < 0 ? 0
                              : GameData::Instance().MapSceneData->GetMapTileLevel(index);
  return level * Game::Meta::MetaSetting::Inst()->scoutCost;
}

std::string ReconUtils::GetReconTimeFormat(int64_t reconTime) {
  // Both times are in milliseconds: 10,800,000 between them make three hours.
  return TimeUtils::GetMillisecondToAgoStr(TheGameConfig().ServerTime() - reconTime);
}

}  // namespace HotFix_Project
