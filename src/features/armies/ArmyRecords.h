// What is known of an army at one moment: who it belongs to, who leads it, and how many it has.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "features/armies/SoldierGameData.h"

namespace Game::Meta {
struct MetaHero;
}
namespace Game::Protocols {
struct GcSceneArmyEnterEyeshot;
struct MSceneArmyData;
}  // namespace Game::Protocols

namespace HotFix_Project {

// All that an army can be busy with. ArmyConfig::ArmyWorkState has those that the player's own ones know.
enum class ArmyWorkTypeEnum : int32_t {
  NONE,
  SETOUT,
  RETURN,
  BATTLE,
  GATHER,
  DEFENDING,
  REFINFORCE,
  CAMPING,
  BONE_TOWER,
  ALLIANCE_STATE,
  KINGWAR_DEFENDING
};

struct SimpleHeroVO {
  const Game::Meta::MetaHero* meta = nullptr;
  std::string name;
  int32_t level = 0, rank = 0, fightCapacity = 0;
  std::string ownerId, uniqueId;
};

struct ArmyUnitVO {
  std::string ownerId;
  std::vector<SoldierViewModelPtr> soldiers;
  std::vector<SimpleHeroVO> heroes;
  int32_t soldierCount = 0;
  int64_t fightCapacity = 0;

  const SimpleHeroVO* heroLeader() const { return heroes.empty() ? nullptr : &heroes[0]; }
};

// An army that has come to help.
struct ReinforceVO {
  int64_t ownerId = 0;
  std::string ownerName, headIcon, armyId, cityId;
  std::shared_ptr<ArmyUnitVO> armyUnit;
};

// An army on the map as the server told of it, without anything that is told later.
struct ArmyOtherVO {
  std::string armyId, id, heroId;
  int32_t heroMetaId = 0;
  int64_t ownerId = 0;
  int32_t startX = 0, startY = 0, destX = 0, destY = 0;
  float speed = 0, speedUp = 0;
  int32_t state = 0, x = 0, y = 0;
  int64_t startTime = 0, lastMoveTime = 0;
  int32_t marchType = 0;
  Engine::OrderedMap<int32_t, int32_t> soldiersMap;
  std::vector<int32_t> delList;

  explicit ArmyOtherVO(const Game::Protocols::MSceneArmyData& army);
  explicit ArmyOtherVO(const Game::Protocols::GcSceneArmyEnterEyeshot& told);
};

struct ArmyVec {
  int32_t x = 0, y = 0;
  float fX = 0, fY = 0;
};

}  // namespace HotFix_Project
