// How the map runs: on the device alone or fed by a server, with more or less said in the log. And the way in
// that needs no server.
#pragma once

#include <memory>
#include <string>

#include "Code/Framework/log/Debug.h"
#include "engine/base/GlobalValue.h"

namespace Game::Protocols {
struct MSceneCityData;
}

namespace HotFix_Project {

struct MapDebugUtils {
  using Switch = Engine::GlobalValue<bool>;

  static inline Switch enableAutoLogin{true};  // the login screen presses its start button itself
  static inline Switch enabelLocalMode{true};  // the map lives on the device; turned while there is no map
  static inline Switch debugCameraVisionData{false};  // marks each tile and city in view
  static inline Switch enableDebugDayNightTime{false};
  static inline Switch enableMapLog{false}, enableMapCamLog{false};

  static constexpr int32_t withoutServer = 1;  // as a server's number, for who plays without one

  // These two are in offline/SimulationLogin. A player who has logged in starts or goes on with the game on
  // this device, and the map's scene is asked for: at once when single, else as soon as the gateway has told
  // of his save, or is late with it. Who plays already stays on his island.
  static void SimulationLogin(int32_t serId, const std::string& playerId, bool isSingle);
  // The player's own city, as a server would tell it.
  static std::shared_ptr<Game::Protocols::MSceneCityData> GenerateCityData();

  // The developer's console, in MapConsole.cpp. The types are: shown, HDR, MSAA, occlusion, bloom, vision.
  static void SwitchMapCameraState(int32_t type);
  static void SwitchMapCityState();
  static void SwitchMapTerritoryState();
  static void SwitchMapGroundState();
  static void SwitchMainState();

  // The map's own log, while enableMapLog is on.
  template <class... Arguments>
  static void DebugLog(const ::Frame::LogFormat& format, const Arguments&... arguments) {
    if (enableMapLog) Debug::Log(format, arguments...);
  }
  template <class... Arguments>
  static void DebugLogWarning(const ::Frame::LogFormat& format, const Arguments&... arguments) {
    if (enableMapLog) Debug::LogWarning(format, arguments...);
  }
  template <class... Arguments>
  static void DebugLogError(const ::Frame::LogFormat& format, const Arguments&... arguments) {
    if (enableMapLog) Debug::LogError(format, arguments...);
  }
  template <class... Arguments>
  static void DebugCameraLog(const ::Frame::LogFormat& format, const Arguments&... arguments) {
    if (enableMapCamLog) Debug::Log(format, arguments...);
  }
};

}  // namespace HotFix_Project
