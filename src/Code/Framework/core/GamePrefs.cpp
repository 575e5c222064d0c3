/*
 * Puts the user's id before a key, so players on one device don't share it: "42" gives
 * "42_FirstRecon".
 */
#include "Code/Framework/core/GamePrefs.h"

#include "engine/base/Global.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<std::string> loggedInUser;
}

void GamePrefsConst::RefreshUserId(std::string userId) { *loggedInUser = std::move(userId); }
std::string GamePrefsConst::FirstRecon() { return *loggedInUser + "_FirstRecon"; }

}  // namespace HotFix_Project
