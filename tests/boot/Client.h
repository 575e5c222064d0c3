// The client with the content that it ships, from its first scene on, without a window. A test may damage
// files before it starts, and mend them.
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "Code/Framework/core/Settings.h"
#include "boot/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "tests/Content.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tools/standins/Gateway.h"
#include "tools/standins/Platform.h"

class Client : public testing::Test {
 protected:
  Client() : content(std::filesystem::temp_directory_path() / ("client-" + std::to_string(getpid()))) {
    std::filesystem::remove_all(content);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(CONTENT))
      if (entry.is_regular_file()) Mend(std::filesystem::relative(entry.path(), CONTENT));
    TurnOn();
  }
  ~Client() override {
    Engine::ResetGlobals();
    std::filesystem::remove_all(content);
  }

  // The device has what it stored before; its program is as it was made.
  void TurnOn() {
    Engine::Resources::SetFolder(content);
    Engine::TheDevice().streamingFolder = content / "streaming";
    HotFix::Settings& settings = HotFix::TheSettings();
    settings.Read(content / "streaming/settings.txt");
    settings.Take(platform.Settings());
    settings.gatewayPublicKey = gateway.PublicKey();
    settings.plugins = CONTENT + "/../plugins";
    settings.Apply();
    Engine::TheDevice().dataFolder = servers.path;
    HotFix_Project::RegisterGameTypes();
  }

  // None takes the file away.
  void Replace(const std::string& file, std::optional<std::string_view> bytes) {
    std::filesystem::remove(content / file);
    if (bytes) Engine::ReplaceFile(content / file, *bytes);
  }
  void Mend(const std::string& file) {
    std::filesystem::create_directories((content / file).parent_path());
    std::filesystem::remove(content / file);
    std::filesystem::create_symlink(std::filesystem::path(CONTENT) / file, content / file);
  }

  static void Begin() { ASSERT_TRUE(Engine::LoadScene("Res/Scenes/Start")); }
  // Frames until the condition holds. False when it does not within a minute.
  static bool Await(const std::function<bool()>& condition) {
    double end = Engine::Time().RealTime() + 60;
    while (!condition()) {
      if (Engine::Time().RealTime() > end) return false;
      Engine::Loop().RunFrame();
    }
    return true;
  }

  std::filesystem::path content;
  TemporaryFolder servers;
  StandIns::Gateway gateway{servers.path};
  StandIns::Platform platform{servers.path, "127.0.0.1:" + std::to_string(gateway.Port())};
};
