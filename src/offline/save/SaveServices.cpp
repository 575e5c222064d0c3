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

// What this device knows of the gateway's copies of a save, under its key.
constexpr const char* knownCopies = "Twin_";           // marks of those it has sent or seen, the latest last
constexpr const char* declinedCopy = "TwinDeclined_";  // the mark of the one that the player did not want
constexpr const char* denials = "TwinMissing_";        // how often the gateway has said that there is none

// None before the login, and once the player has left the save behind.
PlayerGameData* Player() {
  PlayerGameData* player = SimulationDataCenter::Instance().playerGameData.get();
  return player && !player->IsClosed() ? player : nullptr;
}

bool IsPlaying() { return SimulationDataCenter::Instance().isPlaying; }
bool HasIsland(const PlayerGameData& player) { return IsPlaying() || !player.IsNew(); }

std::vector<std::string> KnownCopies(const PlayerGameData& player) {
  return Engine::Split(GamePrefs::GetString(knownCopies + player.saveKey), ",", true);
}
bool IsKnown(const PlayerGameData& player, const std::string& mark) {
  return std::ranges::count(KnownCopies(player), mark) > 0;
}
void Remember(const PlayerGameData& player, const std::string& mark) {
  constexpr size_t most = 64;  // half a day's, should the gateway go back to an older one
  std::vector<std::string> marks = KnownCopies(player);
  std::erase(marks, mark);
  if (marks.size() >= most) marks.erase(marks.begin());
  marks.push_back(mark);
  GamePrefs::SetString(knownCopies + player.saveKey, Engine::Join(marks, ","));
}

// An account that was made here has no copy yet. Of any other one it takes more than a word: what is there would
// be lost.
void ExpectNone(const PlayerGameData& player) {
  GamePrefs::SetInt(denials + player.saveKey, SaveServices::enoughDenials);
}
bool IsMissingForGood(const PlayerGameData& player) {
  const std::string key = denials + player.saveKey;
  const int32_t heard = GamePrefs::GetInt(key);
  if (heard >= SaveServices::enoughDenials) return true;
  if (HasIsland(player)) GamePrefs::SetInt(key, heard + 1);
  return false;
}

}  // namespace

void SaveServices::TryRegister() {
  if (isRegister) return;
  isRegister = true;
  MessageMgr::RegisterMsg<cspb::SyncDataAck>(
      this, [this](const std::shared_ptr<cspb::SyncDataAck>& answer) { OnSyncDataAck(*answer); });
  EventMgr::RegisterEvent(
      TEventType::ReconnectSuccess, [this](const auto&) { ReconnectSuccess(); }, this);
}

void SaveServices::Dispose() {
  if (isRegister) {
    MessageMgr::UnregisterMsg(this);
    EventMgr::UnregisterEvent(this);
  }
  isRegister = false;
  timerHandle.Cancel();
  goOn.Cancel();
  askAgain.Cancel();
  syncDataAckCallBack = nullptr;
  other = nullptr;
}

// The answers

void SaveServices::OnSyncDataAck(const cspb::SyncDataAck& answer) {
  PlayerGameData* player = Player();
  if (!player) return;
  Debug::Log("OnSyncDataAck json={0}", answer.data);
  std::optional<PlayerCacheData> copy;
  isTwinNewer = false;
  try {
    if (!answer.data.empty()) copy = FromSyncRecord(answer.data, player->playerCacheData);
  } catch (const std::runtime_error& exception) {
    isTwinNewer = dynamic_cast<const NewerRecord*>(&exception);
    Debug::LogError("OnSyncDataAck: {0}", exception.what());
  }
  if (copy) GamePrefs::DeleteKey(denials + player->saveKey);
  const Verdict verdict = Judge(*player, copy, answer.data.empty());
  switch (verdict) {
    case Verdict::Nothing:
      if (copy && std::exchange(isEchoDue, false)) Remember(*player, MarkOf(*copy));
      return;
    case Verdict::AskAgain:
      AskLater();
      return TellLogin();
    case Verdict::LetHimChoose: {
      other = std::make_shared<PlayerCacheData>(std::move(*copy));
      const bool isThere = IsPlaying();
      TellLogin();
      if (isThere) AskWhichOne();  // else he is asked once his island stands
      return;
    }
    case Verdict::TakeItsAmounts:
      Remember(*player, MarkOf(*copy));
      player->Correct(*copy);
      if (!IsReading()) return;
      break;
    case Verdict::PlayIt:
      Remember(*player, MarkOf(*copy));
      player->TakeCopy(std::move(*copy));
      break;
    case Verdict::LeaveIt:
      Remember(*player, MarkOf(player->playerCacheData));  // only gathering has gone on in it
      break;
    case Verdict::ReplaceIt:
      if (!copy || IsKnown(*player, MarkOf(*copy))) break;
      Remember(*player, MarkOf(*copy));
      PlayerDataUtils::Keep(player->saveKey, *copy);
      break;
  }
  twin = Twin::Known;
  askAgain.Cancel();
  if (verdict != Verdict::LeaveIt && HasIsland(*player)) Upload(*player);
  TellLogin();
}

