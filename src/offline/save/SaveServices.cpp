#include "offline/save/SaveServices.h"

#include <algorithm>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/ThreadMgr.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/OrderedMap.h"
#include "engine/program/Program.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "map/data/MapNodeData.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/island/MapResPointController.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SyncRecord.h"
#include "schema/cspb.h"
#include "services/sdk/SDK.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project::VQD {

using Client::TEventType, Common::EventMgr, Common::MessageMgr;

namespace {

constexpr const char* twinMark = "Twin_";

// None before the login, and once the player has left the save behind.
PlayerGameData* Player() {
  PlayerGameData* player = SimulationDataCenter::Instance().playerGameData.get();
  return player && !player->IsClosed() ? player : nullptr;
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
  sent.clear();
  unsent.clear();
  other = nullptr;
}

// Requests

void SaveServices::SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck) {
  if (!Player()) return;
  TryRegister();
  Request request{.isRead = isRead, .isCheck = isCheck};
  if (isRead) std::erase_if(unsent, [](const Request& older) { return older.isRead; });
  if (callBack) {
    auto once = std::make_shared<std::function<void()>>(std::move(callBack));
    request.callBack = [once] {
      if (auto call = std::exchange(*once, nullptr)) call();
    };
    goOn.Call(patience, request.callBack);
  }
  if (Common::GameServer::IsConnected()) return Send(std::move(request));
  if (request.isRead || request.callBack) unsent.push_back(std::move(request));
  QVW::ThreadMgr::RunInMainThread([] { EventMgr::FireEvent(TEventType::TryReconnect); });
}

bool SaveServices::IsReading() const {
  auto isRead = [](const Request& request) { return request.isRead; };
  return other || std::any_of(sent.begin(), sent.end(), isRead) ||
         std::any_of(unsent.begin(), unsent.end(), isRead);
}

void SaveServices::Send(Request request) {
  PlayerGameData* player = Player();
  if (!player) return;
  if (!request.isRead && IsReading()) {
    if (request.callBack) unsent.push_back(std::move(request));
    return;
  }
  cspb::SyncDataReq message{.isRead = request.isRead};
  if (request.isRead) {
    askAgain.Call(pause, [this] { AskAgain(); });
  } else {
    message.data = ToSyncRecord(player->playerCacheData, request.isCheck);
    request.mark = MarkOf(player->playerCacheData);
    GamePrefs::SetString(twinMark + player->saveKey, request.mark);
  }
  if (request.isCheck && !request.isRead) {
    player->playerCacheData.check = "{}";
    player->ForceSave();
  }
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", message.isRead, message.data);
  request.revision = player->Revision();
  sent.push_back(std::move(request));
  MessageMgr::Send(std::move(message));
}

void SaveServices::AskAgain() {
  if (IsReading() && !other) SendAgain();
}

// Whatever was never answered, if anybody still waits for it.
void SaveServices::SendAgain() {
  std::deque<Request> requests = std::move(sent);
  std::move(unsent.begin(), unsent.end(), std::back_inserter(requests));
  sent.clear();
  unsent.clear();
  std::erase_if(requests, [](const Request& request) { return !request.isRead && !request.callBack; });
  if (!Common::GameServer::IsConnected()) {
    unsent = std::move(requests);
  } else {
    for (Request& request : requests) Send(std::move(request));
  }
}

// What was sent over the old link is not answered any more.
void SaveServices::ReconnectSuccess() {
  Debug::Log("==============SaveServices=ReconnectSuccess=================");
  SendAgain();
  if (sent.empty()) return TrySave(true);
  if (PlayerGameData* player = Player()) player->SaveNow();
}

