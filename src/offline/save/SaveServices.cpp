#include "offline/save/SaveServices.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/ThreadMgr.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "engine/base/Clock.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include "engine/program/Program.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "map/data/MapNodeData.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SavedIsland.h"
#include "offline/save/SimulationDataCenter.h"
#include "offline/save/SyncRecord.h"
#include "schema/cspb.h"
#include "services/sdk/SDK.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project::VQD {

using Client::TEventType, Common::EventMgr, Common::MessageMgr;

namespace {

// None before the login, and once the player has left the save behind.
PlayerGameData* Player() {
  PlayerGameData* player = SimulationDataCenter::Instance().playerGameData.get();
  return player && !player->IsClosed() ? player : nullptr;
}

bool IsPlaying() { return SimulationDataCenter::Instance().isPlaying; }
bool HasIsland(const PlayerGameData& player) { return IsPlaying() || !player.IsNew(); }

std::vector<std::string> KnownCopies(const PlayerGameData& player) {
  return Engine::Split(GamePrefs::GetString(PlayerDataUtils::knownCopies + player.saveKey), ",", true);
}
void Remember(const PlayerGameData& player, const PlayerCacheData& copy, bool isHeard) {
  constexpr size_t most = 500;  // a fortnight's, should the gateway go back to an older one
  const CopyMarks marks = MarksOf(copy);
  const std::string sent = marks.sign + ":", mark = sent + marks.deeds;
  std::vector<std::string> known = KnownCopies(player);
  const std::string heard = isHeard || known.empty() ? mark : known.back();
  std::erase_if(known, [&](const auto& entry) { return entry == sent || entry == mark || entry == heard; });
  if (!isHeard) known.insert(known.end(), {sent, mark});
  known.push_back(heard);
  if (known.size() > most) known.erase(known.begin(), known.end() - most);
  GamePrefs::SetString(PlayerDataUtils::knownCopies + player.saveKey, Engine::Join(known, ","));
  GamePrefs::Save();
}
bool IsKnown(const PlayerGameData& player, const std::string& mark) {
  return std::ranges::count(KnownCopies(player), mark) > 0;
}
// Nothing was done in it since the gateway was last heard.
bool IsAsHeard(const PlayerGameData& player, const CopyMarks& copy) {
  const std::vector<std::string> known = KnownCopies(player);
  return !known.empty() && (known.back().ends_with(":" + copy.deeds) || known.back() == copy.old);
}

enum class Origin { Ours, Older, Elsewhere };  // Ours: as it is here, but for amounts that were set right
Origin OriginOf(const PlayerCacheData& copy, const PlayerGameData& player) {
  const CopyMarks theirs = MarksOf(copy), ours = MarksOf(player.playerCacheData);
  auto isKnown = [&](const std::string& mark) { return IsKnown(player, mark); };
  const std::string sign = theirs.sign + ":";
  if (theirs.deeds == ours.deeds || (isKnown(sign + ours.deeds) && !isKnown(sign + theirs.deeds)))
    return Origin::Ours;
  const bool isOlder =
      isKnown(sign) || isKnown(sign + theirs.deeds) || isKnown(theirs.old) || IsAsHeard(player, theirs);
  return isOlder ? Origin::Older : Origin::Elsewhere;
}

// An island that he has chosen may look like an old copy, and his other devices would put theirs in its place. The
// moments when its points became his tell the two apart, also where a clock was ahead; nothing else goes by them.
void TellFromOldCopies(PlayerCacheData& chosen, const PlayerCacheData& left) {
  int64_t now = PlayerGameData::Now();
  for (const PlayerCacheData* island : {&std::as_const(chosen), &left})
    for (const auto& [key, point] : island->resList) now = std::max(now, point->occupiedTime + 1);
  for (const auto& [key, point] : chosen.resList) point->occupiedTime = now;
}
// Another device, on which nothing was done, sends it again with what the points have gathered since.
bool IsOldCopy(const PlayerCacheData& copy, const PlayerGameData& player) {
  const std::string deeds = ":" + MarksOf(copy).deeds;
  auto isChosenSince = [&](const auto& point) {
    const auto ours = player.playerCacheData.resList.Get(point.key);
    return !ours || point.value->occupiedTime > ours->occupiedTime;
  };
  return std::ranges::any_of(KnownCopies(player), [&](const auto& mark) { return mark.ends_with(deeds); }) &&
         std::ranges::none_of(copy.resList, isChosenSince);
}

// Whoever has gone on there began with all that is here, and nobody loses a land, a cleared cloud or a part of his
// city by playing on.
bool IsPlayedOn(const PlayerCacheData& copy, const PlayerGameData& player) {
  const PlayerCacheData& save = player.playerCacheData;
  auto isThere = [&](const auto& entry) {
    const auto land = copy.landList.Get(entry.key);
    return land && land->occupiedTime == entry.value->occupiedTime;
  };
  // Which clouds are open on a new island is the game's affair, and may change with its version.
  auto isOpen = [&](const auto& cloud) { return player.IsNew() || copy.unlockFogBlock.Contains(cloud.key); };
  return IsAsHeard(player, MarksOf(save)) && copy.cityLevel >= save.cityLevel &&
         std::ranges::all_of(save.landList, isThere) && std::ranges::all_of(save.unlockFogBlock, isOpen);
}

// It takes more than a word: what is there would be lost.
bool IsMissingForGood(const PlayerGameData& player) {
  const std::string key = PlayerDataUtils::denials + player.saveKey;
  const int32_t heard = GamePrefs::GetInt(key);
  if (heard >= SaveServices::enoughDenials) return true;
  if (HasIsland(player)) GamePrefs::SetInt(key, heard + 1);
  return false;
}

}  // namespace

