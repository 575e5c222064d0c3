// How a tester starts over as a new player: five taps on the main screen's map button, five on the player's
// head and two on his lands, within fifteen seconds. A question comes before anything is lost.
#pragma once

namespace HotFix_Project::VQD {

struct NewAccountModeUtils {
  static constexpr const char* NewAccountModeKey = "NewAccountModeKey";

  // Whether this device has started over. Only then does it take another identity.
  static bool NewAccountMode();

  // The main screen's buttons.
  static void OptWorldMapBtn();
  static bool OptPlayerHeadBtn();  // true: the tap was one of these
  static void OptLandBtn();

  static void TryReset();  // forgets taps that came too late
};

}  // namespace HotFix_Project::VQD
