// The player's state, and who and where the player is. Read the state through PlayerData each time, or hold
// records of it by their shared pointers: they are changed in place.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "Code/Framework/core/Singleton.h"

namespace Game::Protocols {
struct MPlayerData;
}

namespace HotFix_Project {

class PlayerGameInfo : public Singleton<PlayerGameInfo> {
 public:
  // None before the first login.
  const std::shared_ptr<Game::Protocols::MPlayerData>& PlayerData() const { return playerData; }

  // The first record becomes the state itself. Each later one is taken as a diff, also after another login;
  // then the listeners of DiffEventHandler hear what changed.
  void UpdatePlayerData(std::shared_ptr<Game::Protocols::MPlayerData> data);
  // The whole state: what it lacks has gone meanwhile.
  void ReplacePlayerData(std::shared_ptr<Game::Protocols::MPlayerData> data);

  // Of the device: its id, country and channel. From now on the server's changes of the state arrive here.
  void InitPlayerGameInfo();
  void InitDeviceId();
  void InitCountry();
  void InitChannel();
  void InitGamePlatform();

  // "DE" for "German", and "US" for a language that the game doesn't know.
  static std::string_view GetCountryCode(std::string_view language);

  // Forgets the state.
  void Dispose() override;

  // What the account service gives for the login at the game server.
  std::string userId;  // a decimal number
  std::string accountId, sign;
  int64_t timeStamp = 0;
  int32_t roleId = 0;
  bool rollback = false;

  std::string deviceId, systemCountry, channel;
  enum class GamePlatformTypeEnum : int32_t {
    PLATFORM_ENGINE_EDITOR = 1,
    PLATFORM_GOOGLE = 2,
    PLATFORM_FACEBOOK = 5
  };
  GamePlatformTypeEnum platformId{};
  bool isUseSDK = false, isOpenDot = false;

 private:
  std::shared_ptr<Game::Protocols::MPlayerData> playerData;
};

}  // namespace HotFix_Project