// Anew each time: the gateway's side may begin later than the island, and forgets who listened before.
void SaveServices::TryRegister() {
  isRegister = true;
  MessageMgr::RegisterMsg<cspb::SyncDataAck>(
      this, [this](const std::shared_ptr<cspb::SyncDataAck>& answer) { OnSyncDataAck(*answer); });
  EventMgr::RegisterEvent(TEventType::ReconnectSuccess, [this](const auto&) { ReconnectSuccess(); }, this);
}

void SaveServices::Dispose() {
  if (std::exchange(isRegister, false)) {
    MessageMgr::UnregisterMsg(this);
    EventMgr::UnregisterEvent(this);
  }
  timerHandle.Cancel();
  goOn.Cancel();
  askAgain.Cancel();
  syncDataAckCallBack = nullptr;
  other = 0;
}

// The answers

void SaveServices::OnSyncDataAck(const cspb::SyncDataAck& answer) {
  PlayerGameData* player = Player();
  if (!player || twin == Twin::Foreign || other) return;
  Debug::Log("OnSyncDataAck json={0}", answer.data);
  std::optional<PlayerCacheData> copy;
  isTwinNewer = false;
  try {
    if (!answer.data.empty()) copy = FromSyncRecord(answer.data, player->playerCacheData);
  } catch (const std::runtime_error& exception) {
    isTwinNewer = dynamic_cast<const NewerRecord*>(&exception);
    Debug::LogError("OnSyncDataAck: {0}", exception.what());
  }
  if (copy) GamePrefs::DeleteKey(PlayerDataUtils::denials + player->saveKey);
  if (!IsReading()) return HearEcho(*player, copy);
  if (!copy && !(answer.data.empty() && IsMissingForGood(*player))) {
    AskLater();
    return TellLogin();
  }
  if (copy && !Take(*player, *copy)) {
    other = PlayerDataUtils::Keep(player->saveKey, *copy);
    const bool isThere = IsPlaying();
    TellLogin();
    if (isThere) AskWhichOne();  // else he is asked once his island stands
    return;
  }
  twin = Twin::Known;
  askAgain.Cancel();
  if (HasIsland(*player)) Upload(*player);
  TellLogin();
}

// What was sent, as the gateway writes it. An older copy comes late, or twice.
void SaveServices::HearEcho(PlayerGameData& player, const std::optional<PlayerCacheData>& copy) {
  const Origin origin = copy ? OriginOf(*copy, player) : Origin::Elsewhere;
  if (origin == Origin::Older) return;
  const bool isDue = std::exchange(twin, Twin::Known) == Twin::Sent;
  if (!copy || (origin == Origin::Elsewhere && !isDue)) return;
  if (origin == Origin::Ours) {
    player.Correct(*copy);
    const bool isCorrected = copy->adPlayCount != videosSent && copy->adPlayCount != videosSentBefore;
    if (isCorrected) player.SaveAdPlayCount(copy->adPlayCount);
  }
  Remember(player, *copy, true);
}

