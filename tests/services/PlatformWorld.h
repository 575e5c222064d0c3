// A device with the client's platform side on it, and everything around it that it talks to.
#pragma once

#include <gtest/gtest.h>

#include "Code/Framework/core/Settings.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "gateway/link/GatewayMain.h"
#include "gateway/platform/Logo.h"
#include "services/analytics/AdjustAnalyticsProxy.h"
#include "services/sdk/PhoneService.h"
#include "tests/Content.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tools/standins/Gateway.h"
#include "tools/standins/Platform.h"

class PlatformWorld : public testing::Test {
 protected:
  PlatformWorld() {
    Engine::Time().UseManual(now);
    TurnOn();
  }
  ~PlatformWorld() override { Engine::ResetGlobals(); }

  // A device with the files and values that it had before; its world is as it was made.
  void TurnOn() {
    std::string stored = folder / "preferences";
    Engine::ThePreferences().Open(stored);
    HotFix::Settings& settings = HotFix::TheSettings();
    settings.Read(CONTENT + "/streaming/settings.txt");
    settings.Take(platform.Settings());
    settings.gatewayPublicKey = gateway.PublicKey();
    settings.plugins = CONTENT + "/../plugins";
    settings.Apply();
    Engine::TheDevice().dataFolder = folder.path;
    Engine::Resources::SetFolder(CONTENT);
  }
  void Restart() {
    EXPECT_TRUE(Engine::ThePreferences().SaveNow());
    Engine::ResetGlobals();
    Engine::Time().UseManual(now);
    TurnOn();
  }

  static QVW::Logo& Boot() { return Engine::Object::Create("Logo").Add<QVW::Logo>(); }

  // Frames of a thirtieth of a second each, as fast as they come, or so many times faster than real time.
  // False when it takes more than a real minute.
  static bool Await(const std::function<bool()>& condition, double pace = 1e9) {
    auto now = [] { return std::chrono::steady_clock::now(); };
    auto last = now(), end = last + std::chrono::minutes(1);
    while (!condition()) {
      const auto frame = now();
      if (frame > end) return false;
      const double passed = std::chrono::duration<double>(frame - std::exchange(last, frame)).count();
      Engine::Time().Advance(std::min(pace * passed, 1.0 / 30));
      Engine::Loop().RunFrame();
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
  }
  static bool AwaitGateway() { return Await(&ZEZiro::Main::Inited); }
  static std::string Stored(const std::string& key) { return Engine::ThePreferences().GetText(key); }

  static constexpr int64_t now = 1'700'000'000'123;
  TemporaryFolder folder;
  StandIns::Gateway gateway{folder.path};
  const std::string gatewayAddress = "127.0.0.1:" + std::to_string(gateway.Port());
  StandIns::Platform platform{folder.path, gatewayAddress};
};
