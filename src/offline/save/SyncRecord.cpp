/*
 * Turns a player's save into the JSON record that the gateway keeps, and such a record back into a
 * save, and computes the marks by which copies are told apart. Tables of member pairs drive both
 * directions, so a pair that is added to one travels both ways at once. A record that comes in is
 * parsed and checked before a save is built from it, and a bad one ends in an exception. The marks
 * are taken from the outgoing record too, but cut down to a fixed set of members, so that a new
 * pair doesn't change them.
 */
#include "offline/save/SyncRecord.h"

#include <algorithm>
#include <tuple>

#include "config/OfflineTables.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "net/crypto/Crc32.h"
#include "offline/save/SaveUtils.h"
#include "schema/RecordJson.h"
#include "schema/cspb.h"

namespace HotFix_Project::VQD {

using Engine::Json, Engine::ToText;

namespace {

// What the save and the record call the same thing, each pair once: both ways go by it.
constexpr std::tuple player{std::pair{&PlayerCacheData::officleLastTime, &cspb::SyncData::offlineTime},
                            std::pair{&PlayerCacheData::energy, &cspb::SyncData::ap},
                            std::pair{&PlayerCacheData::gold, &cspb::SyncData::coin},
                            std::pair{&PlayerCacheData::material_1, &cspb::SyncData::material},
                            std::pair{&PlayerCacheData::playerLevel, &cspb::SyncData::level},
                            std::pair{&PlayerCacheData::playerExp, &cspb::SyncData::exp},
                            std::pair{&PlayerCacheData::cityLevel, &cspb::SyncData::barracksLevel},
                            std::pair{&PlayerCacheData::adPlayCount, &cspb::SyncData::adPlayCount}};
// This table and the three after it must keep their pair with gridIndex: ReadAll makes the key of
// each entry from it.
constexpr std::tuple land{std::pair{&LandCacheData::metaId, &cspb::BlockInfo::metaID},
                          std::pair{&LandCacheData::landIndex, &cspb::BlockInfo::gridIndex},
                          std::pair{&LandCacheData::occupiedTime, &cspb::BlockInfo::occupiedTime}};
constexpr std::tuple point{std::pair{&ResCacheData::metaId, &cspb::ResourceInfo::metaID},
                           std::pair{&ResCacheData::landIndex, &cspb::ResourceInfo::gridIndex},
                           std::pair{&ResCacheData::occupiedTime, &cspb::ResourceInfo::occupiedTime},
                           std::pair{&ResCacheData::cumulativeTime, &cspb::ResourceInfo::cumulativeTime}};
constexpr std::tuple soldier{std::pair{&SoldierCacheData::metaId, &cspb::SoldierInfo::metaID},
                             std::pair{&SoldierCacheData::landIndex, &cspb::SoldierInfo::gridIndex},
                             std::pair{&SoldierCacheData::hp, &cspb::SoldierInfo::hp}};
constexpr std::tuple chest{std::pair{&ChestCacheData::reward, &cspb::BoxData::reward},
                           std::pair{&ChestCacheData::landIndex, &cspb::BoxData::gridIndex}};

// The fold assigns pair by pair. For the first pair of land that is record.metaID = save.metaId;
// Read does the same from right to left.
template <class Pairs, class Save, class Record>
void Write(const Pairs& pairs, const Save& save, Record& record) {
  std::apply([&](const auto&... pair) { ((record.*pair.second = save.*pair.first), ...); }, pairs);
}
template <class Pairs, class Save, class Record>
void Read(const Pairs& pairs, Save& save, const Record& record) {
  std::apply([&](const auto&... pair) { ((save.*pair.first = record.*pair.second), ...); }, pairs);
}
// The keys of the table are not sent. The index inside each entry stands for them, so the two have
// to agree, and no entry may be null.
template <class Pairs, class Save, class Record>
void WriteAll(const Pairs& pairs, const Engine::OrderedMap<std::string, std::shared_ptr<Save>>& table,
              std::vector<std::shared_ptr<Record>>& list) {
  for (const auto& [key, entry] : table) Write(pairs, *entry, *list.emplace_back(Schema::New(Record())));
}
// Where an index comes twice, the last entry holds. Null entries are none.
template <class Pairs, class Save, class Record>
void ReadAll(const Pairs& pairs, Engine::OrderedMap<std::string, std::shared_ptr<Save>>& table,
             const std::vector<std::shared_ptr<Record>>& list) {
  // The save that is filled here began as a copy of the device's. Without this, lands or soldiers
  // that the record lacks would live on in it.
  table.Clear();
  for (const auto& entry : list)
    if (entry) Read(pairs, *table.Set(ToText(entry->gridIndex), Schema::New(Save())), *entry);
}

// What the marks of a copy go over. They lie on players' devices, and one that changes is an island that nobody knows:
// this stays as it is, whatever else a record gets.
constexpr const char* markedMembers =
    R"({"offlineTime":0,"syncTime":0,"ap":0,"coin":0,"material":0,)"
    R"("blocks":[{"metaID":0,"gridIndex":0,"occupiedTime":0}],"soldiers":[{"metaID":0,"gridIndex":0,"hp":0}],)"
    R"("level":0,"exp":0,"boxs":[{"reward":0,"gridIndex":0}],"fogBlocks":[{"ID":0,"unlockID":0}],"barracksLevel":0,)"
    R"("resources":[{"metaID":0,"gridIndex":0,"occupiedTime":0,"cumulativeTime":0}],"adPlayCount":0,"check":null})";

// Walks the example, not the value, so members that the example doesn't name fall away. Its
// numbers are only placeholders: the example {"hp":0} makes {"hp":70} of {"hp":70,"x":1}. The
// first item of an example's array is the pattern for every item of the value's.
Json LikeExample(const Json& example, const Json& value) {
  if (example.GetKind() == Json::Kind::Array) {
    Json list = Json::Array();
    for (const Json& item : value.Items()) list.Add(LikeExample(example[0], item));
    return list;
  }
  if (example.GetKind() != Json::Kind::Object) return value;
  Json record = Json::Object();
  for (const auto& [name, like] : example.Members()) record.Set(name, LikeExample(like, value[name]));
  return record;
}

// A part of a record reads like one of somebody who has nothing.
cspb::SyncData Parse(const std::string& text) {
  const Json json = Json::Parse(text);
  for (const char* member :
       {"offlineTime", "ap", "coin", "blocks", "soldiers", "boxs", "fogBlocks", "barracksLevel", "resources"})
    if (!json.Has(member)) throw std::runtime_error("the record is not whole");
  auto data = Schema::FromJson<cspb::SyncData>(json);
  if (data.barracksLevel < 1 || data.fogBlocks.empty())
    throw std::runtime_error("every player has a city, and sees some of the island");
  using Buildings = Game::Meta::MetaDemo_Building;
  // An exception of its own kind, so that a caller can tell a record from a newer game from a
  // broken one. Level 1 passes without a look at the table. While the table is empty nothing is
  // refused here, or each city above level 1 would seem too new.
  if (data.barracksLevel > 1 && Buildings::Count() > 0 && !Buildings::Get(data.barracksLevel))
    throw NewerRecord("there is no such city hall");
  return data;
}

}  // namespace

std::string ToSyncRecord(const PlayerCacheData& save, bool isCheck) {
  cspb::SyncData data;
  Write(player, save, data);
  WriteAll(land, save.landList, data.blocks);
  WriteAll(point, save.resList, data.resources);
  WriteAll(soldier, save.soldierList, data.soldiers);
  WriteAll(chest, save.chestList, data.boxs);
  // Fog blocks are a plain map from the id's text to a number, so WriteAll can't take them. An id
  // that is no number goes out as 0.
  for (const auto& [block, unlock] : save.unlockFogBlock)
    data.fogBlocks.push_back(
        Schema::New(cspb::FogBlockData{.ID = Engine::ParseInt32(block).value_or(0), .unlockID = unlock}));
  Json json = Schema::ToJson(data);
  // save.check is JSON text already. It is parsed so that it nests in the record as a value and
  // not as a quoted string; where it is empty or not wanted, the member is null.
  json.Set("check", isCheck && !save.check.empty() ? Json::Parse(save.check) : Json());
  return json.Write();
}

// Throws when the text is no whole record or comes from a newer game, and the caller then gets no
// save at all.
PlayerCacheData FromSyncRecord(const std::string& text, const PlayerCacheData& device) {
  const cspb::SyncData data = Parse(text);
  // Whatever the record has no member for stays as the device has it.
  PlayerCacheData save = device;
  Read(player, save, data);
  // Amounts from outside are brought into range before they count: a coin of -5 becomes 0. Energy
  // and the ad count get only an upper limit, and none without the settings.
  save.gold = std::clamp<int64_t>(save.gold, 0, SaveUtils::mostGold);
  if (const auto* setting = Game::Meta::MetaDemo_Setting::Inst()) {
    save.energy = std::min(save.energy, setting->initialEnergy);
    save.adPlayCount = std::min(save.adPlayCount, setting->adAddCountLimit);
  }
  ReadAll(land, save.landList, data.blocks);
  ReadAll(point, save.resList, data.resources);
  ReadAll(soldier, save.soldierList, data.soldiers);
  ReadAll(chest, save.chestList, data.boxs);
  save.unlockFogBlock.Clear();
  for (const auto& block : data.fogBlocks)
    if (block) save.unlockFogBlock.Set(ToText(block->ID), block->unlockID);
  return save;
}

// The three marks differ in what they leave out. Fifty coins won change deeds but not sign, which
// has the amounts set to 0. A point that has gathered for a while changes sign but not deeds,
// which has no points in it. old keeps both, so either of them changes it.
CopyMarks MarksOf(const PlayerCacheData& save) {
  // The text is cut at the braces and its pieces are sorted before the checksum, so the order of
  // entries doesn't matter: lands 3 and 7 give the same number as 7 and 3. old is given no braces
  // to cut at.
  auto number = [](const Json& record, const char* between) {
    std::vector<std::string> entries = Engine::Split(record.Write(), between);
    std::ranges::sort(entries);
    const std::string text = Engine::Join(entries, "");
    return ToText(Net::Crc32({reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
  };
  // Asked for without check, so what that holds has no influence on the marks.
  Json all = LikeExample(Json::Parse(markedMembers), Json::Parse(ToSyncRecord(save, false)));
  // Set to 0 and not removed, which keeps the shape of the text. Two copies that differ only in
  // these three get the same marks.
  for (const char* passing : {"offlineTime", "ap", "adPlayCount"}) all.Set(passing, 0);
  Json island = all, deeds = all;
  for (const char* amount : {"coin", "material", "level", "exp"}) island.Set(amount, 0);
  deeds.Set("resources", Json::Array());
  return {.sign = number(island, "{}"), .deeds = number(deeds, "{}"), .old = number(all, "")};
}

}  // namespace HotFix_Project::VQD
