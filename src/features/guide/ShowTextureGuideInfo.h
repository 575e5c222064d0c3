// The opening: pictures that fill the screen. The first one comes out of the dark and stays for a while; then
// they pass by in a row, from the right, and the last one stays before it fades. Each says a few words. A touch or
// the back key brings the next one at once, and a button ends all of it. Meanwhile the main screen is gone and the
// map takes no touches.
#pragma once

#include <string>
#include <vector>

#include "Code/Framework/core/InputManager.h"
#include "engine/base/Math.h"
#include "features/guide/GuideSteps.h"

namespace HotFix_Project {

class ShowTextureGuideInfo : public BaseGuideInfo, public IInterceptor {
 public:
  struct Picture {
    std::string path;
    const char* words;              // a key of the texts
    Engine::Rect part{0, 0, 1, 1};  // of it, which fills the screen
  };
  // Seconds for which the first and the last picture stay, and in which one takes the place of another.
  ShowTextureGuideInfo(float delay, float tweenDuration, std::vector<Picture> pictures)
      : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_SHOW_TEXTURE),
        _delay(delay),
        _tweenDuration(tweenDuration),
        _pathsArr(std::move(pictures)) {}

  void StartGuide() override;
  void EndGuide() override;
  void Reset() override;

  int32_t Priority() const override { return 10; }
  bool OnExecute() override;

 private:
  void OnFrame();
  void ShowNext();
  void Draw();
  void DrawPicture(size_t index, float place);
  float ArrivalOf(size_t index) const { return _delay + _tweenDuration * static_cast<float>(index); }
  float FadeStart() const { return ArrivalOf(_pathsArr.size() - 1) + _delay; }

  float _delay, _tweenDuration;
  std::vector<Picture> _pathsArr;
  Engine::Ref<Engine::Object> stage;
  float time = 0;    // of the show, in seconds
  float target = 0;  // where a touch has sent it: it hurries there
  float rest = 0;    // for which a picture stays that was touched for
};

}  // namespace HotFix_Project
