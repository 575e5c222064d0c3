// The framework's root. It builds the managers that everything else reaches through it,
//
//   Frame::Entrance::audioManager->PlaySound("Res/Audios/click.ogg");
//
// and drives them in every frame: the pool, the timed calls, the game server's link, and after all updates
// the back key and the late calls. The first scene has it, and it stays when scenes change.
#pragma once

#include <functional>
#include <memory>

#include "Code/Framework/core/Names.h"
#include "engine/scene/Component.h"

namespace Frame {

class AudioManager;
class DebugManager;
class FrameContainers;
class InputManager;
class PlatformManager;
class PoolManager;
namespace Scene {
class GameSceneManager;
}

class Entrance : public Engine::Component {
 public:
  static void CreateEntrance();  // when there is none yet

  // There from CreateEntrance to the end of the program.
  static std::unique_ptr<FrameContainers> container;
  static std::unique_ptr<PoolManager> poolManager;
  static std::unique_ptr<Scene::GameSceneManager> sceneManager;
  static std::unique_ptr<AudioManager> audioManager;
  static std::unique_ptr<PlatformManager> platformManager;
  static std::unique_ptr<InputManager> inputManager;
  static std::unique_ptr<DebugManager> debugManager;
  static double realtimeSinceStartup;  // as this frame began

  // What the server told at the entrance, kept from run to run.
  static std::string GetEntranceInfo(std::string_view key);
  static void SetEntranceInfo(std::string_view key, std::string_view value);
  static std::string EntranceEveUrl();
  static void SetEntranceEveUrl(std::string_view address);
  static std::string ClientID();
  static std::string BundleID();

  ~Entrance() override;
  void OnCreate() override;
  void Update() override;
  void LateUpdate() override;
  void FixedUpdate() override;
};

// The back key, which is Escape on a keyboard.
class InputManager {
 public:
  void InitInput(std::function<void()> newAction) { action = std::move(newAction); }
  void Update();

 private:
  std::function<void()> action;
};

struct PlatformConst {
  static constexpr int32_t PLATFORM_EDITOR = 0, PLATFORM_ANDROID = 1, PLATFORM_IOS = 2, PLATFORM_PC = 3;
};

class PlatformManager {
 public:
  int32_t CurrPlatform = PlatformConst::PLATFORM_EDITOR;
  int32_t CurrChannel = 0;  // by which shop the client came; 2 and 3 are releases
  bool isUseSDK = false, isUseDot = false;
};

// What the build says of itself.
struct AppInfo {
  std::string GameID, Version, BundleID, EveUrl, EntranceUrl, LuaSourcePath, LuaEntryFile,
      ResDirectoryInPackage;
};
AppInfo& TheAppInfo();

}  // namespace Frame
