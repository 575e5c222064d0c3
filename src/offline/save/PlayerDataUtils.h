// Where saves lie on the device, and the numbers that name things while the program runs.
//
// The device has a save for each server and player, "VQD_<server>_<player>" in the preferences, which have a
// last good file of their own. Beside it lie "..._kept", "..._kept2" and so on: islands that another one has taken
// the place of.
#pragma once

#include <optional>
#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

struct PlayerDataUtils {
  // What lies under a save's key, by the name in front of it.
  static constexpr const char* playerFlag = "VQD_";
  static constexpr const char* trainingQueue = "TrainingQueue_";  // soldiers who are paid for
  // "sign:deeds" of each copy that this device has sent or taken, the latest last. The very last one is what the gateway
  // was heard to hold. "sign:" is one that was sent and not heard yet, whatever amounts it will have.
  static constexpr const char* knownCopies = "Twin_";
  static constexpr const char* denials = "TwinMissing_";  // how often the gateway has said that there is none
  static constexpr const char* deedsFound = "IslandCome_";  // on an island to which he has gone, as he came
  // Up to which number kept islands are still to be offered; negative until he has seen where he is.
  static constexpr const char* islandsLeft = "IslandLeft_";

  // These go with the island, to wherever it is kept or played. The others are about its place.
  static constexpr const char* travelling[] = {playerFlag, trainingQueue, deedsFound};

  static std::string SaveKey(int32_t serId, const std::string& uid);

  // None when there is no text. One that is no save is put aside, and the kept copy helps out.
  static std::optional<PlayerCacheData> LoadData(const std::string& saveKey);
  static void Save(const std::string& saveKey, const PlayerCacheData& data);
  static bool HasPlayer(const std::string& saveKey);

  // Kept islands

  // Returns the number under which it is found again. None that is still to be offered is overwritten. What else travels
  // with it comes from the other key, if there is one.
  static int32_t Keep(const std::string& saveKey, const PlayerCacheData& copy,
                      const std::string& fromSaveKey = "");
  static std::optional<PlayerCacheData> Kept(const std::string& saveKey, int32_t number = 1);
  static void GoTo(const std::string& saveKey, int32_t number);  // it changes places with the save
  // Those up to this number are still to be offered, the last one first.
  static int32_t IslandsLeft(const std::string& saveKey);
  static void SetIslandsLeft(const std::string& saveKey, int32_t number);
  // The one that is to be offered now, or 0: at first it is too early, and none is offered that he plays already.
  static int32_t Offer(const std::string& saveKey, const PlayerCacheData& played);

  // An island at another server stays there, and is only offered here; or it comes along, and is played. Those that
  // were still to be offered there are offered here.
  static void Leave(const std::string& fromSaveKey, const std::string& saveKey);
  static void Move(const std::string& fromSaveKey, const std::string& saveKey);
  // Where the player played last on this device; MapDebugUtils::withoutServer when he never did.
  static int32_t LatestServer(const std::string& uid);
  static void RememberServer(int32_t serId, const std::string& uid);
  static bool HasIsland(const std::string& uid);  // under any number

  static int64_t GetUniqueID();  // from the largest number downwards
};

// One sequence from 1 on for soldiers, lands and armies.
struct UniqueIDUtils {
  static int32_t GetUID();
  static int32_t GetChestUID() { return GetUID(); }
  static int32_t GetSoldierUID() { return GetUID(); }
  static int32_t GetNpcLandUID() { return GetUID(); }
  static int32_t GetArmyUID() { return GetUID(); }
};

}  // namespace HotFix_Project::VQD
