/*
 * Reads and writes islands as JSON texts in the preferences and moves them between their places
 * there. A text that cannot be read is copied aside, and loading then falls back to the first kept
 * island. Replaced islands lie under numbered suffixes, and a signed number for each save says up
 * to which of them the player is still to be asked. Moving to another server builds on this: the
 * island is first kept over there and then changes places with the one being played.
 */
#include "offline/save/PlayerDataUtils.h"

#include <algorithm>
#include <cstdlib>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SyncRecord.h"
#include "schema/RecordJson.h"

namespace HotFix_Project::VQD {

using Engine::Json;

namespace {

constexpr const char *damagedSuffix = "_damaged", *latestServer = "LatestServer_";

struct Counters {
  int64_t uniqueId = INT64_MAX;
  int32_t UIDIndex = 0;
};
constinit Engine::Global<Counters> counters;

std::string KeptSuffix(int32_t number) { return number == 1 ? "_kept" : "_kept" + Engine::ToText(number); }

// An entry without a record comes from a damaged or a foreign save.
template <class Map>
void RemoveEmptyEntries(Map& entries) {
  // The keys are collected first, because removing entries while walking over them would upset the
  // walk.
  std::vector<std::string> empty;
  for (const auto& [key, record] : entries)
    if (!record) empty.push_back(key);
  for (const std::string& key : empty) entries.Remove(key);
}

PlayerCacheData Read(const std::string& text) {
  Json json = Json::Parse(text);
  if (json.GetKind() != Json::Kind::Object) throw std::runtime_error("no record");
  Json check = json["check"];
  // In the stored JSON this is an object, in the record it is text. Save turns it back; a missing
  // one becomes an empty object.
  json.Set("check", (check.IsNull() ? Json::Object() : check).Write());
  auto data = Schema::FromJson<PlayerCacheData>(json);
  data.gold = std::clamp<int64_t>(data.gold, 0, SaveUtils::mostGold);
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
    // The unreadable text also stays under its own key until something is saved there. The next
    // damaged one replaces this copy.
    GamePrefs::SetString(key + damagedSuffix, text);
    return {};
  }
}

}  // namespace

std::string PlayerDataUtils::SaveKey(int32_t serId, const std::string& uid) {
  return Engine::ToText(serId) + "_" + uid;
}

std::optional<PlayerCacheData> PlayerDataUtils::LoadData(const std::string& saveKey) {
  // A key that was never written gives none at once. The kept island is asked for when the key is
  // there but gave no record.
  if (auto data = ReadAt(playerFlag + saveKey); data || !HasPlayer(saveKey)) return data;
  GamePrefs::DeleteKey(knownCopies + saveKey);  // they may be newer than what is left
  return Kept(saveKey);
}

void PlayerDataUtils::Save(const std::string& saveKey, const PlayerCacheData& data) {
  Json json = Schema::ToJson(data);
  // The field must hold valid JSON or be empty, since it is parsed here to be nested in the save.
  json.Set("check", Json::Parse(data.check.empty() ? "{}" : data.check));
  GamePrefs::SetString(playerFlag + saveKey, json.Write());
  GamePrefs::Save();
}

bool PlayerDataUtils::HasPlayer(const std::string& saveKey) {
  return GamePrefs::HasKey(playerFlag + saveKey);
}

int32_t PlayerDataUtils::Keep(const std::string& saveKey, const PlayerCacheData& copy,
                              const std::string& fromSaveKey) {
  // The count itself is not raised here. With 2 still to be offered the copy goes to number 3, and
  // so does the next one, over it, unless the caller calls SetIslandsLeft in between.
  const int32_t number = IslandsLeft(saveKey) + 1;
  const std::string there = saveKey + KeptSuffix(number);
  for (const std::string name : travelling)
    GamePrefs::SetString(name + there, GamePrefs::GetString(name + fromSaveKey));
  // Must follow the loop, which has also copied the other key's save text to this place.
  Save(there, copy);
  return number;
}

