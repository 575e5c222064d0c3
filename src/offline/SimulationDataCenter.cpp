/*
 * Binds one player's save to the running game and keeps it up to date. SetPlayer comes first, then
 * LoginCallBack fills the save, then EnterIsland opens the map; before a player is bound, loading
 * gives false and linking does nothing.
 */
#include "offline/SimulationDataCenter.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/SceneModule.h"
#include "offline/save/PlayerDataUtils.h"

namespace HotFix_Project::VQD {

void SimulationDataCenter::SetPlayer(int32_t serId, const std::string& uid) {
  // The assignment below alone would build the new player before the old one is destroyed, and the
  // old one's last writing would come after the new one had begun.
  playerGameData = nullptr;  // writes what is left to write
  playerGameData = std::make_unique<PlayerGameData>(serId, uid);
  PlayerDataUtils::RememberServer(serId, uid);
  Debug::Log("SimulationDataCenter OnStartGame serId={0}，uid={1},saveKey={2}", serId, uid,
             playerGameData->saveKey);
}

bool SimulationDataCenter::LoginCallBack() {
  if (!playerGameData) return false;
  // Init is told whether the device has no save under this key.
  return playerGameData->Init(!PlayerDataUtils::HasPlayer(playerGameData->saveKey));
}

void SimulationDataCenter::EnterIsland() {
  isPlaying = true;
  SwitchToWorldMap();
}

void SimulationDataCenter::LinkUp(int32_t serId, const std::string& uid) {
  if (!playerGameData || playerGameData->uid != uid) return;  // another account's island
  playerGameData->MoveTo(serId);
  PlayerDataUtils::RememberServer(serId, uid);
  saveServices.SaveToServer(!Logic::LoginMgr::Instance().isFirstLogin, nullptr, true);
}

void SimulationDataCenter::ApplicationPause(bool pause) {
  double now = Engine::Time().RealTime();
  if (pause) {
    prePauseTime = now;
  } else if (playerGameData) {
    // Paused at 100 and back at 160, the player is credited with 60 seconds.
    playerGameData->CalcPhysicalStrength(now - prePauseTime);
  }
  SaveSer().Save();
}

}  // namespace HotFix_Project::VQD
