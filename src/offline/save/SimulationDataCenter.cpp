#include "offline/save/SimulationDataCenter.h"

#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "map/flow/SceneModule.h"
#include "offline/save/PlayerDataUtils.h"

namespace HotFix_Project::VQD {

void SimulationDataCenter::SetPlayer(int32_t serId, const std::string& uid) {
  saveServices.LogOut();     // until this player has logged in
  playerGameData = nullptr;  // writes what is left to write
  playerGameData = std::make_unique<PlayerGameData>(serId, uid);
  PlayerDataUtils::RememberServer(serId, uid);
  Debug::Log("SimulationDataCenter OnStartGame serId={0}，uid={1},saveKey={2}", serId, uid,
             playerGameData->saveKey);
}

bool SimulationDataCenter::LoginCallBack() {
  if (!playerGameData) return false;
  return playerGameData->Init(!PlayerDataUtils::HasPlayer(playerGameData->saveKey));
}

void SimulationDataCenter::EnterIsland() {
  isPlaying = true;
  SwitchToWorldMap();
}

void SimulationDataCenter::LinkUp(int32_t serId, const std::string& uid) {
  if (!playerGameData) return;
  const bool isHomeless = playerGameData->serId == MapDebugUtils::withoutServer;
  if (playerGameData->uid != uid || (playerGameData->serId != serId && !isHomeless)) {
    Debug::LogWarning("The island of {0} goes on without the link of {1}", playerGameData->saveKey,
                      PlayerDataUtils::SaveKey(serId, uid));
    return saveServices.LogOut();
  }
  if (isHomeless) playerGameData->MoveTo(serId);
  PlayerDataUtils::RememberServer(serId, uid);
  saveServices.LogIn(Logic::LoginMgr::Instance().isFirstLogin, nullptr);
}

void SimulationDataCenter::ApplicationPause(bool pause) {
  const double now = Engine::Time().RealTime();
  if (pause) prePauseTime = now;
  if (playerGameData) {
    playerGameData->Pause(pause);
    // A window that is only hidden goes on counting. Before the island stands it is time away.
    if (!pause && playerGameData->IsHere())
      playerGameData->CalcPhysicalStrength(now - prePauseTime - playerGameData->CountedInPause());
  }
  SaveSer().Save();
  if (pause) SaveSer().Finish();  // a phone may end the program from here on
}

}  // namespace HotFix_Project::VQD
