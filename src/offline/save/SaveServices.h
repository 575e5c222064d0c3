// The save's twin at the gateway. The login asks for it before anything is sent there; from then on every
// change of the day goes there from time to time, after pauses and after the link was lost.
//
// Two copies are settled by which is further (PlayerDataUtils). At the login the further one is played, and
// the other one kept. On the island nothing is replaced under the player's feet: he is asked which one he
// wants. An answer to an upload only sets amounts right. One that is no whole record counts as none, and a
// player's first save on this device never replaces a twin that nobody has seen: it is asked for again and
// again.
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "engine/scene/Timer.h"
#include "schema/save.h"
#include "ui/panel/SteadyTimer.h"

namespace cspb {
struct SyncDataAck;
}

namespace HotFix_Project::VQD {

class PlayerGameData;

class SaveServices : public Engine::Referable {
 public:
  static constexpr int32_t syncDataTime = 600;  // seconds
  static constexpr float patience = 5;          // seconds; then the device's save goes on without an answer
  static constexpr float pause = 30;            // seconds before the twin is asked for again

  ~SaveServices() override { Dispose(); }

  // Reads the gateway's copy or sends ours. The callback comes once, after the answer or when patience ends.
  // Without a link the request waits for the next one.
  void SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck);
  bool IsReading() const;  // the twin is still to come
  void SyncDataTimer();    // sends the save every ten minutes
  void Save();             // on the device and at the gateway, once there is an island
  void TrySave(bool isCheck);
  void ReconnectSuccess();  // there is a new link
  void SavePlayDataToBILog();
  void Dispose();

 private:
  struct Request {
    bool isRead = false, isCheck = false;
    std::function<void()> callBack;
    int64_t revision = 0;  // of the save when it was sent
    std::string mark;      // of an upload, by which its copy is known again
  };
  void TryRegister();
  void Send(Request request);
  void SendAgain();
  void AskAgain();  // for the twin
  void OnSyncDataAck(const cspb::SyncDataAck& answer);
  bool Settle(PlayerGameData& player, const Request& request, const std::string& answer);
  bool SettleWithout(const PlayerGameData& player, const Request& request);
  void AskWhichOne();
  void Choose(bool isOther);

  bool isRegister = false;
  bool hasNoTwin = false;                  // the gateway has said so, which once may be a mistake
  std::deque<Request> sent;                // that wait for their answers, which come in this order
  std::deque<Request> unsent;              // that wait for a link
  std::string lastMark, lastAnswer;        // of the last upload that a copy answered
  std::shared_ptr<PlayerCacheData> other;  // the twin that is further than what is played, until he chooses
  Engine::TimerHandle timerHandle;
  SteadyTimer goOn, askAgain;  // a change of scenes ends neither
};

}  // namespace HotFix_Project::VQD
