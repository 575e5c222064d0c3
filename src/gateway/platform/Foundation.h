// What this device and this application are, and what identifies them. Most of it the engine knows; the
// device's own identifiers come from the plugin "qvfoundation".
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace QV {

struct Foundation {
  // The device's identifiers; the first one stays the same for its life. Empty without the plugin.
  static std::vector<std::string> OpenUUIDs();
  // Answers with an empty text when the device gives none. False while another request waits.
  static bool RequestGoogleAdvertisingID(std::function<void(const std::string& advertisingID)> response);

  static std::string PlatformName();  // "ANDROID", "IOS", ...
  static std::string DeviceInfo();    // the machine in one line of JSON, for the gateway
  static std::string GetNetworkState();
  static std::string LocaleLanguageCode();  // "en"
  static std::string LocaleCountryCode();

  // Whether a class of the platform's side writes its debug lines.
  static bool DebugLogEnable(const std::string& className);
};

}  // namespace QV
