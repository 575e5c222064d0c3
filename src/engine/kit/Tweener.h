// Moves one property of an object between two values. While it is enabled it runs; at the end it disables
// itself. An object has at most one of each kind: Begin takes a running one over, from where it is.
//
//   AlphaTweener::Begin(window, 0.3f, 0).onFinished.Add({this, &Window::OnGone});
#pragma once

#include "engine/base/Event.h"
#include "engine/kit/Widget.h"
#include "engine/scene/Curve.h"

namespace Engine {

class Tweener : public Component {
 public:
  enum class Method : int32_t { Linear, EaseIn, EaseOut, EaseInOut };
  enum class Style : int32_t { Once, Loop, PingPong };
  enum class Direction : int32_t { Reverse = -1, Toggle = 0, Forward = 1 };

  Method method = Method::Linear;
  Style style = Style::Once;
  Curve animationCurve;  // bends the way further
  float duration = 1, delay = 0;
  bool ignoreTimeScale = false;
  Event<> onFinished;

  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Play(bool forward);
  void Toggle();
  // Back to the start of the way that it plays.
  void ResetToBeginning();
  void Finish();  // at once, callbacks included
  void Sample(float factor, bool isFinished);
  float TweenFactor() const { return factor; }
  void SetTweenFactor(float value) { factor = Clamp01(value); }
  Direction GetDirection() const { return forward ? Direction::Forward : Direction::Reverse; }

  virtual void SetStartToCurrentValue() = 0;
  virtual void SetEndToCurrentValue() = 0;

  void Describe(Fields& fields) override;
  void Update() override;
  void OnDisable() override { started = false; }

 protected:
  virtual void OnUpdate(float factor, bool isFinished) = 0;
  // Plays forward from the start; whom it was to tell of its end is forgotten. Without a duration it is at
  // its end at once.
  void Restart(float duration);

 private:
  bool started = false, forward = true;
  double startTime = 0;
  float factor = 0;
};

// How a kind of tweener reads and writes what it moves.
template <class Way>
class PropertyTweener : public Tweener {
 public:
  using Value = typename Way::Value;
  Value from{}, to{};

  static PropertyTweener& Begin(Object& object, float duration, Value target) {
    PropertyTweener& tweener = object.GetOrAdd<PropertyTweener>();
    tweener.from = tweener.GetValue();
    tweener.to = target;
    tweener.Restart(duration);
    return tweener;
  }
  Value GetValue() const { return Way::Read(object); }
  void SetValue(Value value) { Way::Write(object, value); }
  void SetStartToCurrentValue() override { from = GetValue(); }
  void SetEndToCurrentValue() override { to = GetValue(); }
  void Describe(Fields& fields) override {
    Tweener::Describe(fields);
    fields("from", from);
    fields("to", to);
  }

 protected:
  void OnUpdate(float factor, bool) override { SetValue(Mix(from, to, factor)); }
};

template <class T>
struct TweenedValue {
  using Value = T;
};
#define TWEENER(name, T)                     \
  struct name##Way : TweenedValue<T> {       \
    static T Read(const Object& object);     \
    static void Write(Object& object, T to); \
  };                                         \
  using name##Tweener = PropertyTweener<name##Way>;
TWEENER(Position, Vector3)  // local
TWEENER(Scale, Vector3)     // local
TWEENER(Rotation, Vector3)  // local, as angles: 0 to 720 turns twice
TWEENER(Alpha, float)       // of the rect on the object, or the first one below it
TWEENER(Color, Color)       // of the widget, likewise
TWEENER(Fill, float)        // of a filled picture, or a progress bar
#undef TWEENER

}  // namespace Engine
