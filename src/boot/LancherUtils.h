// What the launcher needs before the framework is there: files that came with the program, settings of the
// device, and loading.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/LancherProgress.h"
#include "boot/Promise.h"

namespace HotFix {

struct LancherPathConst {
  static constexpr const char *ConfigPath = "config.txt", *ResourceConfigPath = "Resconfig.txt";
};

struct LancherPathUtils {
  static constexpr std::string_view ChannelConfigUrlConst = "/hollin/client-config";

  // The address of a file that came with the program.
  static std::string GetWebStreamingPath(std::string_view fileName);
  // What stands before ChannelConfigUrlConst, or all of it.
  static std::string GetLoginServerUrl(std::string_view url) {
    return std::string(url.substr(0, url.find(ChannelConfigUrlConst)));
  }
};

using LancherPrefs = ::Frame::Utils::GamePrefs;
struct LancherPrefsConst {
  static constexpr const char *Need_Code = "needcode", *Channel = "channel", *NoticePrefs = "PassedNotice";
};

struct LancherApplicationUtils {
  static void QuitApplication();
};

struct LancherLoadData {
  std::string url;
  std::vector<uint8_t> bytes;
};

struct LancherLoadUtils {
  // Of a web address or a file; fails after so many seconds.
  static Promise<LancherLoadData> Load(std::string url, double timeout, ProgressHolder progress = nullptr);
  // All of them side by side. Each has the holder at its place, where there is one.
  static Promise<std::vector<LancherLoadData>> LoadArray(const std::vector<std::string>& urls, double timeout,
                                                         const std::vector<ProgressHolder>& holders = {});
};

}  // namespace HotFix
