// One identifier of this device that outlives cleared settings: it is kept with them and in a file on the
// phone's shared storage, and each copy restores the other. The login goes by PlatformInfo's id, which is
// made of the same parts.
#pragma once

#include <functional>
#include <string>

namespace QV {

struct QVOpenUDID {
  static constexpr const char* QVR_UDID = "qvr_udid_new";  // where the settings have it

  // Gathers the parts. The callback hears of the advertising id, when there is one or when asking has failed.
  using GetADIDCallback = std::function<void(bool success, const std::string& adid)>;
  static void Init(bool judgetADID, GetADIDCallback cb);
  static std::string GetUDID();  // once stored, always the same
};

// The phone's shared storage. Where it may not be used, there is nothing to read and writing does nothing.
struct GameFileUtilAndroid {
  static std::string GetAndroidExternalStoragePath();  // empty when there is none
  static std::string ReadFile(const std::string& fileName);
  static bool WriteFile(const std::string& fileName, const std::string& line);
};

}  // namespace QV
