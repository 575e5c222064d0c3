/*
 * Brings a player into the map's scene, builds the record of his own city and switches parts of
 * the map from the console. SimulationLogin readies the player's data and then reaches SwitchToMap
 * in one of two ways: directly in single play, else from the callback given to SaveToServer.
 * GenerateCityData reads the game data and the player's info, so both must be there before it is
 * called.
 */
#include "map/flow/MapDebugUtils.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/scene/BloomEffect.h"
#include "engine/scene/Object.h"
#include "gateway/login/LoginMgr.h"
#include "map/camera/MapCameraController.h"
#include "map/flow/MapManager.h"
#include "map/flow/MapSwitchUtils.h"
#include "map/flow/SceneModule.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/SimulationDataCenter.h"
#include "offline/save/PlayerDataUtils.h"
#include "schema/IMessage.h"
#include "schema/records.h"
#include "services/ads/AppLovinAds.h"
#include "ui/panel/BaseUIPanel.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using namespace Game::Protocols;

namespace {

constexpr Engine::Vector2Int ownCity(594, 594);

// Only sends the request as an event; the scene's name, its path and whether it loads
// asynchronously come from SceneConst.
void SwitchToMap() {
  ME_SceneSwitch event;
  event.sceneName = SceneConst::WORLD_MAP_SCENE_NAME;
  event.assetPath = SceneConst::WORLD_MAP_SCENE_RES_PATH;
  event.isAsync = SceneConst::WORLD_MAP_ASYNC_LOAD;
  GameFrame::DispatchEvent(event);
}

}  // namespace

// The order matters: SetPlayer comes before saveKey is read from playerGameData, and the
// inheriting before LoginCallBack, which tells whether there is a local save. On a first login
// with servers player "abc" inherits from the key "1_abc", as withoutServer is 1.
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
  if (isSingle) return SwitchToMap();
  // True only for a player who has no save here and is not logging in for the first time; a local
  // save or a first login makes it false.
  bool isRead = !hasLocalSave && !Logic::LoginMgr::Instance().isFirstLogin;
  simulation.SaveSer().SaveToServer(
      isRead,
      [] {
        Debug::Log("==============存档数据获取成功,开始进入游戏===============");
        SwitchToMap();
      },
      true);
  // This is outside the callback and does not depend on it; single play has returned before.
  simulation.SaveSer().SavePlayDataToBILog();
}

// Level and owner are taken at the time of the call, so a city that has grown since needs a new
// record. Apart from them and ownCity the values are fixed.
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

// The developer's console

void MapDebugUtils::SwitchMapCameraState(int32_t type) {
  MapCameraController* controller = MapManager::Instance().cameraCtrl;
  if (!controller) return;
  Engine::Camera& camera = *controller->CurCamera();
  auto toggle = [](Engine::Component* component) {
    if (component) component->SetEnabled(!component->IsEnabled());
  };
  // The object as a whole is switched here, while the two types below switch single components and
  // leave the camera's object as it is.
  if (type == 0) camera.object.SetActive(!camera.object.IsActive());
  if (type == 4) toggle(controller->CamBloomEffect);
  if (type == 5) toggle(&controller->CameraVision());
}

void MapDebugUtils::SwitchMapCityState() { MapSwitchUtils::SwitchCityRender(); }
void MapDebugUtils::SwitchMapTerritoryState() { MapSwitchUtils::SwitchTerritoryRender(); }
void MapDebugUtils::SwitchMapGroundState() {}

void MapDebugUtils::SwitchMainState() {
  BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(PanelID::MainUIPanel);
  // A panel that is missing is treated like one that is not open, so the null check has to come
  // first.
  if (!panel || !panel->IsOpen()) {
    Debug::Log("====SwitchMainState===OPEN=");
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
  } else {
    Debug::Log("====SwitchMainState==CLOSE==");
    PanelUtils::ClosePanel(PanelID::MainUIPanel);
  }
}

}  // namespace HotFix_Project
