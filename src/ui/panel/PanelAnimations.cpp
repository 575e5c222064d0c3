/*
 * Plays a window's entrance or exit with tweeners, while a separate timer decides when it is over.
 * PlayAnim keeps the callback, starts the timer and lets the subclass's Play set up its tweeners;
 * PlayAnimDone then has Finish bring a tween that still runs to its end before the callback is
 * called. StopAnim breaks off and drops the callback.
 */
#include "ui/panel/PanelAnimations.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "engine/kit/UIRect.h"

namespace HotFix_Project {

using Engine::Object, Engine::Ref, Engine::Vector3;
using Method = Engine::Tweener::Method;

namespace {

void FinishTween(Engine::Tweener* tween) {
  if (tween && tween->IsEnabled()) tween->Finish();
}
void StopTween(Engine::Tweener* tween) {
  if (tween) tween->SetEnabled(false);
}

// From one value to the other, whatever the value is now.
template <class Tweener, class Value>
Tweener& Animate(Object& object, float time, Value from, Value to, Method method = Method::Linear) {
  Tweener& tween = Tweener::Begin(object, time, to);
  tween.from = from;
  tween.method = method;
  // Sets the start value at once, so that the object does not show its present value until the
  // tweener next updates.
  tween.SetValue(from);
  return tween;
}

}  // namespace

void BasePanelAnimation::PlayAnim(Object* window, float time, bool reverse, std::function<void()> action) {
  // A new call replaces one that still plays: the old timer is cancelled and the old callback is
  // overwritten without being called.
  timer.Cancel();
  onDone = std::move(action);
  isPlaying = true;
  isReverse = reverse;
  // Here the callback runs before PlayAnim returns, so the caller must have its own state ready
  // beforehand.
  if (!window || !window->IsActiveInScene()) return PlayAnimDone();
  timer.Call(time, [this] { PlayAnimDone(); });
  Play(*window, time, reverse);
}

void BasePanelAnimation::PlayAnimDone() {
  Finish();
  isPlaying = false;
  // Empties onDone before the call, since the action may itself start another animation, whose new
  // callback must survive.
  if (auto action = std::exchange(onDone, nullptr)) action();
}

void BasePanelAnimation::StopAnim() {
  Stop();
  timer.Cancel();
  isPlaying = false;
  onDone = nullptr;
}

// Zoom

void PanelZoomAnimation::Play(Object& window, float time, bool reverse) {
  using Const = PanelAnimationConst;
  auto scaleOf = [](PanelAnimationZoomTypeEnum type, float shrunk) {
    return type == PanelAnimationZoomTypeEnum::Expand ? Const::DEFAULT_ANIM_ZOOM_EXPAND_SHOW_ORIGINAL_SCALE
                                                      : shrunk;
  };
  // Showing with Expand grows from 0.85 to 1, with Shrink it comes down from 2.5 to 1. The offset
  // is scaled alike: an OffsetPos x of 100 starts at 85 or 250.
  Vector3 away(scaleOf(showZoomAnimType, Const::DEFAULT_ANIM_ZOOM_SHRINK_SHOW_ORIGINAL_SCALE));
  Vector3 place = OffsetPos * away;
  if (reverse) {
    // Hiding with Expand grows from 1 to 2.5, with Shrink it goes down to 0.1. An OffsetPos x of
    // 100 then ends at 250 or 100.
    bool grows = hideZoomAnimType == PanelAnimationZoomTypeEnum::Expand;
    away = Vector3(grows ? Const::DEFAULT_ANIM_ZOOM_SHRINK_SHOW_ORIGINAL_SCALE : 0.1f);
    place = OffsetPos * (grows ? Const::DEFAULT_ANIM_ZOOM_SHRINK_SHOW_ORIGINAL_SCALE : 1.0f);
  }
  Method method = reverse ? Method::EaseIn : Method::EaseInOut;
  Vector3 here(1), home(0, 0, window.LocalPosition().z);
  place.z += home.z;
  _tweenScale =
      &Animate<Engine::ScaleTweener>(window, time, reverse ? here : away, reverse ? away : here, method);
  // Without an offset the position is left alone, even if the window does not stand at x 0, y 0.
  if (OffsetPos == Vector3(0)) return;
  _tweenPos =
      &Animate<Engine::PositionTweener>(window, time, reverse ? home : place, reverse ? place : home, method);
}

void PanelZoomAnimation::Finish() {
  FinishTween(_tweenScale);
  FinishTween(_tweenPos);
}
// Leaves the window at the scale and place it has reached, whereas the slide and the fade below
// reset their tweeners first.
void PanelZoomAnimation::Stop() {
  StopTween(std::exchange(_tweenScale, nullptr));
  StopTween(std::exchange(_tweenPos, nullptr));
}

// Position

void PanelPosAnimation::Play(Object& window, float time, bool reverse) {
  Object* moved = &window;
  // Without a parameter the window itself moves. It also does so when the parameter is of another
  // type or its object has gone, but then with an error in the log.
  if (auto* target = std::any_cast<Ref<Object>>(&animParameter); target && *target) {
    moved = *target;
  } else if (animParameter.has_value()) {
    Engine::LogError(" PanelPosAnimation Target is null " + Engine::NameOf(animParameter.type()));
  }
  if (auto* rect = moved->Get<Engine::UIRect>()) {
    // Its anchors put it in its place, and would hold it there.
    if (!reverse) rect->UpdateAnchors();
    rect->updateAnchors = Engine::UIRect::AnchorUpdate::WhenEnabled;
  }
  // Both ends take the object's own z, so the slide changes only x and y.
  _startPos.z = _targetPos.z = moved->LocalPosition().z;
  // Leaving starts from where the object is now, so it does not jump to _targetPos first.
  Vector3 from = reverse ? moved->LocalPosition() : _startPos;
  _tweenPos = &Animate<Engine::PositionTweener>(*moved, time, from, reverse ? _startPos : _targetPos);
}

void PanelPosAnimation::Finish() { FinishTween(_tweenPos); }
void PanelPosAnimation::Stop() {
  if (_tweenPos) _tweenPos->ResetToBeginning();
  StopTween(std::exchange(_tweenPos, nullptr));
}

// Alpha

void PanelAlphaAnimation::Play(Object& window, float time, bool reverse) {
  _tweenAlpha = &Animate<Engine::AlphaTweener>(window, time, reverse ? 1.0f : 0.0f, reverse ? 0.0f : 1.0f);
}
void PanelAlphaAnimation::Finish() { FinishTween(_tweenAlpha); }
void PanelAlphaAnimation::Stop() {
  if (_tweenAlpha) _tweenAlpha->ResetToBeginning();
  StopTween(std::exchange(_tweenAlpha, nullptr));
}

}  // namespace HotFix_Project
