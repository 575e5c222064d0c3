// Which way of showing the game to a new player is on. The settings say it; with neither there are only
// hints.
#pragma once

#include "Code/Framework/core/Settings.h"

namespace HotFix_Project::VQD {

struct GuideSwitch {
  static bool guideTest() { return Is(HotFix::Settings::Guide::Full); }      // step by step
  static bool guidePlan1() { return Is(HotFix::Settings::Guide::Opening); }  // only the opening

 private:
  static bool Is(HotFix::Settings::Guide guide) { return HotFix::TheSettings().guide == guide; }
};

}  // namespace HotFix_Project::VQD
