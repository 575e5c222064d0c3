/*
 * Carries a rewarded video request from Play to its callbacks. Init connects the service and
 * starts a load; Play shows a ready video or marks the request as waiting and loads one. Answers
 * come back as texts through OnMessage to onAppLovinEventReceived, which ends the request, pays
 * the reward or passes a load result to OnLoaded. Until Init has found a service, Play answers
 * with failure at once.
 */
#include "services/ads/AppLovinAds.h"

#include <utility>

#include "Code/Framework/core/Settings.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/scene/Object.h"
#include "services/sdk/PhoneService.h"

namespace HotFix_Project::VQD {

namespace {

constexpr const char* objectName = "AppLovinAds";

constinit Engine::Global<Engine::Ref<AppLovinAds>> instance;

VideoPort& Port() { return QVW::PhoneService<VideoPort>::Get(); }

}  // namespace

AppLovinAds& AppLovinAds::Instance() {
  if (*instance) return **instance;
  Engine::Object& own = Engine::Object::Create(objectName);
  Engine::KeepAcrossScenes(own);
  *instance = &own.Add<AppLovinAds>();
  return **instance;
}

void AppLovinAds::Init() {
  if (Engine::TheDevice().platform != Engine::Platform::Android) return;
  Port();
  if (!QVW::PhoneService<VideoPort>::IsInstalled()) return;
  Port().Initialize(HotFix::TheSettings().videoKey, objectName);
  isInit = true;
  PreloadRewardedInterstitial();
}

void AppLovinAds::PreloadRewardedInterstitial() {
  IsPreloadingRewardedVideo = !Port().IsReady();
  if (!IsPreloadingRewardedVideo) return;
  Engine::Log("============Preloading rewarded ad=========");
  Port().Load();
}

void AppLovinAds::Play(std::function<void()> failed) {
  // The new request's failure callback is dropped uncalled; the running request keeps its own.
  if (isPlaying) return Engine::Log("==========AppLovinAds=====isPlaying====");
  // Without the service no answer would ever come.
  if (!isInit) {
    if (failed) failed();
    return;
  }
  isPlaying = true;
  playFailedCallBack = std::move(failed);
  if (Port().IsReady()) {
    Engine::Log("============Showing rewarded ad=========");
    IsPreloadingRewardedVideo = false;
    Port().Show();
    return;
  }
  // Set before loading starts, so that OnLoaded finds the request waiting however soon the answer
  // comes.
  isLoadedAutoPlay = true;
  PreloadRewardedInterstitial();
}

void AppLovinAds::SetUsername(const std::string& userName) {
  if (isInit) Port().SetUserName(userName);
}

void AppLovinAds::OnMessage(std::string_view method, std::string_view text) {
  if (method == "onAppLovinEventReceived") onAppLovinEventReceived(std::string(text));
}

void AppLovinAds::onAppLovinEventReceived(const std::string& event) {
  // Any event ends the request; OnLoaded sets this again when it shows a video that was waited
  // for.
  isPlaying = false;
  Engine::Log(Engine::Format("==========AppLovinAds======onAppLovinEventReceived=========={0}====", {event}));
  if (event.find("REWARD") != event.npos) {
    // The video was there: the request's failure is past.
    playFailedCallBack = nullptr;
    // Text may follow the prefix. "HIDDENREWARDED" also contains "REWARD", so it drops the failure
    // callback, but it pays nothing and goes on to the next preload.
    if (event.starts_with("REWARDAPPROVEDINFO") && playFinishCallBack) playFinishCallBack();
  } else if (IsPreloadingRewardedVideo && (event == "LOADED" || event == "LOADFAILED")) {
    // Cleared before OnLoaded, because a failure callback that calls Play may start a new load and
    // set it again.
    IsPreloadingRewardedVideo = false;
    OnLoaded(event == "LOADED");
  }
  if (event == "HIDDENREWARDED") PreloadRewardedInterstitial();
}

// The callback may ask for the next video, so all that belongs to this request ends first.
void AppLovinAds::OnLoaded(bool worked) {
  bool isAwaited = std::exchange(isLoadedAutoPlay, false);
  if (worked) {
    if (!isAwaited) return;
    isPlaying = true;
    return Port().Show();
  }
  Engine::LogError("==========AppLovinAds======onAppLovinEventReceived==========LOADFAILED====");
  if (auto failed = std::exchange(playFailedCallBack, nullptr)) failed();
}

}  // namespace HotFix_Project::VQD