// False when only the player can say which one counts.
bool SaveServices::Take(PlayerGameData& player, const PlayerCacheData& copy) {
  const Origin origin = OriginOf(copy, player);
  if (origin == Origin::Elsewhere && !IsOldCopy(copy, player)) {
    if (IsPlaying() || !IsPlayedOn(copy, player)) return false;
    player.TakeCopy(copy);
  } else if (origin == Origin::Ours) {
    player.Correct(copy);
  }
  Remember(player, copy, true);
  return true;
}

// The login waits for its twin, and hears of each answer until there is one.
void SaveServices::TellLogin() {
  auto callBack = IsReading() ? syncDataAckCallBack : std::exchange(syncDataAckCallBack, nullptr);
  goOn.Cancel();
  if (callBack) callBack();
}

// Requests

void SaveServices::LogIn(bool isNewAccount, std::function<void()> callBack) {
  LogOut();
  const PlayerGameData* player = Player();
  if (player && player->IsNew() && !IsPlaying()) {  // nothing was done yet, and whatever is there is news
    GamePrefs::DeleteKey(PlayerDataUtils::knownCopies + player->saveKey);
    Remember(*player, player->playerCacheData, true);
  }
  if (!isNewAccount) return SaveToServer(true, std::move(callBack), true);
  // It has no copy yet.
  if (player) GamePrefs::SetInt(PlayerDataUtils::denials + player->saveKey, enoughDenials);
  twin = Twin::Known;
  TrySave(true);
  if (callBack) callBack();
}

void SaveServices::LogOut() {
  twin = Twin::Foreign;
  other = 0;
  syncDataAckCallBack = nullptr;
  goOn.Cancel();
  askAgain.Cancel();
}

void SaveServices::SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck) {
  PlayerGameData* player = Player();
  if (!player) return;
  TryRegister();
  if (callBack) {
    syncDataAckCallBack = std::move(callBack);
    goOn.Call(patience, [this] { TellLogin(); });
  }
  if (!Common::GameServer::IsConnected())
    QVW::ThreadMgr::RunInMainThread([] { EventMgr::FireEvent(TEventType::TryReconnect); });
  withCounters |= isCheck;
  const bool isWanted = twin != Twin::Foreign && !other && HasIsland(*player);
  if (isRead || (isWanted && !askAgain.IsPending())) Ask();
}

void SaveServices::Ask() {
  AskLater();
  if (!Common::GameServer::IsConnected()) return;
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", true, "");
  MessageMgr::Send(cspb::SyncDataReq{.isRead = true});
}

// Over and over, until the twin is known.
void SaveServices::AskLater() {
  twin = Twin::Asked;
  askAgain.Call(pause, [this] {
    if (other) return;
    Ask();
    TellLogin();
  });
}

void SaveServices::Upload(PlayerGameData& player) {
  PlayerCacheData& save = player.playerCacheData;
  Remember(player, save, false);
  player.SaveNow();
  cspb::SyncDataReq message{.data = ToSyncRecord(save, withCounters)};
  videosSentBefore = std::exchange(videosSent, save.adPlayCount);
  twin = Twin::Sent;
  if (std::exchange(withCounters, false)) {
    save.check = "{}";
    player.ForceSave();
  }
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", message.isRead, message.data);
  MessageMgr::Send(std::move(message));
}

void SaveServices::Finish() {
  constexpr std::chrono::milliseconds step(2);
  constexpr double longest = 1;  // for each of the two answers
  for (const Twin awaited : {Twin::Asked, Twin::Sent}) {
    const double end = Engine::MachineSeconds() + longest;
    while (twin == awaited && !other && SavedIsland::IsThere() && Player() &&
           Common::GameServer::IsConnected() && Engine::MachineSeconds() < end) {
      std::this_thread::sleep_for(step);
      QVW::NetMgr::FixedUpdate();
    }
  }
}

// Another device of the player's may have been there meanwhile.
void SaveServices::ReconnectSuccess() {
  Debug::Log("==============SaveServices=ReconnectSuccess=================");
  if (PlayerGameData* player = Player()) player->SaveNow();
  if (twin != Twin::Foreign && !other) SaveToServer(true, nullptr, true);
}

// Two islands

