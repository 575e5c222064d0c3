// The player of the game without a server: the save, and its twin at the gateway. The login binds the player;
// the program's pauses and its end save.
#pragma once

#include <memory>
#include <string>

#include "Code/Framework/core/Singleton.h"
#include "offline/save/PlayerGameData.h"
#include "offline/save/SaveServices.h"

namespace HotFix_Project::VQD {

class SimulationDataCenter : public Singleton<SimulationDataCenter> {
 public:
  std::unique_ptr<PlayerGameData> playerGameData;  // none before the first login

  void SetPlayer(int32_t serId, const std::string& uid);
  // Loads the player's save from the device, or begins a new one and gives false.
  bool LoginCallBack();
  void ApplicationPause(bool pause);
  SaveServices& SaveSer() { return saveServices; }

 private:
  SaveServices saveServices;
  double prePauseTime = 0;  // real time of the last pause
};

}  // namespace HotFix_Project::VQD
