/*
 * Keeps the managers in statics that OnCreate fills and the destructor empties, so they can be
 * used only while the one Entrance component lives. Update, LateUpdate and FixedUpdate pass the
 * engine's calls on to them. The functions for entrance data read and write GamePrefs, and what
 * the build says of itself comes from TheAppInfo.
 */
#include "Code/Framework/core/Entrance.h"

#include "Code/Framework/core/FrameContainers.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/DebugManager.h"
#include "Code/Framework/resources/AudioManager.h"
#include "Code/Framework/resources/PoolManager.h"
#include "Code/Framework/scene/ComponentTypes.h"
#include "Code/Framework/scene/GameSceneManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Object.h"
#include "net/gameserver/NetworkManager.h"

namespace Frame {

using Utils::GamePrefs;

constinit std::unique_ptr<FrameContainers> Entrance::container;
constinit std::unique_ptr<PoolManager> Entrance::poolManager;
constinit std::unique_ptr<Scene::GameSceneManager> Entrance::sceneManager;
constinit std::unique_ptr<AudioManager> Entrance::audioManager;
constinit std::unique_ptr<PlatformManager> Entrance::platformManager;
constinit std::unique_ptr<InputManager> Entrance::inputManager;
constinit std::unique_ptr<DebugManager> Entrance::debugManager;
constinit double Entrance::realtimeSinceStartup = 0;

namespace {

constinit Engine::Ref<Entrance> instance;
constinit Engine::Global<AppInfo> appInfo;

// The prefix keeps these apart from other settings in the same store: "Notice" is kept as
// "Entrance_Info_Notice".
std::string ToEntranceInfoKey(std::string_view key) { return "Entrance_Info_" + std::string(key); }

}  // namespace

void Entrance::CreateEntrance() {
  // OnCreate sets `instance`, so this also holds back when a scene has brought an Entrance of its
  // own.
  if (instance) return;
  RegisterFrameworkTypes();
  Engine::Object::Create("Entrance").Add<Entrance>();
}

void Entrance::OnCreate() {
  instance = this;
  // Otherwise a change of scene would take this object away, and all managers with it.
  Engine::KeepAcrossScenes(object);
  // Comes first, so that the containers exist when the managers are built.
  container = std::make_unique<FrameContainers>(object);
  poolManager = std::make_unique<PoolManager>();
  sceneManager = std::make_unique<Scene::GameSceneManager>();
  audioManager = std::make_unique<AudioManager>();
  platformManager = std::make_unique<PlatformManager>();
  inputManager = std::make_unique<InputManager>();
  debugManager = std::make_unique<DebugManager>();
  RoutineManager::Init(&object);
}

// Goes backwards through the order of OnCreate, so a manager that is ending can still reach those
// made before it. Its own pointer is already null by then.
Entrance::~Entrance() {
  debugManager = nullptr;
  inputManager = nullptr;
  platformManager = nullptr;
  audioManager = nullptr;
  sceneManager = nullptr;
  poolManager = nullptr;
  container = nullptr;
}

void Entrance::Update() {
  // Set before anything else runs, so the calls below see this frame's time and not the last
  // one's.
  realtimeSinceStartup = Engine::Time().RealTime();
  poolManager->Update();
  Tools::Tick::Update();
  Game::Net::NetworkManager::Instance().Update();
}

void Entrance::LateUpdate() {
  inputManager->Update();
  Tools::Tick::LateUpdate();
}

void Entrance::FixedUpdate() { Tools::Tick::FixedUpdate(); }

std::string Entrance::GetEntranceInfo(std::string_view key) {
  return GamePrefs::GetString(ToEntranceInfoKey(key));
}
void Entrance::SetEntranceInfo(std::string_view key, std::string_view value) {
  GamePrefs::SetString(ToEntranceInfoKey(key), value);
}
std::string Entrance::EntranceEveUrl() {
  // An address that was stored goes before the one in the build.
  return GamePrefs::GetString("Entrance_EntranceEveURL", TheAppInfo().EntranceUrl);
}
void Entrance::SetEntranceEveUrl(std::string_view address) {
  // An empty address is ignored, and the one used so far stays.
  if (!address.empty()) GamePrefs::SetString("Entrance_EntranceEveURL", address);
}
std::string Entrance::ClientID() {
  const AppInfo& app = TheAppInfo();
  return Engine::Format("client_id={0}:{1}", {app.GameID, app.Version});
}
std::string Entrance::BundleID() { return "bundle_id=" + TheAppInfo().BundleID; }

void InputManager::Update() {
  // `action` is empty until InitInput, and calling an empty std::function throws.
  if (action && Engine::Input().WasKeyReleased("Escape")) action();
}

AppInfo& TheAppInfo() { return *appInfo; }

}  // namespace Frame
