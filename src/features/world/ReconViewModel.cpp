/*
 * Turns a recon record of the server into plain values for a screen. Numbers and the id that the
 * record leaves out become 0 or empty, and the three troop powers are summed and listed. Level,
 * name and the hall's properties come from the city as the map knows it now, not from the record.
 */
#include "features/world/ReconViewModel.h"

#include "config/CityTables.h"
#include "engine/base/Text.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"
#include "schema/records.h"

namespace HotFix_Project {

namespace {

// The defender's city hall can be seen from far away, and so what it gives him.
std::vector<PropertyViewModel> GrantedByHall(int32_t level) {
  std::vector<PropertyViewModel> granted;
  const auto* hall = Game::Meta::MetaBuilding::GetMetaBuildingByLevel(level);
  // A level without a row in the table grants nothing.
  if (!hall) return granted;
  for (const auto& [property, amount] : hall->property)
    granted.push_back({{.Meta = Game::Meta::MetaProperty::Get(property),
                        .SourceMeta = hall,
                        .SourceType = PropertySourceTypeEnum::PROPERTY_BUILDING},
                       static_cast<float>(amount)});
  return granted;
}

}  // namespace

void ReconViewModel::UpdateFrom(const Game::Protocols::MReconData& record) {
  constexpr int32_t city = 3;
  TargetType = record.targetType.value_or(0);
  TargetId = record.targetId.value_or("");
  PosX = record.x.value_or(0);
  PoxZ = record.y.value_or(0);
  ReconTime = record.time.value_or(0);
  CityCurDefence = record.curCityDefence.value_or(0);
  CityMaxDefence = record.maxCityDefence.value_or(0);
  InfantryPower = record.infantryPower.value_or(0);
  CavalryPower = record.cavalryPower.value_or(0);
  ArcherPower = record.archerPower.value_or(0);
  DefenceHeroPower = record.defenceHeroPower.value_or(0);
  // Summed as doubles and then capped, because three int64 values could overflow: three times 4e18
  // is 1.2e19, above the limit of about 9.2e18. The hero's power is not part of it.
  TotalPower = Engine::SaturateToInt64(static_cast<double>(InfantryPower) +
                                       static_cast<double>(CavalryPower) + static_cast<double>(ArcherPower));
  PowerList = {{SoldierCategory::Infantry, InfantryPower},
               {SoldierCategory::Cavalry, CavalryPower},
               {SoldierCategory::Archer, ArcherPower}};
  if (record.currency) {
    // Cleared only when the record brings currencies; without them the list from the last update
    // stays.
    ResList.clear();
    for (const auto& [type, count] : record.currency->datas)
      ResList.push_back({static_cast<GameCurrencyEnum>(type), count});
  }
  IsCity = TargetType == city;
  // The map may have forgotten it since.
  if (const MapCityData* known = GameData::Instance().MapSceneData->GetCityDataById(TargetId)) {
    // For a city the map does not know, these three keep what an earlier update gave them, or
    // their defaults.
    CityLevel = known->Level();
    PlayerName = known->NameWithAllianceAlias();
    PropList = GrantedByHall(CityLevel);
  }
}

}  // namespace HotFix_Project
