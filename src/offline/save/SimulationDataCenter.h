// The player of the early game, whose progress outlives whatever happens: a kill, a full disk, a second copy
// of the program, a wrong answer, a file that can't be read.
//
// On the device lies a save for each server and player, beside the islands that were left for another one
// (PlayerDataUtils.h), in preferences that keep their last good file. All that changes in a frame is written
// together. Without a server the player goes on where he played last. At the gateway lies a twin; which of
// the two counts, and when the player is asked, says SaveServices.h.
//
// The login binds the player, and no other save comes under an island that stands. The program's pauses and
// its end save. When nothing can be written, the player is told.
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
  bool isPlaying = false;                          // the island was asked for
  bool isIslandMissing = false;                    // a dialog asks the player what to do about that

  void SetPlayer(int32_t serId, const std::string& uid);
  // Loads the player's save from the device, or begins a new one and gives false.
  bool LoginCallBack();
  void EnterIsland();
  // Who began without the link has logged in meanwhile: his save gets its twin. That of another account or
  // another server is left alone.
  void LinkUp(int32_t serId, const std::string& uid);
  void ApplicationPause(bool pause);
  SaveServices& SaveSer() { return saveServices; }

 private:
  SaveServices saveServices;
  double prePauseTime = 0;  // real time of the last pause
};

}  // namespace HotFix_Project::VQD
