// What armies can be told to do, and what they are doing.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Ref.h"
#include "map/data/MapGoal.h"

namespace HotFix_Project {

class IMapTileData;

namespace ArmyConfig {

constexpr int32_t maxArmyHeroNum = 4;

enum class ArmySetoutType : int32_t {
  NONE = -1,
  ATTACK = 1,
  CAMPING = 2,
  EVENT = 3,
  DESPOIL = 4,
  GATHER = 9
};
enum class ArmyWorkState : int32_t { NONE = 0, SETOUT = 1, RETURN = 2, BATTLE = 3, CAMPING = 7 };
enum class ArmyState : int32_t {  // what the map's menu offers
  STATE_INFO,
  STATE_ATTACK,
  STATE_CAMPING,
  STATE_TRIGGEREVENT,
  STATE_RETURN,
  STATE_SPEEDUP,
  STATE_ARMYDETAIL
};

// One order, as the map's menus give it.
struct ArmyEventData {
  ArmySetoutType setoutType = ArmySetoutType::NONE;
  std::string armyId;
  Engine::Ref<IMapTileData> data;  // the tile that was touched
  int32_t targetX = 0, targetY = 0;
  MapGoal goal;  // the same place, with those who are to be met there
};

}  // namespace ArmyConfig

// What the choice of an army's hero is opened with.
struct ArmyParamVO {
  std::string armyId, officaleId;
};

}  // namespace HotFix_Project
