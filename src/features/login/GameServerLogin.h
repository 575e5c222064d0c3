// The login at the game server, once its link stands, and the clock that the game keeps in step with it. The
// game on the device opens no such link by itself; the reconnect dialog does, and the login screen of a game
// whose world the server keeps.
#pragma once

#include "Code/Framework/core/Processor.h"

namespace Game::Protocols {
struct GcLogin;
struct GcSynchronizeTime;
}  // namespace Game::Protocols

namespace HotFix_Project {

struct ME_NetConnectStateChange;

class GameServerLoginProcessor : public Processor {
 public:
  ListeningTable ListenModuleEvents() override;

 private:
  void OnNetConnectStateChange(const ME_NetConnectStateChange& event);
  void OnGcLoginHandle(const Game::Protocols::GcLogin& answer);
  void OnGcSynchronizeTime(const Game::Protocols::GcSynchronizeTime& answer);
  void OnCgSynchronizeTimeSend();
};

}  // namespace HotFix_Project