void SaveServices::AskWhichOne() {
  const PlayerGameData& player = *Player();
  auto text = [](const char* key, const auto&... arguments) {
    return LocalizationManager::GetContent(key, arguments...);
  };
  auto inWords = [&](const PlayerCacheData& save) {
    return text("islandInWords", save.cityLevel, save.landList.Count(), save.soldierList.Count(),
                CommonUtil::GetDiamondString(save.gold));
  };
  ShowDialog<ME_AlertPopup>(
      {.title = text("otherIslandTitle"),
       .content = text("otherIsland", inWords(*PlayerDataUtils::Kept(player.saveKey, other)),
                       inWords(player.playerCacheData)),
       .okBtn = text("otherIslandGo"),
       .cancelBtn = text("otherIslandStay"),
       .onOk = [this] { Choose(true); },
       .onClose = [this] { Choose(false); },
       .isDecision = true});
}

void SaveServices::Choose(bool isOther) {
  PlayerGameData* player = Player();
  const int32_t number = std::exchange(other, 0);
  auto copy = player && number ? PlayerDataUtils::Kept(player->saveKey, number) : std::nullopt;
  if (!copy) return;
  const bool isOffer = number <= PlayerDataUtils::IslandsLeft(player->saveKey);
  bool isLeftForGood = isOffer;
  if (isOther) {
    const std::string found = PlayerDataUtils::deedsFound + player->saveKey;
    const bool hasOnlyLooked = MarksOf(player->playerCacheData).deeds == GamePrefs::GetString(found);
    isLeftForGood = isOffer ? hasOnlyLooked : IsPlayedOn(*copy, *player);
    player->GoTo(number);
    GamePrefs::SetString(found, MarksOf(*copy).deeds);
  }
  PlayerDataUtils::SetIslandsLeft(player->saveKey, isLeftForGood ? number - 1 : number);
  if (!isOffer) Remember(*player, *copy, true);
  PlayerCacheData& ours = player->playerCacheData;
  // What the gateway has already is no newer for having been chosen.
  if (isOther) {
    if (isOffer) TellFromOldCopies(*copy, ours);
    PlayerDataUtils::Save(player->saveKey, *copy);
    return Engine::RestartProgram();
  }
  if (!isOffer) TellFromOldCopies(ours, *copy);
  askAgain.Cancel();
  TrySave(true);
}

// When the save travels

void SaveServices::SyncDataTimer() {
  TryRegister();
  if (timerHandle.IsPending()) return;
  constexpr float first = 1;
  // What the game has put there within this second is no deed.
  bool hasJustBegun = Player() && Player()->playerCacheData.officleLastTime <= 0;
  timerHandle = Engine::CallEvery(this, first, syncDataTime, Engine::forever, [this, hasJustBegun]() mutable {
    const PlayerGameData* player = Player();
    if (player && std::exchange(hasJustBegun, false)) Remember(*player, player->playerCacheData, true);
    if (player && !other) other = PlayerDataUtils::Offer(player->saveKey, player->playerCacheData);
    if (other) return AskWhichOne();  // something else may have taken that dialog's place
    TrySave(true);
  });
}

void SaveServices::TrySave(bool isCheck) {
  PlayerGameData* player = Player();
  if (!player) return;
  player->SaveNow();
  SaveToServer(false, nullptr, isCheck);
}

void SaveServices::Save() {
  PlayerGameData* player = Player();
  if (!SavedIsland::IsThere() || !player) return;
  Debug::LogWarning("===================尝试存档一次========================");
  SavedIsland::SaveAllResPointTime();
  player->SaveOfficleLastTime();
  SaveToServer(false, nullptr, false);
  SavePlayDataToBILog();
}

void SaveServices::SavePlayDataToBILog() {
  PlayerGameData* player = Player();
  if (!player) return;
  const PlayerCacheData& save = player->playerCacheData;
  Engine::OrderedMap<int32_t, int32_t> kinds;
  for (const auto& [land, soldier] : save.soldierList) kinds[soldier->metaId]++;
  std::string soldiers;
  for (const auto& [id, count] : kinds) soldiers += Engine::Format("id={0},count={1},", {id, count});
  int32_t lastFog = 0;
  for (const auto& [block, unlock] : save.unlockFogBlock) lastFog = std::max(lastFog, unlock);
  BILog::UserClick(
      "PlayerData.Save", "", "",
      {Engine::Format("coin={0}", {save.gold}), Engine::Format("cityLevel={0}", {save.cityLevel}),
       Engine::Format("landCount={0},resCount={1}", {save.landList.Count(), save.resList.Count()}),
       "soldier=" + soldiers, Engine::Format("fogIndex={0}", {lastFog})});
}

}  // namespace HotFix_Project::VQD
