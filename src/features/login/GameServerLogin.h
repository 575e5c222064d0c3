// The login at the game server, once its link stands, and the clock that the game keeps in step with it. The
// game runs on the device and opens no such link by itself; the reconnect dialog does.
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
