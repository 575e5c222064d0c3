// Every change of the player's state in the game without a server. It keeps the save, what the screen shows
// and who listens in step. Prices are checked by the caller.
#pragma once

#include <functional>
#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

struct SaveUtils {
  static constexpr int64_t mostGold = 1'000'000'000'000'000;  // whatever is won at once, or altogether

  // Gold. The counter follows the save, but for the coins that still fly to it.

  static int64_t ShownGold();
  static void ShowGold();
  static void Train(std::function<void()> callBack, int64_t costCount);
  static void LevelUp(std::function<void()> callBack, int64_t costCount);
  static void Treatment(int64_t costCount);
  static void FogBlockUnlock(int64_t costCount);
  static void AdsReward(int32_t reward);
  static void GMGold(int64_t reward);
  static void Drop(int64_t reward);             // saved now, shown later
  static void ResPointCollect(int64_t reward);  // the same
  static void SaveCurrency(int64_t gold);       // all of it, and shows it

  // Energy

  static void SaveActionPoint(int32_t energy);
  static void GMBody(int32_t reward);  // only shown
  static void AddAdPlayCount();

  // Soldiers are saved by the land on which they stand: SaveSoldier(soldier->Record()).

  static void SaveSoldier(const SoldierCacheData& soldier);
  static void RemoveSoldier(const SoldierCacheData& soldier);
  static void UpdateSoldier(const SoldierCacheData& soldier);
  static void UpdateSoldierHP(const SoldierCacheData& soldier, int64_t hp);
  // Another soldier was merged into this one.
  static void UpdateSoldierBySynthesis(const SoldierCacheData& updateSoldier, int32_t removeSoldierLandIndex);
  // They have changed places.
  static void UpdateSoldierByExchangeSoldier(const SoldierCacheData& soldierA,
                                             const SoldierCacheData& soldierB);
  static void UpdateSoldierByExchangeLand(const SoldierCacheData& soldier, int32_t oldLandIndex);

  // The island

  static void SaveLand(const LandCacheData& land);  // SaveLand(land->Record())
  static void SaveGuideLand(int32_t landIndex);     // its story has been told
  static void SaveChest(const ChestCacheData& chest);
  static void RemoveChest(int32_t landIndex);
  static void AddFogBlock(const std::string& id, int32_t unlockMetaId);
  static void AddResPoint(int32_t id, int32_t resType, bool forceSave);
  static void UnlockResPoint(int32_t index);
  static void UpdateResPointTime(int32_t index, int64_t time, bool forceSave);
  static void SaveCityLevel(int32_t level);
  static void ForceSave();
};

}  // namespace HotFix_Project::VQD
