/*
 * Carries one army along a straight march. UpdateMoveInfo sets the ends and direction, and
 * UpdateShowPos then adds a step for each frame's time until the target is reached.
 */
#include "map/data/ArmyDetailVO.h"

#include <cmath>

#include "engine/base/Text.h"
#include "map/grid/MapUtils.h"
#include "schema/records.h"

namespace HotFix_Project {

using Engine::Vector3;

void ArmyDetailVO::UpdateArmyInfo(const std::string& id,
                                  std::shared_ptr<Game::Protocols::MSceneArmyData> army, bool isSelf) {
  armyId = id;
  armyData = std::move(army);
  isSelfArmy = isSelf;
  isInMove = false;
  UpdateSpeed(armyData ? armyData->speed.value_or(0) : 0);
  if (armyData) currPos = MapUtils::GridPosToWorldPos(armyData->x.value_or(0), armyData->y.value_or(0), true);
}

void ArmyDetailVO::UpdateMoveInfo(Vector3 from, Vector3 to, bool isMove) {
  currPos = from;
  targetPos = to;
  if (!isMove) return;
  dir = Engine::Normalized(to - from);
  isInMove = true;
  // UpdateSpeed wants tiles, but the field holds units: with tiles of 10, a speed of 20 goes in as
  // 2 and comes back as 20, with the time reckoned anew.
  UpdateSpeed(speed / MapConfig::tileSize);
}

void ArmyDetailVO::UpdateSpeed(float tilesASecond) {
  speed = MapConfig::tileSize * tilesASecond;
  time = speed > 0 ? Engine::SaturateToInt32(std::ceil(glm::distance(currPos, targetPos) / speed)) : 0;
}

void ArmyDetailVO::UpdateShowPos(float deltaTime) {
  currPos += dir * speed * deltaTime;
  // Once the target is no longer ahead the product is zero or less, so a step too far still ends
  // on it.
  if (glm::dot(targetPos - currPos, dir) <= 0) StopMove();
}

void ArmyDetailVO::StopMove() {
  isInMove = false;
  currPos = targetPos;
}

}  // namespace HotFix_Project
