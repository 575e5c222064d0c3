// What scouts found out about a city, as screens show it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/RewardKinds.h"
#include "engine/base/Ref.h"
#include "features/armies/SoldierGameData.h"
#include "features/resources/PropertyGameData.h"
#include "map/data/MapNodeData.h"

namespace Game::Protocols {
struct MReconData;
}

namespace HotFix_Project {

struct ReconViewModel {
  struct ReconResourceViewModel {
    GameCurrencyEnum currencyType{};
    int64_t count = 0;
  };
  struct ReconPowerViewModel {
    SoldierCategory soldierType = SoldierCategory::Invalid;
    int64_t count = 0;
  };

  Engine::Ref<MapLandNodeData> LandNodeData;  // where the city stands, while the map knows it
  int32_t TargetType = 0;
  std::string TargetId;
  int64_t InfantryPower = 0, CavalryPower = 0, ArcherPower = 0, DefenceHeroPower = 0, TotalPower = 0;
  bool IsCity = false;
  int32_t CityLevel = 0, CityCurDefence = 0, CityMaxDefence = 0;
  std::string PlayerName;
  int32_t PosX = 0, PoxZ = 0;  // its tile
  int64_t ReconTime = 0;       // server ms
  std::vector<ReconResourceViewModel> ResList;
  std::vector<ReconPowerViewModel> PowerList;
  std::vector<PropertyViewModel> PropList;

  void UpdateFrom(const Game::Protocols::MReconData& record);
};
using ReconViewModelPtr = std::shared_ptr<ReconViewModel>;

}  // namespace HotFix_Project
