// What a soldier does next.
#pragma once

#include <cstdint>

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

// Why it is asked.
enum class AutoTriggetType : int32_t { LandPlaceholder, LandOccupied, MarchFinish, AttackerChangeTarget };

struct SArmyUtils {
  static void InitiativeMarch(NpcLand* npcLand);
  // To the next land, or home: by the island's mode.
  static void TryAutoMarch(PlayerSoldier* soldier, AutoTriggetType autoTriggetType);
  // The same, and true, when the land is the player's already.
  static bool TryAutoNext(NpcLand* npcActor, PlayerSoldier* soldier, AutoTriggetType autoTriggetType);
  // Home, on foot or, when isSetToTargetPos, at once.
  static void TryAutoMoveToLand(PlayerSoldier* soldier, bool isSetToTargetPos);
};

}  // namespace HotFix_Project::VQD
