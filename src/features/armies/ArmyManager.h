// Turns what the player touched on a server-fed map into an order for one of his armies. Where no army is
// ready, the screen opens that forms or chooses one, and the order waits for it.
//
//   ArmyOperateUtils::Despoil(*land);
#pragma once

#include <optional>
#include <string>

#include "Code/Framework/core/Singleton.h"
#include "features/armies/ArmyConfig.h"

namespace HotFix_Project {

class MapArmyNodeData;
class MapLandNodeData;

// What the screen that forms armies was opened for.
struct NewArmyPanelOpenForm {
  bool isMapMenuEnterOfficaleRoom = false;
  std::optional<ArmyConfig::ArmyEventData> armySetoutContext;  // the order that waits
};

class ArmyManager : public Singleton<ArmyManager> {
 public:
  NewArmyPanelOpenForm form;
  bool isSpecialNeed = false;  // an army is being changed, and sets out for the order that waits afterwards

  void CheckAttackArmyList(const ArmyConfig::ArmyEventData& order);  // those that camp go first
  void CheckSetOutByEvent(const ArmyConfig::ArmyEventData& order);   // the first one goes
  void GotoCamping(const ArmyConfig::ArmyEventData& order);          // the first one that is free goes
  void OnArmyCreate(const ArmyConfig::ArmyEventData& order);
  void AutoSetOut(const std::string& armyId);  // for the order that waits
  void OnArmyBackEvent(const ArmyConfig::ArmyEventData& order);
  void OnArmySpeedUpEvent(const ArmyConfig::ArmyEventData& order);

 private:
  // For the player's only army, or to choose among several.
  void OpenArmies(const ArmyConfig::ArmyEventData& order,
                  const std::optional<ArmyConfig::ArmyEventData>& choice);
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
