#include "offline/save/SyncRecord.h"

#include <algorithm>
#include <stdexcept>

#include "config/OfflineTables.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "net/crypto/Crc32.h"
#include "offline/save/SaveUtils.h"
#include "schema/RecordJson.h"
#include "schema/cspb.h"

namespace HotFix_Project::VQD {

using Engine::Json, Engine::ToText;

std::string ToSyncRecord(const PlayerCacheData& save, bool isCheck) {
  cspb::SyncData data;
  data.offlineTime = save.officleLastTime;
  data.ap = save.energy;
  data.coin = save.gold;
  data.material = save.material_1;
  data.level = save.playerLevel;
  data.exp = save.playerExp;
  data.barracksLevel = save.cityLevel;
  data.adPlayCount = save.adPlayCount;
  for (const auto& [key, land] : save.landList)
    data.blocks.push_back(Schema::New(cspb::BlockInfo{
        .metaID = land->metaId, .gridIndex = land->landIndex, .occupiedTime = land->occupiedTime}));
  for (const auto& [key, point] : save.resList)
    data.resources.push_back(Schema::New(cspb::ResourceInfo{.metaID = point->metaId,
                                                            .gridIndex = point->landIndex,
                                                            .occupiedTime = point->occupiedTime,
                                                            .cumulativeTime = point->cumulativeTime}));
  for (const auto& [key, soldier] : save.soldierList)
    data.soldiers.push_back(Schema::New(
        cspb::SoldierInfo{.metaID = soldier->metaId, .gridIndex = soldier->landIndex, .hp = soldier->hp}));
  for (const auto& [key, chest] : save.chestList)
    data.boxs.push_back(Schema::New(cspb::BoxData{.reward = chest->reward, .gridIndex = chest->landIndex}));
  for (const auto& [block, unlock] : save.unlockFogBlock)
    data.fogBlocks.push_back(
        Schema::New(cspb::FogBlockData{.ID = Engine::ParseInt32(block).value_or(0), .unlockID = unlock}));
  Json json = Schema::ToJson(data);
  json.Set("check", isCheck && !save.check.empty() ? Json::Parse(save.check) : Json());
  return json.Write();
}

namespace {

void Require(bool holds, const char* complaint) {
  if (!holds) throw std::runtime_error(complaint);
}

// A part of a record reads like one of somebody who has nothing.
cspb::SyncData Read(const std::string& text) {
  const Json json = Json::Parse(text);
  for (const char* member :
       {"offlineTime", "ap", "coin", "blocks", "soldiers", "boxs", "fogBlocks", "barracksLevel", "resources"})
    Require(json.Has(member), "the record is not whole");
  auto data = Schema::FromJson<cspb::SyncData>(json);
  Require(data.barracksLevel >= 1, "every player has a city");
  Require(data.barracksLevel == 1 || Game::Meta::MetaDemo_Building::Count() == 0 ||
              Game::Meta::MetaDemo_Building::Get(data.barracksLevel),
          "there is no such city hall");
  Require(!data.fogBlocks.empty(), "every player sees some of the island");
  return data;
}

// Where an index comes twice, the last entry holds. Null entries are none.
template <class Record, class Entry, class Make>
void Fill(Schema::Map<std::string, std::shared_ptr<Record>>& table,
          const std::vector<std::shared_ptr<Entry>>& list, Make make) {
  table.Clear();
  for (const auto& entry : list)
    if (entry) table.Set(ToText(entry->gridIndex), Schema::New(make(*entry)));
}

}  // namespace

PlayerCacheData FromSyncRecord(const std::string& text, const PlayerCacheData& device) {
  const cspb::SyncData data = Read(text);
  PlayerCacheData save = device;
  save.officleLastTime = data.offlineTime;
  save.energy = data.ap;
  save.gold = std::clamp<int64_t>(data.coin, 0, SaveUtils::mostGold);
  save.material_1 = data.material;
  save.playerLevel = data.level;
  save.playerExp = data.exp;
  save.cityLevel = data.barracksLevel;
  save.adPlayCount = data.adPlayCount;
  if (const auto* setting = Game::Meta::MetaDemo_Setting::Inst()) {
    save.energy = std::min(save.energy, setting->initialEnergy);
    save.adPlayCount = std::min(save.adPlayCount, setting->adAddCountLimit);
  }
  Fill(save.landList, data.blocks, [](const cspb::BlockInfo& land) {
    return LandCacheData{
        .metaId = land.metaID, .landIndex = land.gridIndex, .occupiedTime = land.occupiedTime};
  });
  Fill(save.resList, data.resources, [](const cspb::ResourceInfo& point) {
    return ResCacheData{.metaId = point.metaID,
                        .landIndex = point.gridIndex,
                        .occupiedTime = point.occupiedTime,
                        .cumulativeTime = point.cumulativeTime};
  });
  Fill(save.soldierList, data.soldiers, [](const cspb::SoldierInfo& soldier) {
    return SoldierCacheData{.metaId = soldier.metaID, .hp = soldier.hp, .landIndex = soldier.gridIndex};
  });
  Fill(save.chestList, data.boxs, [](const cspb::BoxData& chest) {
    return ChestCacheData{.reward = chest.reward, .landIndex = chest.gridIndex};
  });
  save.unlockFogBlock.Clear();
  for (const auto& block : data.fogBlocks)
    if (block) save.unlockFogBlock.Set(ToText(block->ID), block->unlockID);
  return save;
}

std::string MarkOf(PlayerCacheData save) {
  save.officleLastTime = 0;
  save.energy = save.adPlayCount = 0;  // may be cut on the way back
  const std::string record = ToSyncRecord(save, false);
  return ToText(Net::Crc32({reinterpret_cast<const uint8_t*>(record.data()), record.size()}));
}

std::string IslandOf(PlayerCacheData save) {
  save.gold = save.material_1 = save.playerExp = 0;
  save.playerLevel = save.energy = save.adPlayCount = 0;
  return ToSyncRecord(save, false);
}

}  // namespace HotFix_Project::VQD
