// The save's twin at the gateway, which a login over a new link asks for, and which the save of this device
// replaces from then on: every ten minutes, after pauses, and once the island stands.
//
// What an answer may do to the player's save, and when. Whatever is not said here changes nothing, be it late,
// told twice, or meant for somebody else.
//
// While the twin is asked for:
//   no whole record    It is asked for again.
//   "there is none"    The same. It is believed of a new account, or when it is said again ten minutes later:
//                      ours goes there.
//   a copy             The further one is played, and the other one kept. On an island that stands the player
//                      chooses. Then ours goes there.
// From then on:
//   what was just sent, with other amounts    They are taken, unless something has happened since.
//   a further copy                            The twin is asked for again.
//
// Nothing goes there before the player has an island, nor over another account's link.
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

  ~SaveServices() override { Dispose(); }

  // The player has logged in over this link. The callback comes when the gateway has answered or is late, and
  // again with each further answer until the twin is known.
  void LogIn(bool isNewAccount, std::function<void()> callBack);
  void LogOut();  // the link, if there is one, is somebody else's

  // Asks for the gateway's copy or sends ours, which waits for the other. Without a link, one is called for.
  void SaveToServer(bool isRead, std::function<void()> callBack, bool isCheck);
  bool IsReading() const { return twin == Twin::Asked; }
  void SyncDataTimer();  // the island stands
  void Save();           // on the device and at the gateway, once there is an island
  void TrySave(bool isCheck);
  void ReconnectSuccess();  // there is a new link, and the same player has logged in
  void SavePlayDataToBILog();
  void Dispose();

 private:
  enum class Twin { Foreign, Asked, Known };  // Foreign: this link is not the player's
  enum class Verdict { Nothing, AskAgain, PlayIt, LetHimChoose, ReplaceIt, TakeItsAmounts };
  void TryRegister();
  void Ask();
  void AskLater();
  void Upload(PlayerGameData& player, bool isCheck);
  void OnSyncDataAck(const cspb::SyncDataAck& answer);
  Verdict Judge(const PlayerGameData& player, const std::optional<PlayerCacheData>& copy, bool isNone) const;
  void TellLogin();
  void AskWhichOne();
  void Choose(bool isOther);

  bool isRegister = false;
  Twin twin = Twin::Foreign;
  std::function<void()> syncDataAckCallBack;
  std::string sentIsland;                  // what was sent last, without its amounts
  int64_t sentRevision = 0;                // of the save at that moment
  std::shared_ptr<PlayerCacheData> other;  // the twin, until the player has chosen
  Engine::TimerHandle timerHandle;
  SteadyTimer goOn, askAgain;  // a change of scenes ends neither
};

}  // namespace HotFix_Project::VQD
