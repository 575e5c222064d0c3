/*
 * Runs a factor between 0 and 1 over time and turns it into the value of an object's property.
 * Update moves the factor by the frame's time and handles delay, loops and the end; Sample eases
 * it and hands it to OnUpdate, which writes through one of the Way types at the bottom. The
 * started flag makes the next Update take a new start time, so clearing it lets the delay run
 * again.
 */
#include "engine/kit/Tweener.h"

#include "engine/base/Clock.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"

namespace Engine {

void Tweener::Update() {
  double now = ignoreTimeScale ? Time().unscaledNow : Time().now;
  if (!started) {
    started = true;
    startTime = now + delay;
    if (delay > 0) Sample(factor, false);  // waits where it begins
  }
  // Without a delay the first Update gets past this and already moves the factor.
  if (now < startTime) return;
  float step = ignoreTimeScale ? Time().unscaledDelta : Time().delta;
  // The lower bound avoids a division by zero: with no duration, any real step carries the factor
  // far past its end.
  factor += (forward ? step : -step) / std::max(duration, 1e-6f);
  // Keeps the overshoot, so no time is lost: 1.25 goes on at 0.25, and backwards -0.25 at 0.75.
  if (style == Style::Loop && (factor > 1 || factor < 0)) factor -= std::floor(factor);
  if (style == Style::PingPong && (factor > 1 || factor < 0)) {
    // Reflects the overshoot at the end it passed: 1.25 becomes 0.75 going back, -0.25 becomes
    // 0.25 going forward.
    factor = factor > 1 ? 1 - (factor - std::floor(factor)) : -factor;
    forward = !forward;
  }
  bool isFinished = style == Style::Once && (forward ? factor >= 1 : factor <= 0);
  if (isFinished) {
    Finish();
  } else {
    Sample(factor, false);
  }
}

void Tweener::Finish() {
  factor = forward ? 1 : 0;
  Sample(factor, true);
  // Disabled before the handlers run, so one that plays the tweener again leaves it enabled.
  SetEnabled(false);
  Event<> told = onFinished;  // a handler may change them
  told();
}

void Tweener::Sample(float at, bool isFinished) {
  // Clamped before easing; what the curve makes of it goes on unclamped.
  float way = Clamp01(at);
  if (method == Method::EaseIn) way = Eased(Ease::InSine, way);
  if (method == Method::EaseOut) way = Eased(Ease::OutSine, way);
  if (method == Method::EaseInOut) way = Eased(Ease::InOutSine, way);
  OnUpdate(animationCurve.At(way), isFinished);
}

void Tweener::Play(bool newForward) {
  forward = newForward;
  // A running tweener only turns round where it is. A disabled one goes on from its present
  // factor, after its delay.
  if (IsEnabled()) return;
  started = false;
  SetEnabled(true);
}

void Tweener::ResetToBeginning() {
  started = false;
  factor = forward ? 0 : 1;
  Sample(factor, false);
}

// Resets what an earlier use may have left behind, except ignoreTimeScale, from and to.
void Tweener::Restart(float newDuration) {
  duration = newDuration;
  delay = 0;
  style = Style::Once;
  method = Method::Linear;
  animationCurve = {};
  onFinished.Clear();
  forward = true;
  started = false;
  factor = 0;
  SetEnabled(true);
  // Without a duration the end value is written here and now. No handler is told, as the list has
  // just been emptied.
  if (duration > 0) return;
  factor = 1;
  Sample(1, true);
  SetEnabled(false);
}

void Tweener::Describe(Fields& fields) {
  fields("method", method, {"Linear", "EaseIn", "EaseOut", "EaseInOut"});
  fields("style", style, {"Once", "Loop", "PingPong"});
  fields("animationCurve", animationCurve);
  fields("duration", duration);
  fields("delay", delay);
  fields("ignoreTimeScale", ignoreTimeScale);
}

namespace {

// The object's own component goes before one below it; null when there is neither.
template <class T>
T* OnOrBelow(const Object& object) {
  T* found = object.Get<T>();
  return found ? found : object.GetBelow<T>(true);
}

}  // namespace

Vector3 PositionWay::Read(const Object& object) { return object.LocalPosition(); }
void PositionWay::Write(Object& object, Vector3 to) { object.SetLocalPosition(to); }

Vector3 ScaleWay::Read(const Object& object) { return object.LocalScale(); }
void ScaleWay::Write(Object& object, Vector3 to) { object.SetLocalScale(to); }

Vector3 RotationWay::Read(const Object& object) { return object.LocalAngles(); }
void RotationWay::Write(Object& object, Vector3 to) { object.SetLocalAngles(to); }

float AlphaWay::Read(const Object& object) {
  const UIRect* rect = OnOrBelow<UIRect>(object);
  return rect ? rect->Alpha() : 1;
}
void AlphaWay::Write(Object& object, float to) {
  if (UIRect* rect = OnOrBelow<UIRect>(object)) rect->SetAlpha(to);
}

Color ColorWay::Read(const Object& object) {
  const Widget* widget = OnOrBelow<Widget>(object);
  return widget ? widget->GetColor() : Color();
}
void ColorWay::Write(Object& object, Color to) {
  if (Widget* widget = OnOrBelow<Widget>(object)) widget->SetColor(to);
}

// A progress bar counts only on the object itself and goes before a picture. Write chooses in the
// same order, so both reach the same one.
float FillWay::Read(const Object& object) {
  if (const ProgressBar* bar = object.Get<ProgressBar>()) return bar->Value();
  const PictureWidget* picture = OnOrBelow<PictureWidget>(object);
  return picture ? picture->FillAmount() : 0;
}
void FillWay::Write(Object& object, float to) {
  if (ProgressBar* bar = object.Get<ProgressBar>()) {
    bar->SetValue(to);
  } else if (PictureWidget* picture = OnOrBelow<PictureWidget>(object)) {
    picture->SetFillAmount(to);
  }
}

}  // namespace Engine
