/*
 * Holds the record of one player's island while the program runs and brings it to the device. The
 * changing methods work on the record in memory, and the end of the frame writes it once if
 * something is unsaved, however many changes there were. FollowTime compares the clocks in every
 * frame to find time that no frame has counted, and credits it as time away. Init has to come
 * first, since nothing is written before it, and from CheckResetAdPlayCount on the island counts
 * as being played, so that each save also carries the time.
 */
#include "offline/save/PlayerGameData.h"

#include <algorithm>
#include <tuple>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Timer.h"
#include "gateway/login/GameTime.h"
#include "map/draw/MapResTypeCom.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SavedIsland.h"
#include "ui/dialogs/NoticePanel.h"

namespace HotFix_Project::VQD {

using Engine::DateTime, Engine::ToText, Game::Meta::MetaDemo_Key, Game::Meta::MetaDemo_Setting;

namespace {

// The table's row, or none before it has been loaded.
const MetaDemo_Setting* Setting() { return MetaDemo_Setting::Inst(); }

// The compiler names a kind that is missing here: it would tell its first story for ever.
int32_t* TapCount(PlayerCacheData& data, MapResType type) {
  switch (type) {
    case MapResType::Village:
      return &data.villageTapCount;
    case MapResType::Cave:
      return &data.caveTapCount;
    case MapResType::GoldMine:
      return &data.goldMineTapCount;
    case MapResType::Forest:
    case MapResType::Lake:
    case MapResType::Mountain:
    case MapResType::Hill:
    case MapResType::TreasureChest:
      break;
  }
  // Null stands for a kind without a count: reading it then gives 0, and counting it does nothing.
  return nullptr;
}

}  // namespace

PlayerGameData::PlayerGameData(int32_t serId, const std::string& uid)
    : uid(uid), serId(serId), saveKey(PlayerDataUtils::SaveKey(serId, uid)) {
  Engine::Loop().Add(Engine::Stage::FrameEnd, {this, &PlayerGameData::OnFrameEnd});
  // Gives the clocks a starting point, from which the first frame measures.
  FollowTime();
}

PlayerGameData::~PlayerGameData() {
  Engine::Loop().Remove(Engine::Stage::FrameEnd, {this, &PlayerGameData::OnFrameEnd});
  // What has changed since the last frame end would otherwise be lost.
  if (isUnsaved) SaveNow();
}

// Never 0: of a save that says that its island was never there.
int64_t PlayerGameData::Now() {
  return GameTime::IsKnown() ? std::max<int64_t>(GameTime::Time(), 1) : Engine::Time().UtcMilliseconds();
}

// The record on the device

bool PlayerGameData::Init(bool newPlayer) {
  Debug::Log("PlayerGameData ========================Init newPlayer={0}serId={1},uid={2}", newPlayer, serId,
             uid);
  // Without a time of leaving, the program ended before the island was ever there: the gateway may hold a
  // save that was still to be read.
  const bool isThere = !newPlayer && LoadData();
  // Set before a new island is generated, because SaveNow writes nothing until then.
  isLoaded = true;
  if (!isThere) GenerateData();
  // A save that was never entered counts as new too, so TakeCopy may replace it without keeping
  // it.
  isNew = !isThere || playerCacheData.officleLastTime <= 0;
  return !isNew;
}

void PlayerGameData::GenerateData() {
  const MetaDemo_Setting* setting = Setting();
  int32_t gold = setting ? setting->initialGold : 0, energy = setting ? setting->initialEnergy : 0;
  // The time of leaving is not set here. It comes once the island is being played, and until then
  // Init takes the save for a new one.
  playerCacheData = {.cityLevel = 1, .playerLevel = 1, .energy = energy, .gold = gold, .check = "{}"};
  constexpr int32_t openFogBlocks[] = {45, 46, 55, 56};
  // The blocks get the numbers 1 to 4 in this order: 45 has 1, 46 has 2, 55 has 3 and 56 has 4.
  for (int32_t unlock = 1; int32_t block : openFogBlocks)
    playerCacheData.unlockFogBlock.Add(ToText(block), unlock++);
  SaveUtils::ShowGold();
  ForceSave();
  SaveNow();
  Debug::Log("GenerateData===============gold={0}, initialGold={1},Energy={2},initialEnergy={3}", gold, gold,
             energy, energy);
}

bool PlayerGameData::LoadData() {
  std::optional<PlayerCacheData> data = PlayerDataUtils::LoadData(saveKey);
  if (!data) return false;
  playerCacheData = std::move(*data);
  SaveUtils::ShowGold();
  Debug::Log("LoadData ==================goldCount ={0}，playerCacheData.officleLastTime={1}",
             playerCacheData.gold, playerCacheData.officleLastTime);
  const std::pair<const char*, size_t> counts[] = {{"cityLevel", playerCacheData.cityLevel},
                                                   {"landList", playerCacheData.landList.Count()},
                                                   {"soldierList", playerCacheData.soldierList.Count()},
                                                   {"guideLandList", playerCacheData.guideLandList.size()},
                                                   {"chestList", playerCacheData.chestList.Count()},
                                                   {"unlockFogBlock", playerCacheData.unlockFogBlock.Count()},
                                                   {"initialEnergy", playerCacheData.energy}};
  for (const auto& [name, count] : counts) Debug::Log("LoadData =================={0} ={1}", name, count);
  return true;
}

void PlayerGameData::OnFrameEnd() {
  // Goes before the save, so that what was gathered for time away is written in the same frame.
  FollowTime();
  if (isUnsaved) SaveNow();
}

void PlayerGameData::SaveNow() {
  isUnsaved = false;
  // After GoTo another island lies under this key, and writing the record from memory would
  // destroy it.
  if (!isLoaded || isClosed) return;
  // Before the island is being played the old time must survive a save, because IsNewDay works out
  // from it how long the player was away.
  if (isHere) playerCacheData.officleLastTime = Now();
  PlayerDataUtils::Save(saveKey, playerCacheData);
}

void PlayerGameData::TakeCopy(PlayerCacheData copy) {
  // The number that Keep returns is dropped and the count of offers stays as it is. So this copy
  // is not offered, and the next one kept takes its place.
  if (!isNew) PlayerDataUtils::Keep(saveKey, playerCacheData);
  playerCacheData = std::move(copy);
  // From now on there is something worth keeping if yet another copy comes.
  isNew = false;
  SaveNow();
  SaveUtils::ShowGold();
}

void PlayerGameData::Correct(const PlayerCacheData& copy) {
  PlayerCacheData& save = playerCacheData;
  // Gives references to the four amounts, so the same function serves to compare them and, below,
  // to overwrite them. Everything else in the record stays as it is.
  auto amounts = [](auto& data) {
    return std::tie(data.gold, data.material_1, data.playerLevel, data.playerExp);
  };
  // Equal amounts must stop here, or each call would replace the kept island with an identical
  // one.
  if (amounts(save) == amounts(copy)) return;
  PlayerDataUtils::Keep(saveKey, save);
  amounts(save) = amounts(copy);
  SaveNow();
  SaveUtils::ShowGold();
}

void PlayerGameData::GoTo(int32_t number) {
  // Has to come before the exchange, which works on the stored texts: the latest changes go with
  // this island, and afterwards its key belongs to the other one.
  SaveNow();
  PlayerDataUtils::GoTo(saveKey, number);
  Close();
}

void PlayerGameData::MoveTo(int32_t newServer) {
  if (newServer == serId) return;
  const std::string newKey = PlayerDataUtils::SaveKey(newServer, uid);
  // Move reads the island from the preferences, so the record must be there in its latest state.
  // The key changes after the move, and later saves follow the island to its new place.
  SaveNow();
  PlayerDataUtils::Move(saveKey, newKey);
  serId = newServer;
  saveKey = newKey;
}

// Energy, and the time away

int32_t PlayerGameData::EnergyRecover() {
  constexpr int32_t usual = 180;
  int32_t seconds = Setting() ? Setting()->energyRecover : usual;
  // Callers divide by this, so a zero or negative value in the table gives way to the usual one.
  return seconds > 0 ? seconds : usual;
}

bool PlayerGameData::CheckEnergyMax() const {
  // Without the table there is no known limit; energy then counts as full, and the ticks add
  // nothing.
  return !Setting() || playerCacheData.energy >= Setting()->initialEnergy;
}

void PlayerGameData::EnergyRecoverTimer() {
  // A second call would otherwise leave two timers running and energy would come twice as fast. It
  // cancels every timer that this object owns.
  Engine::CancelTimers(this);
  Engine::CallEvery(this, 1, 1, Engine::forever, {this, &PlayerGameData::OnEnergyTick});
}

void PlayerGameData::OnEnergyTick() {
  countedInPause++;
  // The order matters: with full energy the counter does not move, so the wait for the next point
  // does not run down meanwhile. At 180 seconds a point, 179 ticks just count and the next one
  // gives the point.
  if (CheckEnergyMax() || ++energyRecoverTime < EnergyRecover()) return;
  energyRecoverTime = 0;
  GameFrame::DispatchEvent(
      ME_ShowNotice{.content = Engine::FormatLeniently(MetaDemo_Key::GetStrByKey("tipsEnergyRecover"), {1}),
                    .noticeType = NoticeTypeEnum::SIMPLE_NOTICE,
                    .data = SlightNotice()});
  AddEnergy(1);
}

void PlayerGameData::CalcPhysicalStrength(double seconds) {
  // Seconds already waited count as well. With 100 waited, 300 away and 180 for a point, the total
  // of 400 gives 2 points. The 40 left over are dropped here; FollowTime puts them back.
  int64_t total = energyRecoverTime + std::max<int64_t>(0, static_cast<int64_t>(seconds));
  energyRecoverTime = 0;
  int64_t restored = total / EnergyRecover();
  Debug::Log("CalcPhysicalStrength======energyRecoverTime={0},EnergyRecover={1},restoreTotal={2}",
             energyRecoverTime, EnergyRecover(), restored);
  int32_t before = playerCacheData.energy;
  AddEnergy(restored);
  // Measured on the record and not taken from the points, because the limit may have swallowed
  // some or all of them.
  if (int32_t gain = playerCacheData.energy - before; gain > 0)
    NoticeUtils::ShowSimpleNotice(
        Engine::FormatLeniently(MetaDemo_Key::GetStrByKey("tipsEnergyRecover"), {gain}));
}

void PlayerGameData::Pause(bool begins) {
  FollowTime();  // what the points have gathered is in the save that follows
  if (!begins) return;
  countedInPause = 0;
  // FollowTime has just set this to the current moment, so the call above must stay first.
  pauseBegan = lastReal;
}

// What no frame has counted was time away, as if the game had been closed: the machine slept, or the program
// stood still. Only one of the two clocks may know of it.
void PlayerGameData::FollowTime() {
  constexpr double longestFrame = 5;
  const Engine::Clock& clock = Engine::Time();
  const double real = clock.RealTime(), utc = static_cast<double>(clock.UtcMilliseconds()) / 1000;
  // Takes the clock that went further and subtracts what the frames have counted. If UTC moved by
  // 602 seconds, the real time by 2 and the frames by 1, the player was away for 601. A clock that
  // was set back loses against the other one.
  const double away = std::max(real - lastReal, utc - lastUtc) - (clock.now - lastNow);
  lastReal = real;
  lastUtc = utc;
  lastNow = clock.now;
  // Shorter gaps are taken for slow frames and not for absence. They are not carried over, as the
  // clocks have been noted already.
  if (away < longestFrame) return;
  countedInPause += static_cast<int64_t>(away);
  // Until the island is being played, absence is reckoned from the saved time of leaving;
  // crediting it here too would count it twice.
  if (!isHere) return;
  Debug::Log("FollowTime======{0} seconds", static_cast<int64_t>(away));
  SavedIsland::Gather(static_cast<int64_t>(away));
  // Worked out before CalcPhysicalStrength, which sets the counter to zero. With 100 seconds
  // waited, 300 away and 180 for a point, 2 points are added and the remaining 40 go on counting.
  const int64_t counted = energyRecoverTime + static_cast<int64_t>(away);
  if (counted >= EnergyRecover()) CalcPhysicalStrength(away);
  energyRecoverTime = static_cast<int32_t>(counted % EnergyRecover());
}

// Never beyond the most that refills: what was above it is lost. A gateway's copy may have had less than none.
void PlayerGameData::AddEnergy(int64_t points) {
  if (!Setting()) return;
  // Debt is wiped before the points are added: from -3, two points make 2 and not -1.
  int64_t energy = std::min<int64_t>(std::max(playerCacheData.energy, 0) + points, Setting()->initialEnergy);
  SaveActionPoint(static_cast<int32_t>(energy));
  ShowEnergy(playerCacheData.energy);
}

void PlayerGameData::ShowEnergy(int32_t energy) {
  GameFrame::DispatchEvent(ME_RefreshPhysicalStrength{
      .curPhysicalStrength = energy, .maxPhysicalStrength = Setting() ? Setting()->initialEnergy : 0});
}

void PlayerGameData::SaveActionPoint(int32_t energy) {
  playerCacheData.energy = energy;
  ForceSave();
}

bool PlayerGameData::IsNewDay() {
  int64_t now = Now();
  int64_t& last = playerCacheData.officleLastTime;
  // A reference into the record: an island without a time of leaving gets the present one here,
  // and so has been away for 0 seconds.
  if (last <= 0) last = now;
  DateTime today = TimeUtils::GetDateTime(now), lastDay = TimeUtils::GetDateTime(last);
  // Kept in a member, because CheckResetAdPlayCount turns it into energy afterwards.
  officleTotalSeconds = (now - last) / 1000;
  // Negative when the clock now stands before the saved time; such an absence counts as none.
  if (officleTotalSeconds < 0) {
    Debug::LogError("=====officleTotalSeconds error={0}", officleTotalSeconds);
    officleTotalSeconds = 0;
  }
  Debug::Log("IsNewDay ServerTime={0},officleLastTime={1},officleTotalSeconds={2}",
             today.Format("yyyy_MM_dd_HH:mm"), lastDay.Format("yyyy_MM_dd_HH: mm"), officleTotalSeconds);
  return std::tie(today.year, today.month, today.day) >= std::tie(lastDay.year, lastDay.month, lastDay.day);
}

void PlayerGameData::CheckResetAdPlayCount() {
  // Has to read the time of leaving before isHere is set, since from then on every save overwrites
  // it.
  const bool isNewDay = IsNewDay();
  FollowTime();  // until now he was away
  // Also what has passed of a pause that goes on.
  countedInPause = std::max(countedInPause, static_cast<int64_t>(lastReal - pauseBegan));
  // From here on saves carry the present time, and FollowTime credits gaps to the island.
  isHere = true;
  if (!isNewDay) return;
  SaveAdPlayCount(0);
  // Whole points only: 1000 seconds at 180 a point give 5, and the 100 left over are not carried
  // on.
  int64_t restored = officleTotalSeconds / EnergyRecover();
  Debug::Log("CalcOfficlePhysicalStrength======officleTotalSeconds={0},EnergyRecover={1},restoreTotal={2}",
             officleTotalSeconds, EnergyRecover(), restored);
  AddEnergy(restored);
}

void PlayerGameData::SaveAdPlayCount(int32_t newAdPlayCount) {
  playerCacheData.adPlayCount = newAdPlayCount;
  ForceSave();
}

void PlayerGameData::SaveOfficleLastTime() {
  FollowTime();  // the program may end in the moment in which the machine wakes
  // Set here whether or not the island is being played, unlike in SaveNow.
  playerCacheData.officleLastTime = Now();
  Debug::Log("SaveOfficleLastTime=============={0}",
             TimeUtils::GetDateTime(playerCacheData.officleLastTime).Format("yyyy_MM_dd_HH: mm"));
  SaveNow();
}

// What the player has

void PlayerGameData::SaveCurrencyData(int64_t newGold) {
  playerCacheData.gold = newGold;
  ForceSave();
}

void PlayerGameData::SaveCityLevel(int32_t level) {
  playerCacheData.cityLevel = level;
  ForceSave();
}

void PlayerGameData::AddShipDialogueList(const std::string& shipName) {
  auto& spoken = playerCacheData.shipDialogueList;
  if (std::find(spoken.begin(), spoken.end(), shipName) != spoken.end()) return;
  spoken.push_back(shipName);
  ForceSave();
}

void PlayerGameData::AddFogBlock(const std::string& id, int32_t unlockMetaId) {
  // The first entry stays; a second unlocking of the same block is logged and changes nothing.
  if (playerCacheData.unlockFogBlock.Contains(id)) {
    Debug::LogError(" same key has already been added. Key: id={0},unlockMetaId={1}", id, unlockMetaId);
    return;
  }
  playerCacheData.unlockFogBlock.Add(id, unlockMetaId);
  ForceSave();
}

int32_t PlayerGameData::GetResPointCount(MapResType type) const {
  // The cast lets TapCount serve reading and counting alike; nothing is written through the
  // pointer here.
  const int32_t* count = TapCount(const_cast<PlayerCacheData&>(playerCacheData), type);
  return count ? *count : 0;
}

void PlayerGameData::SaveResPointCount(MapResType type) {
  int32_t* count = TapCount(playerCacheData, type);
  if (!count) return;
  ++*count;
  ForceSave();
}

void PlayerGameData::AddResPoint(int32_t index, int32_t type, bool forceSave) {
  // A known point is left alone, so adding it again does not wipe the time it has gathered.
  if (playerCacheData.resList.Contains(ToText(index))) return;
  playerCacheData.resList.Add(ToText(index), Schema::New(ResCacheData{.metaId = type, .landIndex = index}));
  if (forceSave) ForceSave();
}

void PlayerGameData::UnlockResPoint(int32_t index) {
  if (auto point = playerCacheData.resList.Get(ToText(index))) point->occupiedTime = Now();
  ForceSave();
}

// Comes every second for every point.
void PlayerGameData::UpdateResPointTime(int32_t index, int64_t time, bool forceSave) {
  auto point = playerCacheData.resList.Get(ToText(index));
  if (!point) return;
  if (time < 0) Debug::LogError("UpdateResPointTime time is ={0}", time);
  point->cumulativeTime = std::max<int64_t>(time, 0);
  // The record is changed in either case. Without forceSave the new time waits for a save that
  // comes for another reason.
  if (forceSave) ForceSave();
}

int64_t PlayerGameData::GetResPointTime(int32_t index) const {
  if (auto point = playerCacheData.resList.Get(ToText(index))) return point->cumulativeTime;
  Debug::Log("not find ResCacheData by index={0}", index);
  return 0;
}

// Soldiers, by the land on which they stand

void PlayerGameData::WriteSoldier(const SoldierCacheData& soldier) {
  // Replaces whoever is recorded on that land, so a land has one soldier at most. AddSoldier and
  // UpdateSoldier decide beforehand whether that is wanted: the one needs an empty entry, the
  // other a filled one.
  playerCacheData.soldierList.Set(ToText(soldier.landIndex), Schema::New(soldier));
  ForceSave();
}

void PlayerGameData::AddSoldier(const SoldierCacheData& soldier) {
  if (soldier.landIndex != noLand && !playerCacheData.soldierList.Contains(ToText(soldier.landIndex)))
    WriteSoldier(soldier);
}

void PlayerGameData::RemoveSoldier(const SoldierCacheData& soldier) {
  if (soldier.landIndex != noLand) RemoveSoldierByIndex(soldier.landIndex);
}

void PlayerGameData::RemoveSoldierByIndex(int32_t landIndex) {
  playerCacheData.soldierList.Remove(ToText(landIndex));
  ForceSave();
}

void PlayerGameData::UpdateSoldier(const SoldierCacheData& soldier) {
  if (playerCacheData.soldierList.Contains(ToText(soldier.landIndex))) WriteSoldier(soldier);
}

void PlayerGameData::UpdateSoldierHP(const SoldierCacheData& soldier, int64_t hp) {
  auto saved = playerCacheData.soldierList.Get(ToText(soldier.landIndex));
  if (!saved) return;
  saved->hp = hp;
  ForceSave();
}

void PlayerGameData::UpdateSoldierByExchangeSoldier(const SoldierCacheData& soldierA,
                                                    const SoldierCacheData& soldierB) {
  // Both records must carry their new lands already. If A now says 7 and B says 3, entry 7 becomes
  // A and entry 3 becomes B. Both entries exist from before, so nothing has to be removed.
  UpdateSoldier(soldierA);
  UpdateSoldier(soldierB);
}

void PlayerGameData::UpdateSoldierByExchangeLand(const SoldierCacheData& soldier, int32_t oldIndex) {
  // The old entry goes first: if the land has not changed, removing it afterwards would delete the
  // soldier just written. A soldier without a land is removed and not written again.
  RemoveSoldierByIndex(oldIndex);
  if (soldier.landIndex != noLand) WriteSoldier(soldier);
}

// The island

void PlayerGameData::AddLand(LandCacheData land) {
  const std::string key = ToText(land.landIndex);
  // A land that is recorded already keeps the time at which it was first taken. The stamp below
  // goes onto the method's own copy, not the caller's record.
  if (playerCacheData.landList.Contains(key)) return;
  land.occupiedTime = Now();
  playerCacheData.landList.Add(key, Schema::New(land));
  ForceSave();
}

void PlayerGameData::AddGuideLand(int32_t landIndex) {
  auto& told = playerCacheData.guideLandList;
  if (std::find(told.begin(), told.end(), landIndex) != told.end()) return;
  told.push_back(landIndex);
  ForceSave();
}

void PlayerGameData::AddChest(int32_t landIndex, int64_t reward) {
  // One chest for each land: while it lies there, another one is ignored and the first reward
  // stands.
  if (playerCacheData.chestList.Contains(ToText(landIndex))) return;
  playerCacheData.chestList.Add(ToText(landIndex),
                                Schema::New(ChestCacheData{.reward = reward, .landIndex = landIndex}));
  ForceSave();
}

void PlayerGameData::RemoveChest(int32_t landIndex) {
  playerCacheData.chestList.Remove(ToText(landIndex));
  ForceSave();
}

}  // namespace HotFix_Project::VQD
