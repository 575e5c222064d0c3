#include "Code/Framework/core/GameConfig.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"

namespace HotFix_Project {

namespace {
constinit Engine::Global<GameConfig> theGameConfig;
}

GameConfig& TheGameConfig() { return *theGameConfig; }

void GameConfig::Init() {
  Engine::Device& device = Engine::TheDevice();
  device.runsInBackground = true;
  device.neverSleeps = true;
  CURR_SCREEN_WIDTH = device.screenWidth;
  CURR_SCREEN_HEIGHT = device.screenHeight;
  IS_SUPPORT_GPU_INSTANCE = device.supportsInstancing;
  // This model says yes and then draws nothing.
  if (Engine::ToLowerAscii(device.model).find("redmi note 2") == std::string::npos) return;
  Engine::LogError("Redmi note2 support gpu instancing: " + Engine::ToText(IS_SUPPORT_GPU_INSTANCE));
  IS_SUPPORT_GPU_INSTANCE = false;
}

// Keeps the estimate while it lies in the window that the way of the messages leaves open, and else moves it
// to the window's nearer end.
void GameConfig::TakeServerTime(int64_t askedAt, int64_t serverTime) {
  constexpr int64_t end = 253'402'300'800'000;  // of the year 9999; what comes from outside may be any number
  serverTime = std::clamp<int64_t>(serverTime, 0, end);
  int64_t way = LocalTime() - std::clamp<int64_t>(askedAt, 0, end);
  int64_t late = serverTime + way - ServerTime();
  int64_t shift = late > 0 ? way - late : way;
  serverBaseTime = serverTime + std::max<int64_t>(shift, 0);
  lastSyncOffset = LocalTime();
}

int64_t GameConfig::LocalTime() { return static_cast<int64_t>(Engine::Time().RealTime() * 1000); }

}  // namespace HotFix_Project
