// Every change of the player's state in the game without a server. It keeps the save, what the screen shows
// and who listens in step. Prices are checked by the caller.
#pragma once

#include <functional>
#include <string>

#include "offline/island/MapDropController.h"

namespace HotFix_Project {
enum class GameCurrencyEnum : int32_t;
}

namespace HotFix_Project::VQD {

class NpcLand;
class PlayerSoldier;

struct SaveUtils {
  static constexpr int64_t mostGold = 1'000'000'000'000'000;  // whatever is won at once, or altogether

  // Gold. What is shown follows at once; of gold that still flies to the counter MapDropController raises it.

  static int64_t ShownGold();
  static void ShowGold(int64_t gold);  // and tells the screen; the save stays
  static void Train(std::function<void()> callBack, int64_t costCount);
  static void LevelUp(std::function<void()> callBack, int64_t costCount);
  static void Treatment(int64_t costCount);
  static void FogBlockUnlock(int64_t costCount);
  static void AdsReward(int32_t reward);
  static void GMGold(int64_t reward);
  static void Drop(int64_t reward);             // saved now, shown later
  static void ResPointCollect(int64_t reward);  // the same
  static void SaveCurrency();

  // Energy

  static void SaveActionPoint(int32_t energy);
  static void GMBody(int32_t reward);  // only shown
  static void AddAdPlayCount();

  // Soldiers are saved by the land on which they stand.

  static void SaveSoldier(PlayerSoldier* soldier);
  static void RemoveSoldier(PlayerSoldier* soldier);
  static void UpdateSoldier(PlayerSoldier* soldier);
  static void UpdateSoldierHP(PlayerSoldier* soldier, int64_t hp);
  // Another soldier was merged into this one.
  static void UpdateSoldierBySynthesis(PlayerSoldier* updateSoldier, int32_t removeSoldierLandIndex);
  // They have changed places: each stood on the land named after it.
  static void UpdateSoldierByExchangeSoldier(PlayerSoldier* soldierA, NpcLand* landA, PlayerSoldier* soldierB,
                                             NpcLand* landB);
  static void UpdateSoldierByExchangeLand(PlayerSoldier* soldierA, NpcLand* landA);  // came from that land

  // The island

  static void SaveLand(NpcLand* npcLand);
  static void SaveGuideLand(NpcLand* npcLand);
  static void SaveChest(const MapDropController::DropData& dropData);
  static void RemoveChest(const MapDropController::DropData& dropData);
  static void AddFogBlock(const std::string& id, int32_t unlockMetaId);
  static void AddResPoint(int32_t id, int32_t resType, bool forceSave);
  static void UnlockResPoint(int32_t index);
  static void UpdateResPointTime(int32_t index, int64_t time, bool forceSave);
  static void SaveCityLevel(int32_t level);
  static void ForceSave();
};

}  // namespace HotFix_Project::VQD
