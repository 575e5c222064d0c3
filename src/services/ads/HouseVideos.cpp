/*
 * Stands in for the video service by playing a film from the game's own files. InstallHouseVideos
 * registers the service, whose Show puts up the screen that carries HouseVideo. That component
 * plays the film and reports to AppLovinAds with the same texts an outside service would send: the
 * reward at the film's end, then the closing when the screen is destroyed.
 */
#include "services/ads/HouseVideos.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "engine/device/Device.h"
#include "engine/input/Picker.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "engine/video/VideoPlayer.h"
#include "services/ads/AppLovinAds.h"
#include "services/sdk/PhoneService.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project::VQD {

namespace {

constexpr const char* screenPath = "Res/Prefabs/Guide/HouseVideo";

// Load stays the empty one of VideoPort: as IsReady is always true, AppLovinAds shows at once and
// does not ask for a load.
struct HouseVideos : VideoPort {
  std::string receiver;

  void Initialize(const std::string&, const std::string& newReceiver) override { receiver = newReceiver; }
  bool IsReady() override { return true; }
  void Show() override {
    if (Engine::Object* screen = ResourcesManager::LoadSceneObject(screenPath, true))
      return UIManager::AddGuideChild(*screen, true);
    // Without a screen no HouseVideo will report the end, so it is told here; otherwise
    // AppLovinAds would stay in isPlaying and refuse later requests.
    Tell("HIDDENREWARDED");
  }
  void Tell(const char* event) { Engine::TheWorld().SendMessage(receiver, "onAppLovinEventReceived", event); }
};

constinit Engine::Global<std::shared_ptr<HouseVideos>> service;

// Nobody sees it behind the film, and it would take the film's time.
void ShowMap(bool isShown) {
  UIManager* interface = UIManager::GetInst();
  if (Engine::Camera* camera = interface ? interface->MainCamera() : nullptr) camera->SetEnabled(isShown);
}

}  // namespace

void InstallHouseVideos() {
  // A service already installed keeps its place. This has to run before AppLovinAds::Init, which
  // gives up when none is installed.
  if (QVW::PhoneService<VideoPort>::IsInstalled()) return;
  *service = std::make_shared<HouseVideos>();
  QVW::PhoneService<VideoPort>::Install(*service);
}

void HouseVideo::Describe(Engine::Fields& fields) {
  fields("film", film);
  fields("picture", picture);
  fields("close", close);
}

void HouseVideo::OnStart() {
  // The field holds a path relative to the streaming folder: "a.mp4" under "/data" becomes
  // "/data/a.mp4".
  film->url = Engine::TheDevice().streamingFolder + "/" + film->url;
  film->loopPointReached.Add([this](auto&) {
    if (*service) (*service)->Tell("REWARDAPPROVEDINFO");
    isAsked = true;
  });
  film->Play();
  Engine::TouchEvents::Of(*close).Click.Add([this](auto&) { isAsked = true; });
  InputManager::Instance().AddBackKeyInterceptor(*this);
  ShowMap(false);
}

void HouseVideo::Update() {
  // The picture exists only once the film is prepared, so it is looked for in each update until
  // the widget has a texture.
  if (film->IsPrepared() && !picture->MainTexture()) picture->SetTexture(film->Picture());
  // The film's end, the cross and the back key only set the flag; the screen is destroyed here,
  // outside their callbacks.
  if (isAsked) Engine::Destroy(&object);
}

void HouseVideo::OnDestroy() {
  ShowMap(true);
  if (InputManager::Exists()) InputManager::Instance().RemoveBackKeyInterceptor(*this);
  // Sent however the screen ends. After a break-off it comes without a reward before it.
  if (*service) (*service)->Tell("HIDDENREWARDED");
}

bool HouseVideo::OnExecute() { return isAsked = true; }

}  // namespace HotFix_Project::VQD
