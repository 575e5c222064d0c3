// The game's own words to the outside services: it starts them, reports logins and clicks, and registers the
// device for push messages.
#pragma once

#include <atomic>
#include <string>
#include <vector>

namespace Logic {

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
