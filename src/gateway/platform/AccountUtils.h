// The account under which the device logs in when the player began anew on it.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project::VQD {

struct AccountUtils {
  static constexpr const char* SaveAccountKey = "SaveAccountKey";

  static void SaveAccount(const std::string& account);
  static int64_t CreateRandomAccount();  // from the time of day
  static std::string GetSaveAccount();   // made and kept on first use
};

}  // namespace HotFix_Project::VQD