std::optional<PlayerCacheData> PlayerDataUtils::Kept(const std::string& saveKey, int32_t number) {
  return ReadAt(playerFlag + saveKey + KeptSuffix(number));
}

void PlayerDataUtils::GoTo(const std::string& saveKey, int32_t number) {
  for (const std::string name : travelling) {
    const std::string here = name + saveKey, there = here + KeptSuffix(number);
    const std::string text = GamePrefs::GetString(here);
    GamePrefs::SetString(here, GamePrefs::GetString(there));
    GamePrefs::SetString(there, text);
  }
  GamePrefs::Save();
}

int32_t PlayerDataUtils::IslandsLeft(const std::string& saveKey) {
  return std::abs(GamePrefs::GetInt(islandsLeft + saveKey));
}
void PlayerDataUtils::SetIslandsLeft(const std::string& saveKey, int32_t number) {
  // Stored as negative, which holds back the next offer; IslandsLeft ignores the sign.
  GamePrefs::SetInt(islandsLeft + saveKey, -number);
}

int32_t PlayerDataUtils::Offer(const std::string& saveKey, const PlayerCacheData& played) {
  const int32_t offered = GamePrefs::GetInt(islandsLeft + saveKey), number = std::abs(offered);
  // Number 0 finds nothing, as Keep counts from 1.
  const std::optional<PlayerCacheData> left = Kept(saveKey, number);
  const bool isWanted = left && MarksOf(*left).deeds != MarksOf(played).deeds;
  // Stored at -2, a wanted island turns the number into 2 and is offered at the next call. An
  // unwanted one, with the same deeds as the played one, leaves 1, and the next call looks at
  // that.
  if (number > 0) GamePrefs::SetInt(islandsLeft + saveKey, isWanted ? number : number - 1);
  return isWanted && offered > 0 ? number : 0;
}

void PlayerDataUtils::Leave(const std::string& fromSaveKey, const std::string& saveKey) {
  // Kept islands go first and the island itself last, so it gets the highest number and is offered
  // first. With 2 kept here and 1 over there, these become 2 and 3, and the island 4.
  for (int32_t number = 1; number <= IslandsLeft(fromSaveKey); number++)
    Leave(fromSaveKey + KeptSuffix(number), saveKey);
  if (const auto left = LoadData(fromSaveKey)) SetIslandsLeft(saveKey, Keep(saveKey, *left, fromSaveKey));
}

void PlayerDataUtils::Move(const std::string& fromSaveKey, const std::string& saveKey) {
  if (saveKey == fromSaveKey || !LoadData(fromSaveKey)) return;
  // Read before Leave and GoTo change what lies there.
  const auto own = LoadData(saveKey);
  const bool isOwnPlayed = own && own->officleLastTime > 0;
  Leave(fromSaveKey, saveKey);
  const int32_t number = IslandsLeft(saveKey);
  // Leave has put the arriving island under the highest number. After this it lies under the
  // save's own key, and the one that was there has that number.
  GoTo(saveKey, number);
  // An island that was played there is offered later; one that never was is passed over. With
  // nothing kept before, that leaves 1 or 0.
  SetIslandsLeft(saveKey, isOwnPlayed ? number : number - 1);
  // The arriving island's copies go to the end, because the last entry stands for what the gateway
  // holds.
  GamePrefs::SetString(knownCopies + saveKey, GamePrefs::GetString(knownCopies + saveKey) + "," +
                                                  GamePrefs::GetString(knownCopies + fromSaveKey));
  for (const std::string name : travelling) GamePrefs::DeleteKey(name + fromSaveKey);
  // What the gateway has said of that place stays: the island may come back there.
  for (const std::string name : {knownCopies, islandsLeft}) GamePrefs::DeleteKey(name + fromSaveKey);
}

int32_t PlayerDataUtils::LatestServer(const std::string& uid) {
  // The remembered server goes before the one of the last login, and either counts only if a save
  // lies there.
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
