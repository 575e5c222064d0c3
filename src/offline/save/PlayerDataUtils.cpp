#include "offline/save/PlayerDataUtils.h"

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Json.h"
#include "schema/RecordJson.h"

namespace HotFix_Project::VQD {

using Engine::Json;

namespace {

constexpr const char* damagedSuffix = "_damaged";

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

}  // namespace

std::optional<PlayerCacheData> PlayerDataUtils::LoadData(const std::string& saveKey) {
  const std::string key = playerFlag + saveKey, text = GamePrefs::GetString(key);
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

void PlayerDataUtils::Save(const std::string& saveKey, const PlayerCacheData& data) {
  Json json = Schema::ToJson(data);
  json.Set("check", Json::Parse(data.check.empty() ? "{}" : data.check));
  GamePrefs::SetString(playerFlag + saveKey, json.Write());
  GamePrefs::Save();
}

void PlayerDataUtils::Inherit(const std::string& saveKey, const std::string& fromSaveKey) {
  if (!HasPlayer(saveKey) && HasPlayer(fromSaveKey))
    GamePrefs::SetString(playerFlag + saveKey, GamePrefs::GetString(playerFlag + fromSaveKey));
}

bool PlayerDataUtils::HasPlayer(const std::string& saveKey) {
  return GamePrefs::HasKey(playerFlag + saveKey);
}

int64_t PlayerDataUtils::GetUniqueID() { return counters->uniqueId--; }

int32_t UniqueIDUtils::GetUID() { return ++counters->UIDIndex; }

void AccountUtils::SaveAccount(const std::string& account) {
  GamePrefs::SetString(SaveAccountKey, account);
  GamePrefs::Save();
}

int64_t AccountUtils::CreateRandomAccount() { return Engine::Time().LocalMilliseconds(); }

std::string AccountUtils::GetSaveAccount() {
  std::string account = GamePrefs::GetString(SaveAccountKey);
  if (account.empty()) {
    account = Engine::ToText(CreateRandomAccount());
    SaveAccount(account);
  }
  return account;
}

}  // namespace HotFix_Project::VQD
