// What the player should know before he attacks a land: whether anything prevents it, and what he can do
// about that. The menu of the land says it in place of its button, and a soldier who is dropped there is told
// the same.
#pragma once

#include <string>
#include <vector>

namespace HotFix_Project::VQD {

class NpcLand;

struct AttackObstacle {
  std::string text;                   // empty: nothing prevents it
  const NpcLand* nextLand = nullptr;  // that has to fall before, or none
};

AttackObstacle FindAttackObstacle(const NpcLand& land);

std::vector<NpcLand*> LandsInReach();  // beside the player's own, and under no cloud
// To those who would march there, or to an army that is out.
bool MayAnyLandFall();

}  // namespace HotFix_Project::VQD
