// Small services of the game without a server.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/Text.h"
#include "ui/panel/PanelConst.h"

namespace HotFix_Project::VQD {

struct SCommonUtils {
  // The player can't do that: a text of MetaDemo_Key says why, and what would work.
  static void Refuse(std::string_view textKey, std::initializer_list<Engine::FormatArgument> values = {});
  static void TipNoGold() { Refuse("tipNoGold"); }
  static void OpenOrCloseMainUI(OpenOrClose operateType);
  // Asks with two buttons. Without a title it has the usual one.
  static void Alert(const std::string& msg, const std::string& title, std::function<void()> ok,
                    std::function<void()> cancel);
  static void PlaySound(std::string_view name);  // one of SAudioConst, or of the tables
  static void PlayOneOf(std::span<const char* const> names);
  static std::string GetOSVersion();  // the program's version on a phone, else empty
};

struct DebugUtils {
  static void ShowNotice(const std::string& msg);         // how the login goes on
  static void GuideShieldOptLog(const std::string& msg);  // why a tap does nothing while the player is guided
};

}  // namespace HotFix_Project::VQD
