// The way into the game that needs no server, as MapDebugUtils has it.
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Math.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/SimulationDataCenter.h"
#include "offline/save/PlayerDataUtils.h"
#include "schema/IMessage.h"
#include "schema/records.h"
#include "services/ads/AppLovinAds.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project {

using Game::Protocols::MSceneCityData;

constexpr Engine::Vector2Int ownCity(594, 594);

namespace {

void AskForTwin();

// Whoever has a save here goes on with it. To all others the gateway's may be everything.
void GoOn() {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  if (!simulation.playerGameData->IsNew() || !simulation.SaveSer().IsReading()) {
    Debug::Log("==============存档数据获取成功,开始进入游戏===============");
    return simulation.EnterIsland();
  }
  ShowDialog<ME_AlertPopup>({.title = LocalizationManager::GetContent("提示"),
                             .content = LocalizationManager::GetContent("islandIsMissing"),
                             .okBtn = LocalizationManager::GetContent("loginRetry"),
                             .cancelBtn = LocalizationManager::GetContent("islandBeginAnew"),
                             .onOk = &AskForTwin,
                             .onClose = [] { VQD::SimulationDataCenter::Instance().EnterIsland(); }});
}

void AskForTwin() {
  const bool isRead = !Logic::LoginMgr::Instance().isFirstLogin;
  VQD::SimulationDataCenter::Instance().SaveSer().SaveToServer(isRead, &GoOn, true);
}

}  // namespace

void MapDebugUtils::SimulationLogin(int32_t serId, const std::string& playerId, bool isSingle) {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  if (simulation.isPlaying) {
    if (!isSingle) simulation.LinkUp(serId, playerId);
    return;
  }
  PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
  VQD::AppLovinAds::Instance().SetUsername(playerId);
  const int32_t latest = VQD::PlayerDataUtils::LatestServer(playerId);
  if (isSingle) {
    serId = latest;
  } else {
    const std::string key = VQD::PlayerDataUtils::SaveKey(serId, playerId);
    for (int32_t other : {withoutServer, latest})
      VQD::PlayerDataUtils::Inherit(key, VQD::PlayerDataUtils::SaveKey(other, playerId), other == latest);
  }
  simulation.SetPlayer(serId, playerId);
  simulation.LoginCallBack();
  if (isSingle) return simulation.EnterIsland();
  AskForTwin();
  simulation.SaveSer().SavePlayDataToBILog();
}

std::shared_ptr<MSceneCityData> MapDebugUtils::GenerateCityData() {
  const VQD::PlayerGameData& game = *VQD::SimulationDataCenter::Instance().playerGameData;
  return Schema::New(MSceneCityData{.id = "B-B-Wt",
                                    .name = "Boss1576935290679",
                                    .ownerType = 1,
                                    .ownerId = PlayerGameInfo::Instance().PlayerData()->id,
                                    .level = game.playerCacheData.cityLevel,
                                    .x = ownCity.x,
                                    .y = ownCity.y,
                                    .headIcon = "",
                                    .allianceId = "",
                                    .subCity = false,
                                    .metaId = 1,
                                    .allianceName = "",
                                    .allianceAliasName = "",
                                    .inAuction = false});
}

}  // namespace HotFix_Project
