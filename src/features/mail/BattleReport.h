// A battle, seen from the player's side: who fought whom and where, what it cost each of them, and how their
// strength went down round by round.
#pragma once

#include "engine/base/Math.h"
#include "features/armies/SoldierGameData.h"
#include "features/heroes/HeroGameData.h"
#include "features/rewards/RewardUtils.h"

namespace Client {
struct BattleJsonObject;
}

namespace HotFix_Project {

// Soldiers of one side: those who fought, and of them those who fell, who were wounded, and who didn't fall.
struct BattleSoldiers {
  std::vector<SoldierViewModelPtr> rows;  // the best kinds first
  int64_t count = 0;
  float power = 0;
};

struct BattleSide {
  std::string name, allianceAlias, head;
  bool isWild = false;          // wolves, bandits and the like: his men have his name and his head
  Engine::Vector2Int place{0};  // on the map
  HeroViewModelPtr hero;        // none: nobody led them
  BattleSoldiers fought, left, gone, wounded;
  float power = 0;  // at the beginning
};

struct BattleRound {
  int32_t round = 0;
  int64_t myPower = 0, enemyPower = 0;  // left after it
  float MyShare() const;                // of both, at most 0.99: the enemy's part stays visible
};

struct BattleReport {
  explicit BattleReport(const Client::BattleJsonObject& json);

  int64_t createTime = 0;
  Engine::Vector2Int place{0};
  BattleSide mine, enemy;
  std::vector<BattleRound> rounds;
  RewardList rewards;

 private:
  void Fight(const Client::BattleJsonObject& json);
};

}  // namespace HotFix_Project
