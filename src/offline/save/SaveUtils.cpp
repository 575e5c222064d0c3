/*
 * Each change of the player's state is handed to the bound player's PlayerGameData, and for gold
 * the counter on the screen is brought in step as well. Prices and ad rewards run through Add and
 * SaveCurrency, which writes the record and then lets ShowGold work out the counter from it. Drop
 * and ResPointCollect stop after the record, so the counter catches up at a later ShowGold. Apart
 * from the gold display and the energy that GMBody shows, the functions here need a player to be
 * bound already.
 */
#include "offline/save/SaveUtils.h"

#include <algorithm>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "config/OfflineTables.h"
#include "config/RewardKinds.h"
#include "model/PlayerGameInfo.h"
#include "offline/save/SavedIsland.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/records.h"

namespace HotFix_Project::VQD {

namespace {

// More than anybody gathers. Rewards and the console's numbers may be anything, and are added up.
int64_t Sensible(int64_t gold) { return std::clamp<int64_t>(gold, 0, SaveUtils::mostGold); }

PlayerGameData& Data() { return *SimulationDataCenter::Instance().playerGameData; }

// None before the login.
int64_t* Shown() {
  // Null as soon as one link of the chain is absent, so both callers test the pointer before they
  // use it.
  const auto& player = PlayerGameInfo::Instance().PlayerData();
  if (!player || !player->currencyModule || !player->currencyModule->currencyMap) return nullptr;
  return &player->currencyModule->currencyMap->datas[static_cast<int32_t>(GameCurrencyEnum::CURRENCY_DOLLAR)];
}

// Costs come in as negative amounts. The limit is put on the sum: a price of 300 with 200 in the
// save leaves 0, not -100.
void Add(int64_t gold) { SaveUtils::SaveCurrency(Sensible(Data().playerCacheData.gold + gold)); }

}  // namespace

// Gold

int64_t SaveUtils::ShownGold() {
  const int64_t* shown = Shown();
  return shown ? *shown : 0;
}

// Worked out anew from the save instead of being added to, so a repeated call can't count coins
// twice. With 500 saved and 120 still flying it shows 380. The event goes out even when there is
// no counter to set.
void SaveUtils::ShowGold() {
  const auto& player = SimulationDataCenter::Instance().playerGameData;
  if (int64_t* shown = player ? Shown() : nullptr)
    *shown = Sensible(player->playerCacheData.gold - SavedIsland::GoldInFlight());
  GameFrame::DispatchEvent(ME_RefreshResource());
}

// The record comes first, because ShowGold reads the gold from there.
void SaveUtils::SaveCurrency(int64_t gold) {
  Data().SaveCurrencyData(gold);
  ShowGold();
}

// The gold is gone from the save before the callback runs, so whatever that starts sees the new
// balance. An empty callback is fine.
void SaveUtils::Train(std::function<void()> callBack, int64_t costCount) {
  Add(-costCount);
  if (callBack) callBack();
}

void SaveUtils::LevelUp(std::function<void()> callBack, int64_t costCount) {
  Add(-costCount);
  if (callBack) callBack();
}

void SaveUtils::Treatment(int64_t costCount) { Add(-costCount); }
void SaveUtils::FogBlockUnlock(int64_t costCount) { Add(-costCount); }
void SaveUtils::AdsReward(int32_t reward) { Add(reward); }

// What is in flight is added because ShowGold takes it off again: 1000 asked for with 50 flying
// saves 1050 and shows 1000.
void SaveUtils::GMGold(int64_t reward) { SaveCurrency(Sensible(reward) + SavedIsland::GoldInFlight()); }

// Here the limit is on the reward alone, so a negative one takes nothing away.
void SaveUtils::Drop(int64_t reward) {
  Data().SaveCurrencyData(Data().playerCacheData.gold + Sensible(reward));
}
void SaveUtils::ResPointCollect(int64_t reward) { Drop(reward); }

// Energy

void SaveUtils::SaveActionPoint(int32_t energy) {
  energy = std::max(energy, 0);
  PlayerGameData::ShowEnergy(energy);
  Data().SaveActionPoint(energy);
}

// The record keeps its energy. The number shown is capped at initialEnergy, but only if the
// settings are there.
void SaveUtils::GMBody(int32_t reward) {
  const auto* setting = Game::Meta::MetaDemo_Setting::Inst();
  PlayerGameData::ShowEnergy(setting ? std::min(reward, setting->initialEnergy) : reward);
}

void SaveUtils::AddAdPlayCount() { Data().SaveAdPlayCount(Data().playerCacheData.adPlayCount + 1); }

// Soldiers

void SaveUtils::SaveSoldier(const SoldierCacheData& soldier) { Data().AddSoldier(soldier); }
void SaveUtils::RemoveSoldier(const SoldierCacheData& soldier) { Data().RemoveSoldier(soldier); }
void SaveUtils::UpdateSoldier(const SoldierCacheData& soldier) { Data().UpdateSoldier(soldier); }
void SaveUtils::UpdateSoldierHP(const SoldierCacheData& soldier, int64_t hp) {
  Data().UpdateSoldierHP(soldier, hp);
}

// The two lands have to differ: soldiers are saved by land, and the removal would otherwise take
// the merged one that was saved just before.
void SaveUtils::UpdateSoldierBySynthesis(const SoldierCacheData& updateSoldier,
                                         int32_t removeSoldierLandIndex) {
  Data().UpdateSoldier(updateSoldier);
  Data().RemoveSoldierByIndex(removeSoldierLandIndex);
}

void SaveUtils::UpdateSoldierByExchangeSoldier(const SoldierCacheData& soldierA,
                                               const SoldierCacheData& soldierB) {
  Data().UpdateSoldierByExchangeSoldier(soldierA, soldierB);
}

// The land that was left is passed separately, since soldiers are saved by the land on which they
// stand.
void SaveUtils::UpdateSoldierByExchangeLand(const SoldierCacheData& soldier, int32_t oldLandIndex) {
  Data().UpdateSoldierByExchangeLand(soldier, oldLandIndex);
}

// The island

void SaveUtils::SaveLand(const LandCacheData& land) { Data().AddLand(land); }
void SaveUtils::SaveGuideLand(int32_t landIndex) { Data().AddGuideLand(landIndex); }
void SaveUtils::SaveChest(const ChestCacheData& chest) { Data().AddChest(chest.landIndex, chest.reward); }
void SaveUtils::RemoveChest(int32_t landIndex) { Data().RemoveChest(landIndex); }
void SaveUtils::AddFogBlock(const std::string& id, int32_t unlockMetaId) {
  Data().AddFogBlock(id, unlockMetaId);
}
void SaveUtils::AddResPoint(int32_t id, int32_t resType, bool forceSave) {
  Data().AddResPoint(id, resType, forceSave);
}
void SaveUtils::UnlockResPoint(int32_t index) { Data().UnlockResPoint(index); }
void SaveUtils::UpdateResPointTime(int32_t index, int64_t time, bool forceSave) {
  Data().UpdateResPointTime(index, time, forceSave);
}
void SaveUtils::SaveCityLevel(int32_t level) { Data().SaveCityLevel(level); }
void SaveUtils::ForceSave() { Data().ForceSave(); }

}  // namespace HotFix_Project::VQD
