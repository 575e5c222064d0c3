#include "offline/save/PlayerDataUtils.h"

#include <algorithm>
#include <tuple>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "schema/RecordJson.h"

namespace HotFix_Project::VQD {

using Engine::Json;

namespace {

constexpr const char *damagedSuffix = "_damaged", *latestServer = "LatestServer_";
// The number of the kept island that is offered again; negative at first.
constexpr const char* offer = "IslandLeft_";
// What belongs to a save, under its key.
constexpr const char* belongings[] = {PlayerDataUtils::playerFlag, "TrainingQueue_", "Twin_"};

struct Counters {
  int64_t uniqueId = INT64_MAX;
  int32_t UIDIndex = 0;
};
constinit Engine::Global<Counters> counters;

std::string KeptSuffix(int32_t number) { return number == 1 ? "_kept" : "_kept" + Engine::ToText(number); }

// An entry without a record comes from a damaged or a foreign save.
template <class Map>
void RemoveEmptyEntries(Map& entries) {
  std::vector<std::string> empty;
  for (const auto& [key, record] : entries)
    if (!record) empty.push_back(key);
  for (const std::string& key : empty) entries.Remove(key);
}

PlayerCacheData Read(const std::string& text) {
  Json json = Json::Parse(text);
  if (json.GetKind() != Json::Kind::Object) throw std::runtime_error("no record");
  Json check = json["check"];
  json.Set("check", (check.IsNull() ? Json::Object() : check).Write());
  auto data = Schema::FromJson<PlayerCacheData>(json);
  RemoveEmptyEntries(data.soldierList);
  RemoveEmptyEntries(data.landList);
  RemoveEmptyEntries(data.resList);
  RemoveEmptyEntries(data.chestList);
  return data;
}

// None when there is no text, or one that is no save. Such a text is put aside.
std::optional<PlayerCacheData> ReadAt(const std::string& key) {
  const std::string text = GamePrefs::GetString(key);
  if (text.empty()) return {};
  try {
    return Read(text);
  } catch (const std::runtime_error& exception) {
    Debug::LogError("The save {0} cannot be read and is kept as {0}{1}: {2}", key, damagedSuffix,
                    exception.what());
    GamePrefs::SetString(key + damagedSuffix, text);
    return {};
  }
}

}  // namespace

std::string PlayerDataUtils::SaveKey(int32_t serId, const std::string& uid) {
  return Engine::ToText(serId) + "_" + uid;
}

std::optional<PlayerCacheData> PlayerDataUtils::LoadData(const std::string& saveKey) {
  std::optional<PlayerCacheData> data = ReadAt(playerFlag + saveKey);
  return data || !HasPlayer(saveKey) ? data : Kept(saveKey);
}

void PlayerDataUtils::Save(const std::string& saveKey, const PlayerCacheData& data) {
  Json json = Schema::ToJson(data);
  json.Set("check", Json::Parse(data.check.empty() ? "{}" : data.check));
  GamePrefs::SetString(playerFlag + saveKey, json.Write());
  GamePrefs::Save();
}

bool PlayerDataUtils::HasPlayer(const std::string& saveKey) {
  return GamePrefs::HasKey(playerFlag + saveKey);
}

bool PlayerDataUtils::IsFurther(const PlayerCacheData& copy, const PlayerCacheData& than, bool countsForces) {
  auto progress = [=](const PlayerCacheData& save) {
    double strength = 0;
    for (const auto& [land, soldier] : save.soldierList) strength += static_cast<double>(soldier->hp);
    return std::tuple(save.landList.Count() + save.unlockFogBlock.Count(), save.cityLevel,
                      countsForces ? strength : 0, countsForces ? save.gold : 0);
  };
  return progress(copy) > progress(than);
}

bool PlayerDataUtils::IsSameIsland(const PlayerCacheData& one, const PlayerCacheData& other) {
  if (one.landList.Empty() || other.landList.Empty()) return true;
  return std::ranges::any_of(one.landList, [&](const auto& entry) {
    const auto land = other.landList.Get(entry.key);
    return land && land->occupiedTime == entry.value->occupiedTime;
  });
}

int32_t PlayerDataUtils::Keep(const std::string& saveKey, const PlayerCacheData& replaced) {
  for (int32_t number = 1;; number++) {
    const std::optional<PlayerCacheData> kept = Kept(saveKey, number);
    if (kept && !IsSameIsland(*kept, replaced)) continue;
    if (!kept || !IsFurther(*kept, replaced, false)) Save(saveKey + KeptSuffix(number), replaced);
    return number;
  }
}

std::optional<PlayerCacheData> PlayerDataUtils::Kept(const std::string& saveKey, int32_t number) {
  return ReadAt(playerFlag + saveKey + KeptSuffix(number));
}

void PlayerDataUtils::OfferAgain(const std::string& saveKey, int32_t number) {
  GamePrefs::SetInt(offer + saveKey, -number);
}

std::optional<PlayerCacheData> PlayerDataUtils::Offer(const std::string& saveKey,
                                                      const PlayerCacheData& played) {
  const int32_t number = GamePrefs::GetInt(offer + saveKey);
  if (number < 0) GamePrefs::SetInt(offer + saveKey, -number);
  if (number <= 0) return {};
  std::optional<PlayerCacheData> left = Kept(saveKey, number);
  if (!left || !IsSameIsland(*left, played) || IsFurther(*left, played, false)) return left;
  EndOffer(saveKey);
  return {};
}

bool PlayerDataUtils::EndOffer(const std::string& saveKey) {
  const bool isThere = GamePrefs::HasKey(offer + saveKey);
  GamePrefs::DeleteKey(offer + saveKey);
  return isThere;
}

void PlayerDataUtils::Move(const std::string& fromSaveKey, const std::string& saveKey, bool isChosen) {
  const std::optional<PlayerCacheData> moved = LoadData(fromSaveKey), own = LoadData(saveKey);
  if (!moved || saveKey == fromSaveKey) return;
  const bool isOwnPlayed = own && own->officleLastTime > 0;
  const bool staysOwn = isOwnPlayed && !isChosen && !IsFurther(*moved, *own, true);
  if (isOwnPlayed) OfferAgain(saveKey, Keep(saveKey, staysOwn ? *moved : *own));
  for (const char* what : belongings) {
    if (!staysOwn) GamePrefs::SetString(what + saveKey, GamePrefs::GetString(what + fromSaveKey));
    GamePrefs::DeleteKey(what + fromSaveKey);
  }
}

int32_t PlayerDataUtils::LatestServer(const std::string& uid) {
  for (int32_t server : {GamePrefs::GetInt(latestServer + uid), Logic::LoginMgr::GetLastLoginServerId()})
    if (HasPlayer(SaveKey(server, uid))) return server;
  return MapDebugUtils::withoutServer;
}

bool PlayerDataUtils::HasIsland(const std::string& uid) { return HasPlayer(SaveKey(LatestServer(uid), uid)); }

void PlayerDataUtils::RememberServer(int32_t serId, const std::string& uid) {
  GamePrefs::SetInt(latestServer + uid, serId);
}

int64_t PlayerDataUtils::GetUniqueID() { return counters->uniqueId--; }

int32_t UniqueIDUtils::GetUID() { return ++counters->UIDIndex; }

}  // namespace HotFix_Project::VQD
