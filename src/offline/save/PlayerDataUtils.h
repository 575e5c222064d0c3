// Where saves lie on the device, and the numbers that name things while the program runs.
//
// The device has a save for each server and player, "VQD_<server>_<player>" in the preferences, which have a
// last good file of their own. Beside it lies "..._kept": the furthest copy that another one has taken the
// place of.
#pragma once

#include <optional>
#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

struct PlayerDataUtils {
  static constexpr const char* playerFlag = "VQD_";  // in front of a save's key

  static std::string SaveKey(int32_t serId, const std::string& uid);

  // None when there is no text. One that is no save is put aside, and the kept copy helps out.
  static std::optional<PlayerCacheData> LoadData(const std::string& saveKey);
  static void Save(const std::string& saveKey, const PlayerCacheData& data);
  static bool HasPlayer(const std::string& saveKey);

  // Two copies of one player's save

  // Lands and clouds count first, which nobody loses again, then the city hall. When all are the same, a copy
  // that was written more than a minute later may be further, too.
  static bool IsFurther(const PlayerCacheData& copy, const PlayerCacheData& than, bool countsTime);
  static void Keep(const std::string& saveKey, const PlayerCacheData& replaced);
  // An island that was begun without a server goes on at the first one: it leaves its old place. Where there is
  // one already, the further one is played.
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
