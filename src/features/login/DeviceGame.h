// What the login asks of the game on the device, which stands above it: offline/SimulationLogin.cpp answers.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project {

struct DeviceGame {
  static void Load();                                       // the player's save
  static bool IsPlaying();                                  // his island was asked for
  static bool HasIsland(const std::string& account);        // begun on this device
  static int32_t LatestServer(const std::string& account);  // where he played it last
};

}  // namespace HotFix_Project
