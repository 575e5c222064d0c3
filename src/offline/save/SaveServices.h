// The save's twin at the gateway. It is asked for at the login, over each new link, and right before every upload:
// every ten minutes, with pauses, and once the island stands. So an upload replaces only what was heard just now.
//
// Where the two differ, it counts what was done since they were the same, and not who has more. Done is what a player
// does: not what time brings, as energy and what the points gather, nor what an island begins with, nor amounts that the
// gateway sets right, which are taken over.
//
//                              the gateway's copy was here before    somebody has gone on elsewhere
//   nothing was done here      nothing to do                         it is played, and ours is kept
//   something was done here    ours goes there                       both are kept, and the player chooses
//
// A copy was here before also when its points have only gathered since, unless the player has chosen that island while
// the gateway had another one.
//
// Where an island stands he always chooses: nothing changes under his hand. So he does when the copy lacks a land, a
// cleared cloud or a part of the city that he has here, for nobody loses one by playing on. What he leaves is offered
// once more, unless he has only had a look at it.
//
// "There is none" is believed of an account that was made here; of any other one when it was said for two hours, counted
// in answers, to a player who has an island. Then ours goes there. What is no whole record is asked for again, and an
// answer that comes late or twice changes nothing.
//
// Whoever is new to the device begins by his own touch, unless his account was made just now. Nothing goes to the
// gateway before the player has an island, nor over another account's link.
#pragma once

#include <functional>
#include <optional>
#include <string>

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
  static constexpr int32_t enoughDenials = 2 * 3600 / static_cast<int32_t>(pause);

  ~SaveServices() override { Dispose(); }

  // The player has logged in over this link. The callback comes when the gateway has answered or is late, and
  // again with each further answer until the twin is known.
  void LogIn(bool isNewAccount, std::function<void()> callBack);
  void LogOut();  // the link, if there is one, is somebody else's

  // Asks for the gateway's copy, and sends ours when the answer allows it. Without a link, one is called for.
  void SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck);
  bool IsReading() const { return twin == Twin::Asked; }
  bool IsTwinNewer() const { return isTwinNewer; }  // than this version of the game, which can't read it
  void SyncDataTimer();                             // the island stands
  void Save();    // on the device and at the gateway, once there is an island
  void Finish();  // the program ends: a gateway that is there gets its moment
  void TrySave(bool isCheck);
  void ReconnectSuccess();  // there is a new link, and the same player has logged in
  void SavePlayDataToBILog();
  void Dispose();

 private:
  // Foreign: this link is not the player's. Sent: the gateway has not said yet how it writes what it got.
  enum class Twin { Foreign, Asked, Sent, Known };
  void TryRegister();
  void Ask();
  void AskLater();
  void Upload(PlayerGameData& player);
  void OnSyncDataAck(const cspb::SyncDataAck& answer);
  void HearEcho(PlayerGameData& player, const std::optional<PlayerCacheData>& copy);
  bool Take(PlayerGameData& player, const PlayerCacheData& copy);
  void TellLogin();
  void AskWhichOne();
  void Choose(bool isOther);

  bool isRegister = false;
  Twin twin = Twin::Foreign;
  bool isTwinNewer = false;
  bool withCounters = false;  // the next upload
  // Watched, as the last two uploads told it: the answer to the first of them may come after the second.
  int32_t videosSent = 0, videosSentBefore = 0;
  std::function<void()> syncDataAckCallBack;
  int32_t other = 0;  // a kept island, until the player has chosen between it and his own
  Engine::TimerHandle timerHandle;
  SteadyTimer goOn, askAgain;  // a change of scenes ends neither
};

}  // namespace HotFix_Project::VQD