void SaveServices::OnSyncDataAck(const cspb::SyncDataAck& answer) {
  PlayerGameData* player = Player();
  if (sent.empty() || !player) return;
  // A copy that is told twice is no answer to the next upload, whose gold it would take back.
  const bool isOld = !answer.data.empty() && answer.data == lastAnswer;
  if (isOld && !sent.front().isRead && sent.front().mark != lastMark) return;
  Request request = std::move(sent.front());
  sent.pop_front();
  const bool isSettled =
      answer.data.empty() ? SettleWithout(*player, request) : Settle(*player, request, answer.data);
  if (!isSettled) {
    unsent.push_back(std::move(request));
    return askAgain.Call(pause, [this] { AskAgain(); });
  }
  if (request.callBack) request.callBack();
  // Uploads that waited for this one
  if (IsReading()) return;
  std::deque<Request> waiting = std::move(unsent);
  unsent.clear();
  if (request.isRead && waiting.empty()) TrySave(true);
  for (Request& next : waiting) Send(std::move(next));
}

// Two copies

// False when the answer can't be read, and may still be all that the player has.
bool SaveServices::Settle(PlayerGameData& player, const Request& request, const std::string& answer) {
  Debug::Log("OnSyncDataAck json={0}", answer);
  const PlayerCacheData& save = player.playerCacheData;
  PlayerCacheData twin;
  try {
    twin = FromSyncRecord(answer, save);
  } catch (const std::runtime_error& exception) {
    Debug::LogError("OnSyncDataAck: {0}", exception.what());
    return !request.isRead || !player.IsNew();
  }
  if (!request.isRead) {
    lastMark = request.mark;
    lastAnswer = answer;
  }
  Debug::Log("{0},{1},{2},{3},{4},{5}", twin.officleLastTime, twin.energy, twin.gold, twin.material_1,
             twin.landList.Count(), twin.soldierList.Count());
  const bool isPlaying = SimulationDataCenter::Instance().isPlaying;
  // One that this device has sent is older than what is here, whatever the clocks say.
  const bool isOurs = MarkOf(twin) == GamePrefs::GetString(twinMark + player.saveKey);
  const bool isFurther = PlayerDataUtils::IsFurther(twin, save, request.isRead && !isOurs);
  if (isPlaying && isFurther) {
    other = std::make_shared<PlayerCacheData>(std::move(twin));
    AskWhichOne();
  } else if (request.isRead && (isFurther || (player.IsNew() && !isPlaying))) {
    player.TakeCopy(std::move(twin));
  } else if (!request.isRead && request.revision == player.Revision() &&
             !PlayerDataUtils::IsFurther(save, twin, false)) {
    player.Correct(twin);
  }
  return true;
}

// The gateway knows the account and has no save of it: the one on the device stands.
bool SaveServices::SettleWithout(const PlayerGameData& player, const Request& request) {
  Debug::LogError("OnSyncDataAck erro obj.data=");
  return !request.isRead || !player.IsNew() || std::exchange(hasNoTwin, true);
}

void SaveServices::AskWhichOne() {
  auto text = [](const char* key, const auto&... arguments) {
    return LocalizationManager::GetContent(key, arguments...);
  };
  const PlayerCacheData& save = Player()->playerCacheData;
  ShowDialog<ME_AlertPopup>({.title = text("otherIslandTitle"),
                             .content = text("otherIsland", other->cityLevel, other->landList.Count(),
                                             save.cityLevel, save.landList.Count()),
                             .okBtn = text("otherIslandGo"),
                             .cancelBtn = text("otherIslandStay"),
                             .onOk = [this] { Choose(true); },
                             .onClose = [this] { Choose(false); }});
}

void SaveServices::Choose(bool isOther) {
  PlayerGameData* player = Player();
  auto twin = std::exchange(other, nullptr);
  if (!player || !twin) return;
  if (isOther) {
    player->LeaveFor(*twin);
    return Engine::RestartProgram();
  }
  PlayerDataUtils::Keep(player->saveKey, *twin);
  TrySave(true);
}

// When the save travels

void SaveServices::SyncDataTimer() {
  TryRegister();
  if (timerHandle.IsPending()) return;
  timerHandle = Engine::CallEvery(this, syncDataTime, syncDataTime, Engine::forever, [this] {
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
  SMapManager& island = SMapManager::Instance();
  if (!island.isInited || !player) return;
  Debug::LogWarning("===================尝试存档一次========================");
  island.resPointCtrl->SaveAllResPointTime();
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
