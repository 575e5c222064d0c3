// How the game code runs on this device, and what time it is on the server.
#pragma once

#include <cstdint>
#include <string>

namespace HotFix_Project {

struct GameConfig {
  int64_t serverBaseTime = 0;  // the server's time when it was last asked, in milliseconds
  int64_t lastSyncOffset = 0;  // LocalTime() at that moment

  std::string RES_SERVER_URL;
  std::string CHANNEL_ID = "develop-pc";
  bool IS_SUPPORT_GPU_INSTANCE = false;
  int32_t MAX_THREAD_COUNT = 8, MAX_ASYNC_THREAD_COUNT = 8;
  int32_t FRAME_RATE = 25, FAST_LOAD_FRAME_RATE = 60;                  // while playing, while loading
  static constexpr int32_t SCREEN_WIDTH = 1920, SCREEN_HEIGHT = 1080;  // of the design
  int32_t CURR_SCREEN_WIDTH = SCREEN_WIDTH, CURR_SCREEN_HEIGHT = SCREEN_HEIGHT;

  void Init();

  static int64_t LocalTime();  // milliseconds that never go back
  int64_t ServerTime() const { return serverBaseTime + LocalTime() - lastSyncOffset; }
  // The server has answered what was asked at this LocalTime().
  void TakeServerTime(int64_t askedAt, int64_t serverTime);
};

GameConfig& TheGameConfig();

}  // namespace HotFix_Project
