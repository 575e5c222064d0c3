// Where saves lie on the device, and the numbers that name things while the program runs.
#pragma once

#include <optional>
#include <string>

#include "schema/save.h"

namespace HotFix_Project::VQD {

struct PlayerDataUtils {
  static constexpr const char* playerFlag = "VQD_";  // in front of a save's key

  // None when there is no text, or one that is no save. Such a text is kept under a key of its own.
  static std::optional<PlayerCacheData> LoadData(const std::string& saveKey);
  static void Save(const std::string& saveKey, const PlayerCacheData& data);
  // Gives a player who has no save yet a copy of another one.
  static void Inherit(const std::string& saveKey, const std::string& fromSaveKey);
  static bool HasPlayer(const std::string& saveKey);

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

// The account under which the device logs in when the player began anew on it.
struct AccountUtils {
  static constexpr const char* SaveAccountKey = "SaveAccountKey";

  static void SaveAccount(const std::string& account);
  static int64_t CreateRandomAccount();  // from the time of day
  static std::string GetSaveAccount();   // made and kept on first use
};

}  // namespace HotFix_Project::VQD
