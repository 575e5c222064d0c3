/*
 * Turns the player's game data into his next steps: the goal for his main building's next level,
 * and the number of his wounded. The goal is built afresh from the shared game data at each call,
 * and nothing is kept here. The way shown depends on that same goal: while it is unreached and a
 * land can be found, a guide leads to the land; otherwise the building's upgrade panel opens.
 */
#include "features/world/ServerSteps.h"

#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "features/armies/SoldierGameData.h"
#include "features/buildings/BuildingGameData.h"
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"
#include "features/officials/OfficialModules.h"
#include "features/resources/CurrencyGameData.h"
#include "features/world/ServerLeader.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapCityUtils.h"
#include "map/grid/MapUtils.h"
#include "model/GameData.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using Engine::Vector2Int;
using Game::Meta::MetaBuilding, Game::Meta::MetaSoldier;

namespace {

const MapSceneGameData& Scene() { return *GameData::Instance().MapSceneData; }

// The easiest one beside the player's lands, and of several the one nearest to his city; or none.
std::optional<Vector2Int> LandToConquer() {
  // Reaches 15 tiles each way, so a square of 31 by 31 with his city in the middle.
  constexpr int32_t around = 15;
  // The y of this vector holds the map's z.
  const Vector2Int home(Scene().curPlayerX, Scene().curPlayerZ);
  std::optional<Vector2Int> best;
  std::pair<int64_t, int32_t> least;  // power, steps
  for (int32_t x = home.x - around; x <= home.x + around; x++)
    for (int32_t z = home.y - around; z <= home.y + around; z++) {
      MapFakeNodeData place;
      place.x = x;
      place.y = z;
      const int32_t index = MapUtils::GetIndexFromGrid(x, z);
      if (Scene().GetMapLandDataByIndex(index) || !MapCityUtils::CheckAttackLand(place, index) ||
          !MapCityUtils::CanAttackLand(x, z))
        continue;
      // Pairs compare power first and steps only on a tie: 500 at 9 steps beats 600 at 1, but
      // loses to 500 at 4.
      const std::pair effort(ServerLeader::PowerAt({x, z}), std::abs(x - home.x) + std::abs(z - home.y));
      // A power of 0 or less never counts as the easiest; on a full tie the tile scanned first
      // stays.
      if (effort.first > 0 && (!best || effort < least)) {
        best = Vector2Int(x, z);
        least = effort;
      }
    }
  return best;
}

}  // namespace

std::optional<CastleGoal> ServerSteps::TellCastle() const {
  const GameData& data = GameData::Instance();
  const int32_t level = data.BuildingData->PlayerMainBuildingLevel();
  // Level 0 gives no goal, nor does a level without a successor in the table.
  const MetaBuilding* next = level > 0 ? MetaBuilding::GetMetaBuildingByLevel(level + 1) : nullptr;
  if (!next) return {};
  CastleGoal goal{.level = next->level,
                  .look = next->icon,
                  .lands = Scene().HonorPoint(),
                  .landsNeeded = next->landPoint,
                  .landIcon = "crown",
                  .gold = data.CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR)};
  // Only the first resource entry counts as gold.
  if (!next->needResource.empty()) goal.goldNeeded = static_cast<int64_t>(next->needResource[0].b);
  for (const MetaSoldier& kind : MetaSoldier::GetAll())
    if (kind.buildingLvLimit == next->level) goal.recruits.push_back(kind.icon);
  return goal;
}

void ServerSteps::ShowWay() {
  const std::optional<CastleGoal> goal = TellCastle();
  const std::optional<Vector2Int> land = goal && !goal->IsReached() ? LandToConquer() : std::nullopt;
  if (land) return GuideManager::Instance().Start({std::make_shared<ClickLandGuideInfo>(*land)});
  // Also reached when there is no goal or no land to take; without a main city nothing opens.
  if (const MapCityData* city = Scene().MainCityData)
    PanelUtils::OpenPanel(PanelID::BuildingUpgradePopupPanel,
                          Scene().GetMapLandTileDataByPos(city->X, city->Y));
}

Wounded ServerSteps::TellWounded() const {
  const int64_t count = GameData::Instance().SoldierData->GetAllWoundSoldierCount();
  // Capped before the cast, so a huge 64-bit count can't overflow: 120000 becomes 99999.
  return {.count = static_cast<int32_t>(std::min<int64_t>(count, 99999))};
}
void ServerSteps::HealAll() {
  PanelUtils::OpenPanel(PanelID::OfficialListPanel,
                        OfficialPanelOpenData{CommonOfficial::OfficialFunctionType::Treatment});
}

}  // namespace HotFix_Project
