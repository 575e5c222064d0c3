/*
 * Turns a request to move one value into a running animation and hands back the handle that can
 * stop it. Numbers, bars, scales, places and turns go through tweens that get their delay, ease
 * and end callback in one shared helper, while alpha goes through a tweener begun on the target.
 * Nothing is kept here, so whoever drops the handle gives up the means to stop the animation.
 */
#include "ui/effects/SimpleAnimManager.h"

#include <utility>

#include "engine/base/Text.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Labels and bars take no duration from the caller. Both run this long, so a number and a bar
// started with the same delay end together.
constexpr float countingTime = 1.5f;

// The result refers to the caller's temporary, which lives only to the end of the return
// statement, so it must become a SimpleAnim there.
Tween& Finished(Tween&& tween, float delay, Ease ease, SimpleAnimManager::Done done) {
  return tween.SetDelay(delay).SetEase(ease).OnComplete(std::move(done));
}

}  // namespace

void SimpleAnim::StopAnim() {
  // A handle was made from a tween or from a fade, so one of the two members is empty.
  tween.Kill();
  if (fade) fade->SetEnabled(false);
}

SimpleAnim SimpleAnimManager::PlayLabelSimpleAnim(Label& label, int64_t startValue, int64_t endValue,
                                                  float delay, const std::string& formatKey,
                                                  Done onComplete) {
  // The format is copied because the tween still writes after the caller's string may be gone. The
  // label is only referred to.
  auto write = [&label, formatKey](int64_t now) {
    label.SetText(formatKey.empty() ? ToText(now) : Format(formatKey, {now}));
  };
  return Finished(TweenInt64(
                      &label, [=] { return startValue; }, write, endValue, countingTime),
                  delay, Ease::OutQuart, std::move(onComplete));
}

SimpleAnim SimpleAnimManager::PlayProgressSimpleAnim(ProgressBar& progressBar, float progress, float delay,
                                                     Done onComplete) {
  // Read now and not when the delay ends: a bar at 0.2 that something sets to 0.5 during the delay
  // still starts from 0.2.
  float start = progressBar.Value();
  return Finished(TweenFloat(
                      &progressBar, [=] { return start; }, [&](float now) { progressBar.SetValue(now); },
                      progress, countingTime),
                  delay, Ease::OutQuart, std::move(onComplete));
}

SimpleAnim SimpleAnimManager::PlayAlphaSimpleAnim(Object& target, float startValue, float endValue,
                                                  float duration, Done onComplete, float delay) {
  AlphaTweener& fade = AlphaTweener::Begin(target, duration, endValue);
  fade.from = startValue;
  fade.delay = delay;
  fade.method = Tweener::Method::EaseIn;
  if (onComplete) fade.onFinished.Set(std::move(onComplete));
  // The start value has to be set before the tweener goes back to its beginning and plays from
  // there.
  fade.ResetToBeginning();
  fade.PlayForward();
  return fade;
}

SimpleAnim SimpleAnimManager::PlayScaleSimpleAnim(Object& go, Vector3 start, Vector3 end, float duration,
                                                  float delay, Done callback, Ease ease) {
  return Finished(
      TweenVector(
          &go, [=] { return start; }, [&go](Vector3 now) { go.SetLocalScale(now); }, end, duration),
      delay, ease, std::move(callback));
}

SimpleAnim SimpleAnimManager::PlayLocalPosSimpleAnim(Object& go, Vector3 start, Vector3 end, float duration,
                                                     float delay, Done callback, Ease ease) {
  return Finished(
      TweenVector(
          &go, [=] { return start; }, [&go](Vector3 now) { go.SetLocalPosition(now); }, end, duration),
      delay, ease, std::move(callback));
}

SimpleAnim SimpleAnimManager::PlayRotationSimpleAnim(Object& target, Vector3 startValue, Vector3 endValue,
                                                     float duration, float delay, Turn mode, Ease ease,
                                                     Done onComplete) {
  // RotateLocal is told only the end, so the start has to be on the object before the tween is
  // made.
  target.SetLocalAngles(startValue);
  return Finished(RotateLocal(target, endValue, duration, mode), delay, ease, std::move(onComplete));
}

void SimpleAnimManager::StopAnim(std::vector<SimpleAnim>& list) {
  // The list is emptied before the first handle is stopped, so it is ready for new ones and a
  // second call finds nothing.
  for (SimpleAnim& anim : std::exchange(list, {})) anim.StopAnim();
}

}  // namespace HotFix_Project
