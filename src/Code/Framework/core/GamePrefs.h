// The client's settings, kept on the device from run to run, by key. Switches are stored as 1 and 0.
#pragma once

#include <string>
#include <string_view>

#include "engine/device/Preferences.h"

namespace Frame::Utils {

class GamePrefs {
 public:
  static bool HasKey(std::string_view key) { return Store().Has(key); }
  static void DeleteKey(std::string_view key) { Store().Remove(key); }
  static void DeleteAll() { Store().RemoveAll(); }
  static void Save() { Store().Save(); }

  static void SetString(std::string_view key, std::string_view value) { Store().SetText(key, value); }
  static void SetInt(std::string_view key, int32_t value) { Store().SetInt(key, value); }
  static void SetFloat(std::string_view key, float value) { Store().SetFloat(key, value); }
  static void SetBool(std::string_view key, bool value) { SetInt(key, value ? 1 : 0); }

  static std::string GetString(std::string_view key, std::string_view defaultValue = "") {
    return Store().GetText(key, defaultValue);
  }
  static int32_t GetInt(std::string_view key, int32_t defaultValue = 0) {
    return Store().GetInt(key, defaultValue);
  }
  static float GetFloat(std::string_view key, float defaultValue = 0) {
    return Store().GetFloat(key, defaultValue);
  }
  // On only when 1 is stored; -1 counts as nothing stored.
  static bool GetBool(std::string_view key, bool defaultValue = false) {
    int32_t stored = GetInt(key, -1);
    return stored == -1 ? defaultValue : stored == 1;
  }

 private:
  static Engine::Preferences& Store() { return Engine::ThePreferences(); }
};

}  // namespace Frame::Utils

namespace HotFix_Project {

using ::Frame::Utils::GamePrefs;

// Keys that belong to the player who is logged in.
class GamePrefsConst {
 public:
  static void RefreshUserId(std::string userId);
  static std::string FirstRecon();
};

}  // namespace HotFix_Project
