// The game's own words to the outside services: it starts them, reports logins and clicks, and registers the
// device for push messages.
#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <vector>

namespace Logic {

// By which service an account logs in; the numbers are those of SDKLogin's platforms.
enum class SDKLoginType : int32_t { Unknown, Facebook, GooglePlay, GooglePlus, WeiXin, QQ, WeiBo };

struct SDKLoginUserInfo {
  std::string Token, UserId, UserName, AvatarURL;
  std::string ExtraData;  // what went wrong
  std::string ExpiresTime, RefreshToken, Email, UserSex;
};

struct SDK {
  static void Init();  // once the platform is known; before the login

  // For the service that knows by which advertisement players came.
  static void AddSessionCallbackParameter(const std::string& open_udid, const std::string& user_id);
  static void TraceDNU();  // a new account's first character
  static void TraceLogin();
  static void TracePurchase();

  // Registers the device for push messages to this character. Without a push token yet, it says so in the
  // log.
  static void UploadPushToken(const std::string& character_id, const std::string& userName,
                              const std::string& userAccount);

  // Renews the account's login, or asks the player for a new one.
  static void Login(SDKLoginType loginType, std::function<void(bool, const SDKLoginUserInfo&)> callback);
  static void Logout(SDKLoginType loginType, std::function<void(bool)> callback);
};

// Which button of which screen the player used. Any screen may tell; nothing comes back.
//
//   BILog::UserClick("MapMainBuilding.Click", "MapMainBuilding", "", {"Level=3"});
struct BILog {
  static inline std::atomic<bool> IsDebug = false;  // writes each click to the log, too
  static void UserClick(const std::string& controlID, const std::string& fromPageID,
                        const std::string& toPageID, const std::vector<std::string>& args = {});
};

}  // namespace Logic

namespace HotFix_Project {
using ::Logic::BILog;
using ::Logic::SDK;
}  // namespace HotFix_Project
