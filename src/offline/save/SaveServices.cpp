#include "offline/save/SaveServices.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Object.h"
#include "gateway/link/EventMgr.h"
#include "gateway/link/GameServer.h"
#include "gateway/link/MessageMgr.h"
#include "map/data/MapNodeData.h"
#include "offline/SMapManager.h"
#include "offline/SimulationDataCenter.h"
#include "offline/island/MapDropController.h"
#include "offline/island/MapResPointController.h"
#include "offline/save/SaveUtils.h"
#include "offline/save/SyncRecord.h"
#include "schema/cspb.h"
#include "services/sdk/SDK.h"
#include "services/sdk/ThreadMgr.h"

namespace HotFix_Project::VQD {

using Client::TEventType, Common::EventMgr, Common::MessageMgr;

namespace {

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
  sent.clear();
  unsent.clear();
}

// ---- requests ----------------------------------------------------------------------------------------

void SaveServices::SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck) {
  if (!Player()) return;
  TryRegister();
  Request request{.isRead = isRead, .isCheck = isCheck, .callBack = std::move(callBack)};
  if (Common::GameServer::IsConnected()) return Send(std::move(request));
  if (request.isRead || request.callBack) unsent.push_back(std::move(request));
  QVW::ThreadMgr::RunInMainThread([] { EventMgr::FireEvent(TEventType::TryReconnect); });
}

bool SaveServices::IsReading() const {
  auto isRead = [](const Request& request) { return request.isRead; };
  return std::any_of(sent.begin(), sent.end(), isRead) || std::any_of(unsent.begin(), unsent.end(), isRead);
}

void SaveServices::Send(Request request) {
  PlayerGameData* player = Player();
  if (!player) return;
  // While the player's save is still to come from the gateway, the device's new one must not replace it.
  if (!request.isRead && IsReading()) {
    if (request.callBack) unsent.push_back(std::move(request));
    return;
  }
  cspb::SyncDataReq message{.isRead = request.isRead};
  if (!request.isRead) message.data = ToSyncRecord(player->playerCacheData, request.isCheck);
  if (request.isCheck && !request.isRead) {
    player->playerCacheData.check = "{}";
    player->ForceSave();
  }
  Debug::Log("SaveToServer isRead={0},GetRequest={1}", message.isRead, message.data);
  request.revision = player->Revision();
  sent.push_back(std::move(request));
  MessageMgr::Send(std::move(message));
}

// What was sent over the old link is not answered any more.
void SaveServices::ReconnectSuccess() {
  Debug::Log("==============SaveServices=ReconnectSuccess=================");
  std::deque<Request> requests = std::move(sent);
  std::move(unsent.begin(), unsent.end(), std::back_inserter(requests));
  sent.clear();
  unsent.clear();
  std::erase_if(requests, [](const Request& request) { return !request.isRead && !request.callBack; });
  if (requests.empty()) return TrySave(true);
  if (PlayerGameData* player = Player()) player->SaveNow();
  for (Request& request : requests) Send(std::move(request));
}

void SaveServices::OnSyncDataAck(const cspb::SyncDataAck& answer) {
  PlayerGameData* player = Player();
  if (sent.empty() || !player) return;
  Request request = std::move(sent.front());
  sent.pop_front();
  if (answer.data.empty()) {
    Debug::LogError("OnSyncDataAck erro obj.data={0}", answer.data);
    // The gateway knows the account and has no save of it: the one on the device stands.
    if (request.isRead && request.callBack) request.callBack();
    return;
  }
  Debug::Log("OnSyncDataAck json={0}", answer.data);
  PlayerCacheData& save = player->playerCacheData;
  // An answer to an upload tells nothing new once the player has gone on.
  if (request.isRead || request.revision == player->Revision()) {
    try {
      TakeSyncRecord(save, answer.data, request.isRead);
    } catch (const std::runtime_error& exception) {
      Debug::LogError("OnSyncDataAck: {0}", exception.what());
      if (request.isRead) unsent.push_back(std::move(request));  // asked again over the next link
      return;
    }
    Debug::Log("{0},{1},{2},{3},{4},{5}", save.officleLastTime, save.energy, save.gold, save.material_1,
               save.landList.Count(), save.soldierList.Count());
    player->SaveNow();
    const auto& drops = SMapManager::Instance().dropCtrl;
    SaveUtils::ShowGold(save.gold - (drops ? drops->GoldInFlight() : 0));
  }
  if (request.callBack) request.callBack();
  // Uploads that waited for this one
  if (IsReading()) return;
  std::deque<Request> waiting = std::move(unsent);
  unsent.clear();
  for (Request& next : waiting) Send(std::move(next));
}

// ---- when the save travels ---------------------------------------------------------------------------

void SaveServices::SyncDataTimer() {
  if (timerHandle.IsPending()) return;
  timerHandle =
      Engine::CallEvery(this, syncDataTime, syncDataTime, Engine::forever, [this] { TrySave(true); });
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
