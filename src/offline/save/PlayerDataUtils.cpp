#include "offline/save/PlayerDataUtils.h"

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

constexpr const char *damagedSuffix = "_damaged", *keptSuffix = "_kept", *latestServer = "LatestServer_";
// What belongs to a save, under its key.
constexpr const char* belongings[] = {PlayerDataUtils::playerFlag, "TrainingQueue_"};

struct Counters {
  int64_t uniqueId = INT64_MAX;
  int32_t UIDIndex = 0;
};
constinit Engine::Global<Counters> counters;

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
  const std::string key = playerFlag + saveKey;
  std::optional<PlayerCacheData> data = ReadAt(key);
  return data || !HasPlayer(saveKey) ? data : ReadAt(key + keptSuffix);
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

bool PlayerDataUtils::IsFurther(const PlayerCacheData& copy, const PlayerCacheData& than, bool countsTime) {
  constexpr int64_t margin = 60'000;  // two clocks are never the same
  auto progress = [](const PlayerCacheData& save) {
    return std::pair(save.landList.Count() + save.unlockFogBlock.Count(), save.cityLevel);
  };
  if (progress(copy) != progress(than)) return progress(copy) > progress(than);
  return countsTime && copy.officleLastTime > than.officleLastTime + margin;
}

void PlayerDataUtils::Keep(const std::string& saveKey, const PlayerCacheData& replaced) {
  std::optional<PlayerCacheData> kept = ReadAt(playerFlag + saveKey + keptSuffix);
  if (!kept || !IsFurther(*kept, replaced, false)) Save(saveKey + keptSuffix, replaced);
}

void PlayerDataUtils::Move(const std::string& fromSaveKey, const std::string& saveKey) {
  const std::optional<PlayerCacheData> moved = LoadData(fromSaveKey), own = LoadData(saveKey);
  if (!moved || saveKey == fromSaveKey) return;
  const bool isOwnPlayed = own && own->officleLastTime > 0;
  if (isOwnPlayed && !IsFurther(*moved, *own, true)) {
    Keep(saveKey, *moved);
  } else {
    if (isOwnPlayed) Keep(saveKey, *own);
    for (const char* what : belongings)
      GamePrefs::SetString(what + saveKey, GamePrefs::GetString(what + fromSaveKey));
  }
  for (const char* what : belongings) GamePrefs::DeleteKey(what + fromSaveKey);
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
