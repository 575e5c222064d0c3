// Where saves lie on the device, and the numbers that name things while the program runs.
//
// The device has a save for each server and player, "VQD_<server>_<player>" in the preferences, which have a
// last good file of their own. Beside it lie "..._kept", "..._kept2" and so on: of each island that another one
// has taken the place of, the furthest copy.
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

  // Further is who has played more: lands and clouds count first, which nobody loses again, then the city hall.
  // When all are the same, soldiers and gold may count, too. No clock ever does.
  static bool IsFurther(const PlayerCacheData& copy, const PlayerCacheData& than, bool countsForces);
  // Both come from one beginning: some land was won at the same moment. Without lands nobody can tell.
  static bool IsSameIsland(const PlayerCacheData& one, const PlayerCacheData& other);
  // Returns the number under which it is found again.
  static int32_t Keep(const std::string& saveKey, const PlayerCacheData& replaced);
  static std::optional<PlayerCacheData> Kept(const std::string& saveKey, int32_t number = 1);
  // An island that he has left for another one is offered again, once he has seen that one for a while: the first
  // time it is too early. Nor when it has come back meanwhile, and is the one that he plays.
  static void OfferAgain(const std::string& saveKey, int32_t number);
  static std::optional<PlayerCacheData> Offer(const std::string& saveKey, const PlayerCacheData& played);
  static bool EndOffer(const std::string& saveKey);  // whether there was one

  // An island goes on at another server, and leaves its old place. Where there is one already, the further one is
  // played, unless the player has chosen, and the other one offered again.
  static void Move(const std::string& fromSaveKey, const std::string& saveKey, bool isChosen = false);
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
