// Facts about the machine and the application. All can be set, by tests and by settings: the client reports
// itself as the Android build whatever it runs on.
#pragma once

#include <cstdint>
#include <string>

namespace Engine {

enum class Platform : int32_t { Android, IPhone, WindowsEditor, MacEditor, Other };

struct Device {
  Platform platform = Platform::Android;
  std::string uniqueId, name, model, operatingSystem, processorType, graphicsName, graphicsVendor,
      graphicsApi;
  int32_t processorCount = 0, processorMegahertz = 0, memoryMegabytes = 0, graphicsMegabytes = 0;
  std::string language = "English";  // one of the 43 names that the game knows
  std::string productName, bundleId, version;
  int32_t network = 2;  // 0 none, 1 the carrier's, 2 a local one
  bool supportsInstancing = true;
  // Pixels. The window follows when it is resized by code and reports when a person resizes it.
  int32_t screenWidth = 1920, screenHeight = 1080;
  bool fullScreen = false, neverSleeps = false, runsInBackground = false;
  std::string dataFolder;       // where the client may write
  std::string externalFolder;   // the phone's shared storage
  std::string streamingFolder;  // files that came with the program, as they are

  bool IsEditor() const { return platform == Platform::WindowsEditor || platform == Platform::MacEditor; }
};

Device& TheDevice();

// In the person's browser; http and https only.
void OpenAddress(const std::string& address);

}  // namespace Engine
