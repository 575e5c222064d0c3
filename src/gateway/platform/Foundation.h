// What this device and this application are, and what identifies them. Most of it the engine knows; the
// device's own identifiers come from the plugin "qvfoundation", and some facts only Android tells.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "engine/device/Device.h"

namespace QV {

// What a phone answers for itself. A build for phones fills it in; where a function is missing or throws, the
// call has failed.
struct AndroidSystem {
  std::function<std::string()> osRelease, launchAddress;
  std::function<int32_t()> statusBarHeight, screenAngle, phoneNetworkType, playServicesStatus;
  std::function<bool()> mayWriteStorage, askToWriteStorage;  // without them, it may
  // Answers once, at any time and on any thread, with the id and what went wrong. False: it never will.
  using AdvertisingIdAnswer =
      std::function<void(const std::string& id, bool tracking, const std::string& error)>;
  std::function<bool(AdvertisingIdAnswer)> requestAdvertisingId;
};
AndroidSystem& TheAndroidSystem();
// Answers on the main thread. False when the phone cannot be asked.
bool RequestAdvertisingId(AndroidSystem::AdvertisingIdAnswer answer);

enum class AndroidScreenAngle : int32_t { Angle_0, Angle_90, Angle_180, Angle_270 };

struct Foundation {
  // The device's identifiers; the first one stays the same for its life. None without the plugin.
  static std::vector<std::string> OpenUUIDs();
  // Both answer once, and refuse, with false, while an earlier request waits for its answer.
  using OpenUUIDsResponse = std::function<void(const std::vector<std::string>& openUUIDs)>;
  static bool RequestOpenUUIDs(OpenUUIDsResponse response);
  using GoogleAdvertisingIDResponse = std::function<void(const std::string& advertisingID)>;
  static bool RequestGoogleAdvertisingID(GoogleAdvertisingIDResponse response);  // empty when there is none

  static std::string AndroidID() { return Engine::TheDevice().uniqueId; }
  static std::string LocaleCountryCode();
  static std::string LocaleLanguageCode();  // "en" for a language without a code

  static std::string PlatformName();  // "ANDROID", "IOS", "WindowsEditor", "OSXEditor" or empty
  static std::string DeviceInfo();    // the machine in one line of JSON, for the gateway
  static std::string
  GetNetworkState();  // "WIFI", "NoNetwork", or the number of the carrier's kind of network

  static std::string OSVerison();     // throws when the phone cannot tell
  static std::string GetURLScheme();  // the address that started the client; throws likewise
  static int32_t GetAndroidStatusBarHeight();
  static AndroidScreenAngle GetAndroidScreenAngle();
  static bool IsPlayServicesAvailable();
  static void ProhibitGooglePlay(bool flag);

  // Whether a class of the platform's side writes its debug lines. A file "FoundationConfig" in the data
  // folder says so at the start: {"Foundation": true, "Global": true}.
  static bool DebugLogEnable(const std::string& className);
  static void SetDebugLogEnable(const std::string& classNames, bool isJsonString);
  static void QVFoundationRuntimeInit();
};

// Writes while the debug lines of "Foundation" are on.
struct FoundationLogger {
  static void Log(const std::string& msg);
};

// Passes lines on to whoever wants them, while "QVLogManager" is on.
struct QVLogManager {
  static Engine::Event<const std::string&>& respondstoLogEvent();
  static Engine::Event<const std::string&>& respondstoLogErrorEvent();
  static void Log(const std::string& msg);
  static void LogError(const std::string& msg);
};

}  // namespace QV
