// Videos for which the player is rewarded. One is always kept ready; whoever registered hears when one was
// watched to its end.
//
//   AppLovinAds::Instance().RegisterAdListener([] { ... the reward ... });
//   AppLovinAds::Instance().Play([] { ... there is none now ... });
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace HotFix_Project::VQD {

// The service's library. It tells what happens by texts to the object "AppLovinAds", as
// onAppLovinEventReceived: every load ends in "LOADED" or "LOADFAILED", every video in "HIDDENREWARDED".
struct VideoPort {
  static constexpr const char* name = "video service";
  virtual ~VideoPort() = default;
  virtual void Initialize(const std::string& /*key*/, const std::string& /*receiver*/) {}
  virtual bool IsReady() { return false; }
  virtual void Load() {}
  virtual void Show() {}
  virtual void SetUserName(const std::string&) {}
};

class AppLovinAds : public Engine::Component {
 public:
  static AppLovinAds& Instance();  // made on first use, below the game's host

  void Init();
  void RegisterAdListener(std::function<void()> finished) { playFinishCallBack = std::move(finished); }
  // Nothing happens while another request is under way.
  void Play(std::function<void()> failed);
  void SetUsername(const std::string& userName);
  void onAppLovinEventReceived(const std::string& event);

  void OnMessage(std::string_view method, std::string_view text) override;

 private:
  void PreloadRewardedInterstitial();
  void OnLoaded(bool worked);

  std::function<void()> playFinishCallBack, playFailedCallBack;
  bool isInit = false;
  bool isPlaying = false;         // a request is under way
  bool isLoadedAutoPlay = false;  // it waits for the video that is being loaded
  bool IsPreloadingRewardedVideo = false;
};

}  // namespace HotFix_Project::VQD
