// Plays a film over the whole screen, with a text for each part of it. A tap brings up a button that skips
// it; the phone's back key skips it at once.
#pragma once

#include <functional>
#include <string>

#include "Code/Framework/core/InputManager.h"
#include "Code/Framework/core/Singleton.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Tween.h"

namespace Engine {
class Label;
class TextureWidget;
class VideoPlayer;
}  // namespace Engine

namespace HotFix_Project {

class MoviePlayerManager : public Singleton<MoviePlayerManager>, public IInterceptor {
 public:
  // Calls back once: when the film is over, was skipped or can't be shown. One film at a time: until Clear,
  // another one is over at once.
  void PlayMovie(const std::string& movie, std::function<void()> handler);
  bool IsPlaying() const { return isPlaying; }
  double Time() const;
  void Clear();  // gives everything back; the callback does not come any more

  int32_t Priority() const override { return 10; }
  bool OnExecute() override;

 private:
  static Engine::Routine Watch(MoviePlayerManager* self);
  void OnClickCoverWidget(Engine::Object& cover);
  void OnClickSkipBtn(Engine::Object&) { isSkipped = true; }
  void ShowSubtitles();
  void OnShowText(std::string key);
  void Finish();

  std::string _objPath;
  Engine::Ref<Engine::Object> _obj, _skip, _cover;
  Engine::Ref<Engine::VideoPlayer> _videoPlayer;
  Engine::Ref<Engine::TextureWidget> _rawImage;
  Engine::Ref<Engine::Label> _subTitleLabel;
  Engine::Tween _sequence, _showTween;
  Engine::RoutineHandle watching;
  std::function<void()> eventHandler;
  bool isPlaying = false, isSkipped = false;
};

}  // namespace HotFix_Project
