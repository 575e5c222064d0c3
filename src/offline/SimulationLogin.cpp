// The way into the game that needs no server, as MapDebugUtils has it.
#include "Code/Framework/log/Debug.h"
#include "engine/base/Math.h"
#include "engine/base/Text.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/SceneModule.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/SimulationDataCenter.h"
#include "offline/save/PlayerDataUtils.h"
#include "schema/IMessage.h"
#include "schema/records.h"
#include "services/ads/AppLovinAds.h"

namespace HotFix_Project {

using Game::Protocols::MSceneCityData;

constexpr Engine::Vector2Int ownCity(594, 594);

void MapDebugUtils::SimulationLogin(int32_t serId, const std::string& playerId, bool isSingle) {
  PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
  VQD::AppLovinAds::Instance().SetUsername(playerId);
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  simulation.SetPlayer(serId, playerId);
  // Whoever began without the servers goes on from there.
  if (!isSingle && Logic::LoginMgr::Instance().isFirstLogin)
    VQD::PlayerDataUtils::Inherit(simulation.playerGameData->saveKey,
                                  Engine::ToText(withoutServer) + "_" + playerId);
  bool hasLocalSave = simulation.LoginCallBack();
  if (isSingle) return SwitchToWorldMap();
  bool isRead = !hasLocalSave && !Logic::LoginMgr::Instance().isFirstLogin;
  simulation.SaveSer().SaveToServer(
      isRead,
      [] {
        Debug::Log("==============存档数据获取成功,开始进入游戏===============");
        SwitchToWorldMap();
      },
      true);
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
