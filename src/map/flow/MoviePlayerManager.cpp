/*
 * Loads a film's prefab, starts its video and hands over to Watch, a routine that looks at it once
 * a frame until it ends. The skip button and the back key merely set isSkipped, which Watch
 * notices; then, as after an ordinary end or a failure, Finish calls the handler. The prefab stays
 * loaded until Clear.
 */
#include "map/flow/MoviePlayerManager.h"

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/video/VideoPlayer.h"
#include "ui/panel/UIManager.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr double longestPreparation = 2;
constexpr float fadeTime = 2;
struct Subtitle {
  float time;
  const char* key;
};
constexpr Subtitle subtitles[] = {{0, "OpeningShow001"},  {3, "OpeningShow002"},  {7, "OpeningShow003"},
                                  {11, "OpeningShow004"}, {18, "OpeningShow005"}, {22, "OpeningShow006"}};

template <class T>
T* Part(Object& movie, const char* path) {
  Object* part = movie.FindChild(path);
  return part ? part->Get<T>() : nullptr;
}

}  // namespace

void MoviePlayerManager::PlayMovie(const std::string& movie, std::function<void()> handler) {
  // The new handler is called directly, so that eventHandler keeps the one of the film that holds
  // the screen.
  if (_obj) return handler();
  eventHandler = std::move(handler);
  _objPath = Format("Res/Prefabs/Guide/{0}", {movie});
  _obj = ResourcesManager::LoadSceneObject(_objPath, true);
  if (!_obj) return Finish();
  UIManager::AddGuideChild(*_obj, true);
  _rawImage = Part<TextureWidget>(*_obj, "UIContainer/UIRoot/RawImage");
  _subTitleLabel = Part<Label>(*_obj, "UIContainer/UIRoot/Subtitle");
  _videoPlayer = Part<VideoPlayer>(*_obj, "Video Player");
  _skip = _obj->FindChild("UIContainer/UIRoot/Skip");
  _cover = _obj->FindChild("UIContainer/UIRoot/Cover");
  // Finish leaves _obj set, so after this failure too Clear must come before another film can be
  // shown.
  if (!_rawImage || !_subTitleLabel || !_videoPlayer || !_skip || !_cover) {
    Engine::LogError("The film " + movie + " lacks a part");
    return Finish();
  }
  if (Label* text = _skip->Get<Label>()) text->SetText(LocalizationManager::GetContent("public1140"));
  _skip->SetActive(false);
  _cover->SetActive(true);
  TouchEvents::Of(*_cover).Click.Set({this, &MoviePlayerManager::OnClickCoverWidget});
  InputManager::Instance().AddBackKeyInterceptor(*this);
  isPlaying = true;
  isSkipped = false;
  std::string file = _videoPlayer->url;
  // Play gets the full path; then the bare name is put back, or the folder would come before it
  // twice if this player were started again.
  _videoPlayer->url = TheDevice().streamingFolder + "/" + file;
  _videoPlayer->Play();
  _videoPlayer->url = file;
  watching = StartRoutine(_rawImage, Watch(this));
}

Routine MoviePlayerManager::Watch(MoviePlayerManager* self) {
  double start = Engine::Time().RealTime();
  while (!self->_videoPlayer->IsPrepared() && !self->isSkipped) {
    // A video that never gets ready would otherwise keep the handler waiting for ever.
    if (Engine::Time().RealTime() - start > longestPreparation) co_return self->Finish();
    co_await NextFrame();
  }
  if (!self->isSkipped) {
    self->_rawImage->SetTexture(self->_videoPlayer->Picture());
    self->ShowSubtitles();
  }
  while (!self->isSkipped && self->_videoPlayer->IsPlaying()) co_await NextFrame();
  self->Finish();
}

// However it ended: the last picture stays until Clear.
void MoviePlayerManager::Finish() {
  isPlaying = false;
  if (_videoPlayer) _videoPlayer->Pause();
  // eventHandler is emptied before the call, so the handler comes once even if Finish runs again,
  // and a Clear from within it can't destroy the function that is running.
  if (auto handler = std::exchange(eventHandler, nullptr)) handler();
}

void MoviePlayerManager::ShowSubtitles() {
  Sequence sequence(_rawImage);
  for (auto [time, key] : subtitles)
    sequence.InsertCall(time, [this, key = std::string(key)] { OnShowText(key); });
  _sequence = sequence;
}

// It fades in and out.
void MoviePlayerManager::OnShowText(std::string key) {
  // The second text comes at 3 seconds, while the first, with two seconds in and two out, would
  // fade until 4; without this both would set the label's alpha.
  _showTween.Kill();
  Label* label = _subTitleLabel;
  label->SetText(LocalizationManager::GetContent(key));
  label->SetAlpha(0);
  _showTween = TweenFloat(
                   label, [label] { return label->Alpha(); },
                   [label](float alpha) { label->SetAlpha(alpha); }, 1, fadeTime)
                   .SetEase(Ease::OutQuint)
                   .SetLoops(2, Loops::BackAndForth);
}

void MoviePlayerManager::OnClickCoverWidget(Object& cover) {
  cover.SetActive(false);
  _skip->SetActive(true);
  TouchEvents::Of(*_skip).Click.Set({this, &MoviePlayerManager::OnClickSkipBtn});
}

// Between the film's end and Clear this stays registered, but returns false and skips nothing.
bool MoviePlayerManager::OnExecute() {
  if (isPlaying) isSkipped = true;
  return isPlaying;
}

double MoviePlayerManager::Time() const { return _videoPlayer ? _videoPlayer->Time() : 0; }

void MoviePlayerManager::Clear() {
  _sequence.Kill();
  _showTween.Kill();
  // Stopped before the prefab goes, or Watch would go on with widgets that are being unloaded.
  watching.Stop();
  if (_videoPlayer) _videoPlayer->Stop();
  if (_rawImage) _rawImage->SetTexture(nullptr);
  if (_obj) ResourcesManager::Unload(_objPath, _obj, true);
  _obj = nullptr;
  isPlaying = isSkipped = false;
  eventHandler = nullptr;
  InputManager::Instance().RemoveBackKeyInterceptor(*this);
}

}  // namespace HotFix_Project
