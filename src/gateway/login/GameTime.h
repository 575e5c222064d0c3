// The gateway's clock, as the client estimates it. While a character is logged in, a heartbeat every half
// minute brings the server's time and tells how long messages take. One that isn't answered ends the link.
#pragma once

#include <cstdint>

struct GameTime {
  static constexpr float HEART_BEAT_CYCLE = 30;                 // seconds between heartbeats
  static constexpr float HEART_BEAT_LONGEST_WAITING_TIME = 15;  // seconds for the answer
  static constexpr int32_t DELAY_SAMPLE_COUNT = 10;

  static void Init();
  static void DeInit();
  static void Update();
  static void SyncServerTime();  // one more heartbeat, now

  // The server's time in milliseconds since 1970. Before the first heartbeat, when it isn't known yet: since
  // the program's start.
  static int64_t RrealtimeServerTime();
  static int64_t Time() { return RrealtimeServerTime(); }
  static bool IsKnown();
  static int64_t LocalTime();  // the device's wall clock, counted the same way
  static double Delay();       // of a message on its way, in milliseconds
  static int64_t DurationSinceLastAppPause();
};
