// The march of one army on a map that a server feeds: where it is, where it goes, and how fast.
#pragma once

#include <memory>
#include <string>

#include "engine/base/Math.h"

namespace Game::Protocols {
struct MSceneArmyData;
}

namespace HotFix_Project {

class ArmyDetailVO {
 public:
  std::string armyId;
  std::string routeId;  // of the line that shows its way; empty for none
  std::shared_ptr<Game::Protocols::MSceneArmyData> armyData;  // as the server told it last, or none
  bool isSelfArmy = false, isInMove = false;
  Engine::Vector3 currPos{0}, targetPos{0};
  Engine::Vector3 dir{0};  // of the march, one unit long
  float speed = 0;         // units a second
  int32_t time = 0;        // whole seconds that the march takes from there

  void UpdateArmyInfo(const std::string& id, std::shared_ptr<Game::Protocols::MSceneArmyData> army,
                      bool isSelf);
  void UpdateMoveInfo(Engine::Vector3 from, Engine::Vector3 to, bool isMove);
  void UpdateSpeed(float tilesASecond);
  void UpdateShowPos(float deltaTime);  // goes on, and stops at the target
  void StopMove();
};

using ArmyDetailVOPtr = std::shared_ptr<ArmyDetailVO>;

}  // namespace HotFix_Project
