// Turns what the player touched on a server-fed map into an order for one of his armies. Where no army is
// ready, the screen opens that forms or chooses one, and the order waits for it.
//
//   ArmyOperateUtils::Despoil(*land);
#pragma once

#include <optional>
#include <string>

#include "Code/Framework/core/Singleton.h"
#include "features/armies/ArmyConfig.h"
#include "features/armies/SoldierChoice.h"
#include "features/heroes/HeroGameData.h"

namespace HotFix_Project {

class MapArmyNodeData;
class MapLandNodeData;

enum class NewArmyOpenFrom : int32_t { None, NewChooseArmy, OfficeList };

// What the screens that form armies were opened for.
struct NewArmyPanelOpenForm {
  bool isMapMenuEnterOfficaleRoom = false;  // while the map's menu is open
  NewArmyOpenFrom openFrom = NewArmyOpenFrom::OfficeList;
  std::optional<ArmyConfig::ArmyEventData> armySetoutContext;  // the order that waits
  // The player has gone on: no army is to leave for it any more.
  void Reset() {
    openFrom = NewArmyOpenFrom::None;
    armySetoutContext.reset();
  }
};

class ArmyManager : public Singleton<ArmyManager> {
 public:
  NewArmyPanelOpenForm form;
  bool isSpecialNeed = false;  // an army is being changed, and sets out for the order that waits afterwards

  // What the army screens hand to one another: who has been picked to lead, and how many were chosen for him.
  HeroViewModelPtr ArymSelectHeroVo;
  std::vector<SoldierChoice::Row> SoldierViewVOList;
  void Forget();  // both, and the order: the player is back on the map

  void CheckAttackArmyList(const ArmyConfig::ArmyEventData& order);  // those that camp go first
  void CheckSetOutByEvent(const ArmyConfig::ArmyEventData& order);   // the first one goes
  void GotoCamping(const ArmyConfig::ArmyEventData& order);          // the first one that is free goes
  void OnArmyCreate(const ArmyConfig::ArmyEventData& order);
  void AutoSetOut(const std::string& armyId);  // for the order that waits, which is done then
  void OnArmyBackEvent(const ArmyConfig::ArmyEventData& order);
  void OnArmySpeedUpEvent(const ArmyConfig::ArmyEventData& order);

 private:
  void OpenArmies(const ArmyConfig::ArmyEventData& order);  // the player's only one, or all to choose from
};

struct ArmyOperateUtils {
  static void Camping(IMapTileData& tile);
  static void Attack(IMapTileData& tile);
  static void TriggetEvent(IMapTileData& tile);
  static void Despoil(IMapTileData& tile);
  static void DespoilCity(MapLandNodeData& land);
  static void Return(const MapLandNodeData& land);
  static void Speedup(const MapArmyNodeData& army);
};

}  // namespace HotFix_Project
