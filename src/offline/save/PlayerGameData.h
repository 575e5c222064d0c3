// One player's save in memory. Each of its operations changes the record and, unless it says otherwise, has
// it written to the device at the end of the frame: what belongs together is saved together. It also lets the
// energy come back: while the game runs, and for the time that it was paused or closed or the machine slept.
//
// The game itself goes through SaveUtils, which keeps what the screen shows in step.
#pragma once

#include <string>

#include "engine/base/Ref.h"
#include "schema/save.h"

namespace HotFix_Project {
enum class MapResType : int32_t;
}

namespace HotFix_Project::VQD {

class PlayerGameData : public Engine::Referable {
 public:
  const std::string uid;
  int32_t serId;
  std::string saveKey;
  PlayerCacheData playerCacheData;  // empty before Init

  PlayerGameData(int32_t serId, const std::string& uid);
  ~PlayerGameData() override;

  // Begins a new save, or loads the one on the device. False when there is none that was ever played.
  bool Init(bool newPlayer);
  bool IsNew() const { return isNew; }  // he had no such save before this start
  void ForceSave() { isUnsaved = true; }
  void SaveNow();              // without waiting for the end of the frame; nothing before Init
  void SaveOfficleLastTime();  // when the player was last here
  static int64_t Now();        // the server's time, or the device's own until that is known
  int64_t OfficleTotalSeconds() const { return officleTotalSeconds; }  // that he was away before this start
  // The player has left this save behind: it is not written any more.
  void Close() { isClosed = true; }
  bool IsClosed() const { return isClosed; }

  void TakeCopy(PlayerCacheData copy);        // in place of this one, which is kept
  void Correct(const PlayerCacheData& copy);  // only the amounts, which no piece on the island stands for
  void GoTo(int32_t number);       // of a kept island: the next start plays it, and this one is kept
  void MoveTo(int32_t newServer);  // where it is written from now on

  // Energy

  int32_t GetCurEnergy() const { return playerCacheData.energy; }
  static int32_t EnergyRecover();  // seconds for one point
  bool CheckEnergyMax() const;
  void EnergyRecoverTimer();                                 // from now on it comes back while the game runs
  void CalcPhysicalStrength(double seconds);                 // of a pause
  void Pause(bool begins);                                   // the rest of whose energy comes with its end
  bool IsHere() const { return isHere; }                     // and has got what the time away gave him
  int64_t CountedInPause() const { return countedInPause; }  // seconds that gave theirs meanwhile
  void SaveActionPoint(int32_t energy);
  static void ShowEnergy(int32_t energy);  // only on the screen
  void CheckResetAdPlayCount();  // each start gives the videos anew, and the energy of the time away
  bool IsNewDay();               // also of a start on the same day; not when the clock went back
  void SaveAdPlayCount(int32_t newAdPlayCount);

  // Everything else

  void SaveCurrencyData(int64_t newGold);
  void SaveCityLevel(int32_t level);
  void AddShipDialogueList(const std::string& shipName);
  void AddFogBlock(const std::string& id, int32_t unlockMetaId);

  int32_t GetResPointCount(MapResType type) const;  // taps on all points of the kind
  void SaveResPointCount(MapResType type);
  void AddResPoint(int32_t index, int32_t type, bool forceSave);
  void UnlockResPoint(int32_t index);
  void UpdateResPointTime(int32_t index, int64_t time, bool forceSave);
  int64_t GetResPointTime(int32_t index) const;

  // By the land on which they stand. One that has none is not saved.
  static constexpr int32_t noLand = -1;
  void AddSoldier(const SoldierCacheData& soldier);
  void RemoveSoldier(const SoldierCacheData& soldier);
  void RemoveSoldierByIndex(int32_t landIndex);
  void UpdateSoldier(const SoldierCacheData& soldier);
  void UpdateSoldierHP(const SoldierCacheData& soldier, int64_t hp);
  void UpdateSoldierByExchangeSoldier(const SoldierCacheData& soldierA, const SoldierCacheData& soldierB);
  void UpdateSoldierByExchangeLand(const SoldierCacheData& soldier, int32_t oldIndex);

  void AddLand(LandCacheData land);  // taken now
  void AddGuideLand(int32_t landIndex);
  void AddChest(int32_t landIndex, int64_t reward);
  void RemoveChest(int32_t landIndex);

 private:
  void GenerateData();
  bool LoadData();
  void OnFrameEnd();
  void FollowTime();
  void OnEnergyTick();
  void AddEnergy(int64_t points);
  void WriteSoldier(const SoldierCacheData& soldier);

  bool isLoaded = false, isUnsaved = false, isClosed = false, isNew = false;
  bool isHere = false;            // and has got what the time away gave him
  int32_t energyRecoverTime = 0;  // seconds towards the next point
  int64_t countedInPause = 0;
  int64_t officleTotalSeconds = 0;
  double lastReal = 0, lastUtc = 0, lastNow = 0;  // when it last looked, in seconds
  double pauseBegan = 0;
};

}  // namespace HotFix_Project::VQD
