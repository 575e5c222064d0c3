// Facts about the machine and the application. All can be set, by tests and by settings: the client reports
// itself as the Android build whatever it runs on. The values here are those of a test; the program begins by
// reading the real ones.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/Math.h"

namespace Engine {

enum class Platform : int32_t { Android, IPhone, Windows, Mac, Web, WindowsEditor, MacEditor, Other };
enum class Network : int32_t { None, Carrier, Local };
enum class Orientation : int32_t { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

struct Device {
  Platform platform = Platform::Android;
  bool IsEditor() const { return platform == Platform::WindowsEditor || platform == Platform::MacEditor; }

  // The application
  std::string productName = "War Strategy", bundleId = "game.war.strategy", version = "1.0.0";
  std::string dataFolder;       // where the client may write
  std::string externalFolder;   // the phone's shared storage, which outlives the client
  std::string streamingFolder;  // files that came with the program, as they are
  std::string pluginFolder;     // native plugins, by NativeLibrary.h; none: there are none
  std::string authorities;      // a file of certificates that are trusted beside the machine's own

  // The machine
  std::string uniqueId = "device", name = "Device", model = "Model", operatingSystem = "System";
  std::string processorType = "Processor";
  int32_t processorCount = 8, processorMegahertz = 2400, memoryMegabytes = 8192;
  std::string graphicsName, graphicsVendor, graphicsApi;
  int32_t graphicsMegabytes = 1024;
  bool supportsInstancing = true;
  std::string language = "English";  // one of the 43 names that the game knows
  std::string country = "US";
  std::function<Network()> network = [] { return Network::Local; };  // it comes and goes

  // The screen, in pixels. The window follows when it is resized by code and reports when a person resizes
  // it.
  int32_t screenWidth = 1920, screenHeight = 1080;
  // The middle of a pixel that is counted from the left upper corner.
  Vector2 PixelFromTop(float x, float y) const {
    return {x + 0.5f, static_cast<float>(screenHeight) - y - 0.5f};
  }
  Orientation orientation = Orientation::LandscapeLeft;
  int32_t allowedOrientations = 15;  // a bit for each
  bool fullScreen = false, neverSleeps = false, runsInBackground = false;
  // What the game wishes of the picture
  int32_t qualityLevel = 0, shadowResolution = 0, antiAliasing = 0;
  Vector2Int resolution{0};  // of which a phone makes its whole screen; windows are drawn pixel by pixel

  // Opens an address instead of the person's browser.
  std::function<void(const std::string&)> browser;

  void ReadFacts();
};

Device& TheDevice();

// In the person's browser; http and https only. Says whether it is being opened.
bool OpenAddress(const std::string& address);

}  // namespace Engine