// The table in the header.
SaveServices::Verdict SaveServices::Judge(const PlayerGameData& player,
                                          const std::optional<PlayerCacheData>& copy, bool isNone) const {
  if (twin == Twin::Foreign || other) return Verdict::Nothing;
  if (!copy) {
    if (!IsReading()) return Verdict::Nothing;
    return isNone && IsMissingForGood(player) ? Verdict::ReplaceIt : Verdict::AskAgain;
  }
  const PlayerCacheData& save = player.playerCacheData;
  const std::string mark = MarkOf(*copy);
  const bool isKnown = IsKnown(player, mark);  // and so older than what is here
  if (!isKnown && IslandOf(*copy) == sentIsland && player.Revision() == sentRevision)
    return Verdict::TakeItsAmounts;
  const bool isDeclined = mark == GamePrefs::GetString(declinedCopy + player.saveKey);
  const bool isFurther = !isDeclined && PlayerDataUtils::IsFurther(*copy, save, IsReading() && !isKnown);
  if (!IsReading()) return isFurther ? Verdict::AskAgain : Verdict::Nothing;
  // He has played on elsewhere since, and not here.
  const bool isOursOlder =
      !isKnown && player.Revision() == sentRevision && !PlayerDataUtils::IsFurther(save, *copy, false);
  if (isOursOlder && !isFurther && IsPlaying()) return Verdict::LeaveIt;
  if (!isFurther && !isOursOlder && (isKnown || !player.IsNew())) return Verdict::ReplaceIt;
  return IsPlaying() || !PlayerDataUtils::IsSameIsland(*copy, save) ? Verdict::LetHimChoose : Verdict::PlayIt;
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
  if (player && IsKnown(*player, MarkOf(player->playerCacheData))) sentRevision = player->Revision();
  if (!isNewAccount) return SaveToServer(true, std::move(callBack), false);
  if (player) ExpectNone(*player);
  twin = Twin::Known;
  TrySave(true);
  if (callBack) callBack();
}

void SaveServices::LogOut() {
  twin = Twin::Foreign;
  sentIsland.clear();
  sentRevision = never;
  other = nullptr;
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
  isEchoDue = false;
  AskLater();
  if (!Common::GameServer::IsConnected()) return;
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", true, "");
  MessageMgr::Send(cspb::SyncDataReq{.isRead = true});
}

// Over and over, until the twin is known.
void SaveServices::AskLater() {
  twin = Twin::Asked;
  askAgain.Call(pause, [this] {
    if (!IsReading() || other) return;
    Ask();
    TellLogin();
  });
}

void SaveServices::Upload(PlayerGameData& player) {
  player.SaveNow();
  PlayerCacheData& save = player.playerCacheData;
  cspb::SyncDataReq message{.data = ToSyncRecord(save, withCounters)};
  Remember(player, MarkOf(save));
  sentIsland = IslandOf(save);
  sentRevision = player.Revision();
  isEchoDue = true;
  if (std::exchange(withCounters, false)) {
    save.check = "{}";
    player.ForceSave();
  }
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", message.isRead, message.data);
  MessageMgr::Send(std::move(message));
}

void SaveServices::Finish() {
  constexpr std::chrono::milliseconds step(2);
  constexpr double longest = 1;
  const double end = Engine::MachineSeconds() + longest;
  while (IsReading() && !other && SavedIsland::IsThere() && Common::GameServer::IsConnected() &&
         Engine::MachineSeconds() < end) {
    std::this_thread::sleep_for(step);
    QVW::NetMgr::FixedUpdate();
  }
}

// Another device of the player's may have been there meanwhile.
void SaveServices::ReconnectSuccess() {
  Debug::Log("==============SaveServices=ReconnectSuccess=================");
  if (PlayerGameData* player = Player()) player->SaveNow();
  if (twin != Twin::Foreign && !other) SaveToServer(true, nullptr, false);
}

// Two islands

void SaveServices::AskWhichOne() {
  auto text = [](const char* key, const auto&... arguments) {
    return LocalizationManager::GetContent(key, arguments...);
  };
  auto inWords = [&](const PlayerCacheData& save) {
    return text("islandInWords", save.cityLevel, save.landList.Count(), save.soldierList.Count(),
                CommonUtil::GetResourceString(save.gold));
  };
  ShowDialog<ME_AlertPopup>(
      {.title = text("otherIslandTitle"),
       .content = text("otherIsland", inWords(*other), inWords(Player()->playerCacheData)),
       .okBtn = text("otherIslandGo"),
       .cancelBtn = text("otherIslandStay"),
       .onOk = [this] { Choose(true); },
       .onClose = [this] { Choose(false); },
       .isDecision = true});
}

void SaveServices::Choose(bool isOther) {
  PlayerGameData* player = Player();
  auto copy = std::exchange(other, nullptr);
  if (!player || !copy) return;
  const std::vector<std::string> known = KnownCopies(*player);
  const std::string declined = declinedCopy + player->saveKey;
  const bool isSecondChoice = PlayerDataUtils::EndOffer(player->saveKey);
  Remember(*player, MarkOf(*copy));
  if (isOther) {
    const bool isSameIsland = PlayerDataUtils::IsSameIsland(*copy, player->playerCacheData);
    const int32_t number = player->LeaveFor(*copy);
    if (!isSameIsland && !isSecondChoice) PlayerDataUtils::OfferAgain(player->saveKey, number);
    GamePrefs::SetString(declined, known.empty() ? "" : known.back());
    return Engine::RestartProgram();
  }
  PlayerDataUtils::Keep(player->saveKey, *copy);
  GamePrefs::SetString(declined, MarkOf(*copy));
  if (IsReading()) twin = Twin::Known;
  askAgain.Cancel();
  TrySave(true);
}

// When the save travels

void SaveServices::SyncDataTimer() {
  TryRegister();
  if (timerHandle.IsPending()) return;
  constexpr float first = 1;
  timerHandle = Engine::CallEvery(this, first, syncDataTime, Engine::forever, [this] {
    if (const PlayerGameData* player = Player(); player && !other)
      if (auto left = PlayerDataUtils::Offer(player->saveKey, player->playerCacheData))
        other = std::make_shared<PlayerCacheData>(std::move(*left));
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
