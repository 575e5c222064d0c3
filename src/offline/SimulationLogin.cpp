// The way into the game that needs no server, as MapDebugUtils has it.
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Math.h"
#include "features/login/DeviceGame.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "model/EmptyPlayer.h"
#include "model/PlayerGameInfo.h"
#include "offline/save/PlayerDataUtils.h"
#include "offline/save/SimulationDataCenter.h"
#include "schema/IMessage.h"
#include "schema/records.h"
#include "services/ads/AppLovinAds.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using Game::Protocols::MSceneCityData;
using Logic::LoginMgr;
using Saves = VQD::PlayerDataUtils;

constexpr Engine::Vector2Int ownCity(594, 594);

namespace {

// GoOn and LogIn need each other: the question's retry logs in again, and the login gets GoOn as
// its callback.
void LogIn();

// Whoever has a save here goes on with it. To all others the gateway's may be everything: they are asked, and
// the question goes when their island comes.
void GoOn() {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  // An answer that comes after the player has entered must not enter a second time.
  if (simulation.isPlaying) return;
  // Only a new save whose twin is still being read has to wait. A save from this device goes on at
  // once, and so does a new one when nothing is being read any more.
  if (!simulation.playerGameData->IsNew() || !simulation.SaveSer().IsReading()) {
    Debug::Log("==============存档数据获取成功,开始进入游戏===============");
    // The question is closed only if it was asked here, since AlertPanel also serves other
    // dialogs.
    if (simulation.isIslandMissing) PanelUtils::ClosePanel(PanelID::AlertPanel);
    return simulation.EnterIsland();
  }
  // Set before the dialog opens, so that a later GoOn knows that there is a question to close.
  simulation.isIslandMissing = true;
  // OK tries the login once more and may lead back to this question; closing it enters with the
  // new island. The text depends on whether the twin is known to be newer or the island just has
  // not come.
  ShowDialog<ME_AlertPopup>({.title = LocalizationManager::GetContent("提示"),
                             .content = LocalizationManager::GetContent(
                                 simulation.SaveSer().IsTwinNewer() ? "islandIsNewer" : "islandIsMissing"),
                             .okBtn = LocalizationManager::GetContent("loginRetry"),
                             .cancelBtn = LocalizationManager::GetContent("islandBeginAnew"),
                             .onOk = &LogIn,
                             .onClose = [] { VQD::SimulationDataCenter::Instance().EnterIsland(); },
                             .isDecision = true});
}

void LogIn() {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  // Each try starts without an open question; otherwise GoOn would close a panel that this try
  // never showed.
  simulation.isIslandMissing = false;
  simulation.SaveSer().LogIn(LoginMgr::Instance().isFirstLogin, &GoOn);
}

// Binds the player before anything is loaded, and loads before the gateway is asked: LoginCallBack
// gives false without a player, and GoOn reads the player's IsNew without checking for null.
void PlayAt(int32_t server, const std::string& player) {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  simulation.SetPlayer(server, player);
  simulation.LoginCallBack();
  LogIn();
  simulation.SaveSer().SavePlayDataToBILog();
}

// His island lies here, under the name of a server that is not there any more.
bool IsHomeGone(int32_t home) {
  // Gone means that the login has been acknowledged and its list does not have the server. Before
  // the acknowledgement a missing entry proves nothing, and withoutServer is no real server, so it
  // is never gone.
  const LoginMgr& login = LoginMgr::Instance();
  return home != MapDebugUtils::withoutServer && login.NowAuthAck() && !login.FindServerById(home);
}

void AskWhetherToTakeItAlong(int32_t home, int32_t server, const std::string& player) {
  // Both keys belong to the same player and differ by the server. They are worked out here and
  // copied into the answers, which run after this function has returned.
  const std::string from = Saves::SaveKey(home, player), to = Saves::SaveKey(server, player);
  ShowDialog<ME_AlertPopup>({.title = LocalizationManager::GetContent("otherIslandTitle"),
                             .content = LocalizationManager::GetContent("islandWithoutServer"),
                             .okBtn = LocalizationManager::GetContent("islandTakeAlong"),
                             .cancelBtn = LocalizationManager::GetContent("islandLeaveBehind"),
                             .onOk =
                                 [=] {
                                   // The save has to lie under the new key before PlayAt looks for
                                   // it there; in the other order the player would begin with a
                                   // new island.
                                   Saves::Move(from, to);
                                   PlayAt(server, player);
                                 },
                             .onClose =
                                 [=] {
                                   // Settled before PlayAt binds the new server, as with taking
                                   // the island along.
                                   Saves::Leave(from, to);
                                   PlayAt(server, player);
                                 },
                             .isDecision = true});
}

}  // namespace

void MapDebugUtils::SimulationLogin(int32_t serId, const std::string& playerId, bool isSingle) {
  VQD::SimulationDataCenter& simulation = VQD::SimulationDataCenter::Instance();
  // Whoever plays already keeps his island. A later login with a server only links it up, and a
  // second one without a server changes nothing.
  if (simulation.isPlaying) {
    if (!isSingle) simulation.LinkUp(serId, playerId);
    return;
  }
  PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
  VQD::AppLovinAds::Instance().SetUsername(playerId);
  // Asked before SetPlayer, which remembers the server that it is given.
  const int32_t home = Saves::LatestServer(playerId);
  // Alone, the player goes on where he played last. There is no gateway to wait for, so he enters
  // without GoOn and its question.
  if (isSingle) {
    simulation.SetPlayer(home, playerId);
    simulation.LoginCallBack();
    return simulation.EnterIsland();
  }
  // The dialog's answer calls PlayAt later, so nothing may be moved or bound before it.
  if (IsHomeGone(home)) return AskWhetherToTakeItAlong(home, serId, playerId);
  // An island begun without a server goes along to the first real one without a question. Again
  // the move comes before PlayAt loads.
  Saves::Move(Saves::SaveKey(withoutServer, playerId), Saves::SaveKey(serId, playerId));
  PlayAt(serId, playerId);
}

// The city as a server would describe it, made from the save: the level comes from the player's
// cached data, the owner from PlayerGameInfo, and the place is the fixed ownCity. A player has to
// be bound, as the save is used without a check.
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

// What the login asks

void DeviceGame::Load() { VQD::SimulationDataCenter::Instance().LoginCallBack(); }
bool DeviceGame::IsPlaying() { return VQD::SimulationDataCenter::Instance().isPlaying; }
bool DeviceGame::HasIsland(const std::string& account) { return Saves::HasIsland(account); }
int32_t DeviceGame::LatestServer(const std::string& account) { return Saves::LatestServer(account); }

}  // namespace HotFix_Project
