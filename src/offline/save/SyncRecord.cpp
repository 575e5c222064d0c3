#include "offline/save/SyncRecord.h"

#include <algorithm>
#include <stdexcept>

#include "config/OfflineTables.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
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

void TakeSyncRecord(PlayerCacheData& save, const std::string& text, bool isRead) {
  Json json = Json::Parse(text);
  if (json.GetKind() != Json::Kind::Object) throw std::runtime_error("no record");
  auto data = Schema::FromJson<cspb::SyncData>(json);
  if (data.barracksLevel < 1) throw std::runtime_error("no city");  // every player has one

  save.gold = data.coin;
  save.material_1 = data.material;
  save.playerLevel = data.level;
  save.playerExp = data.exp;
  save.cityLevel = data.barracksLevel;
  save.adPlayCount = data.adPlayCount;
  if (isRead) {
    save.energy = data.ap;
    save.officleLastTime = data.offlineTime;
  }
  if (const auto* setting = Game::Meta::MetaDemo_Setting::Inst()) {
    save.energy = std::min(save.energy, setting->initialEnergy);
    save.adPlayCount = std::min(save.adPlayCount, setting->adAddCountLimit);
  }

  // Where an index comes twice, the last entry holds. Null entries are none.
  save.landList.Clear();
  for (const auto& block : data.blocks)
    if (block)
      save.landList.Set(
          ToText(block->gridIndex),
          Schema::New(LandCacheData{
              .metaId = block->metaID, .landIndex = block->gridIndex, .occupiedTime = block->occupiedTime}));
  auto gathered = std::move(save.resList);  // goes on while the answer is under way
  save.resList = {};
  for (const auto& point : data.resources) {
    if (!point) continue;
    const std::string key = ToText(point->gridIndex);
    auto ours = isRead ? nullptr : gathered.Get(key);
    save.resList.Set(key, Schema::New(ResCacheData{
                              .metaId = point->metaID,
                              .landIndex = point->gridIndex,
                              .occupiedTime = point->occupiedTime,
                              .cumulativeTime = ours ? ours->cumulativeTime : point->cumulativeTime}));
  }
  save.soldierList.Clear();
  for (const auto& soldier : data.soldiers)
    if (soldier)
      save.soldierList.Set(
          ToText(soldier->gridIndex),
          Schema::New(SoldierCacheData{
              .metaId = soldier->metaID, .hp = soldier->hp, .landIndex = soldier->gridIndex}));
  save.chestList.Clear();
  for (const auto& chest : data.boxs)
    if (chest)
      save.chestList.Set(ToText(chest->gridIndex),
                         Schema::New(ChestCacheData{.reward = chest->reward, .landIndex = chest->gridIndex}));
  save.unlockFogBlock.Clear();
  for (const auto& block : data.fogBlocks)
    if (block) save.unlockFogBlock.Set(ToText(block->ID), block->unlockID);
}

}  // namespace HotFix_Project::VQD
