// The save's twin at the gateway. It is asked for at the login, over each new link, and right before every upload:
// every ten minutes, with pauses, and once the island stands. So an upload replaces only what was heard just now.
//
// What an answer may do to the player's save, and when. Whatever is not said here changes nothing, be it late, told
// twice, or meant for somebody else.
//
//   no whole record                           It is asked for again.
//   "there is none"                           The same. Of an account that was made here it is believed; of any other
//                                             one when it was said for two hours to a player who has an island. Then
//                                             ours goes there.
//   what was just sent, with other amounts    They are taken, unless something has happened since.
//   a copy that is no further                 It is kept on the device, and ours goes there. But when nothing has
//                                             happened here since ours was sent, it is what he has played on to
//                                             elsewhere: it stays there, and before the island stands it is played.
//   a further copy                            Before the island stands it is played, and ours is kept. Where one
//                                             stands, or when it is of another island, the player chooses.
//
// The same when something is wrong for a while:
//
//   the gateway, for an hour    It may say that there is none: nothing is sent meanwhile. An older copy is no further
//                               one. A stranger's island is another one, which nobody gets unasked.
//   a second device             Each hears what the other one has sent before it sends anything itself.
//   a clock                     None is read: further is who has played more, and the two hours are counted in answers.
//
// Whoever is new to the device begins by his own touch, unless his account was made just now. An island that was left
// for another one is offered once more. Nothing goes to the gateway before the player has an island, nor over another
// account's link.
#pragma once

#include <functional>
#include <memory>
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
  enum class Twin { Foreign, Asked, Known };  // Foreign: this link is not the player's
  enum class Verdict { Nothing, AskAgain, PlayIt, LetHimChoose, LeaveIt, ReplaceIt, TakeItsAmounts };
  void TryRegister();
  void Ask();
  void AskLater();
  void Upload(PlayerGameData& player);
  void OnSyncDataAck(const cspb::SyncDataAck& answer);
  Verdict Judge(const PlayerGameData& player, const std::optional<PlayerCacheData>& copy, bool isNone) const;
  void TellLogin();
  void AskWhichOne();
  void Choose(bool isOther);

  bool isRegister = false;
  Twin twin = Twin::Foreign;
  bool isTwinNewer = false;
  bool withCounters = false;  // the next upload
  std::function<void()> syncDataAckCallBack;
  static constexpr int64_t never = -1;
  std::string sentIsland;                  // what was sent last, without its amounts
  int64_t sentRevision = never;            // of the save at that moment
  bool isEchoDue = false;                  // of what was sent, as the gateway writes it
  std::shared_ptr<PlayerCacheData> other;  // another copy, until the player has chosen
  Engine::TimerHandle timerHandle;
  SteadyTimer goOn, askAgain;  // a change of scenes ends neither
};

}  // namespace HotFix_Project::VQD
