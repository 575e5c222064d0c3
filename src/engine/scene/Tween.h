// A value on its way to another one: a place, a size, a number on a label.
//
//   MoveLocal(window, {0, 10, 0}, 0.5f).SetEase(Ease::OutBack).OnComplete({this, &Panel::Shown});
//   tween = ScaleTo(icon, 0.8f, 0.1f).SetLoops(2, Loops::BackAndForth);
//   tween.Kill();
//
// A tween reads its start value when it begins, after its delay. It ends silently when its target or owner is
// destroyed. Several may run on one target: the one made last has the last word in each frame. All times are
// seconds of game time; the step of a frame comes after all updates, routines and animators.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Curve.h"

namespace Engine {

class Object;

enum class Loops : int32_t { Restart, BackAndForth };
enum class Axis : int32_t { X, Y, Z };

// Names a tween, running or over; letting go of it leaves the tween running.
class Tween {
 public:
  bool IsActive() const;  // waiting, running or paused
  // Leaves the value where it is and calls nothing; or, when asked, jumps to the end and completes.
  // Harmless when the tween is over.
  void Kill(bool complete = false);
  void SetPaused(bool paused);

  // Set these where the tween is made.
  Tween& SetDelay(float seconds);
  Tween& SetEase(Curve ease);                                   // else Ease::OutQuad
  Tween& SetLoops(int32_t count, Loops kind = Loops::Restart);  // endless when negative
  Tween& SetSnapping();                                         // to whole numbers
  Tween& SetOwner(const Referable* owner);                      // whose end ends it, besides the target's

  Tween& OnStart(Callback<> call);     // when the delay is over
  Tween& OnUpdate(Callback<> call);    // after each step
  Tween& OnLoop(Callback<> call);      // at the end of each loop, the last one too
  Tween& OnComplete(Callback<> call);  // at the end; not when it is killed

  // Goes on to another end in a new time that counts from now, from where the value is or from where it
  // once started.
  void Retarget(float end, float seconds, bool fromCurrent = false);
  void Retarget(int64_t end, float seconds, bool fromCurrent = false);
  void Retarget(Vector3 end, float seconds, bool fromCurrent = false);

 protected:
  friend class Tweens;
  friend class Sequence;
  struct State;
  std::shared_ptr<State> state;
};

// Tweens that follow on one another or run side by side, played as one. What is added runs no more by itself.
class Sequence : public Tween {
 public:
  explicit Sequence(const Referable* owner);

  Sequence& Append(const Tween& tween);
  Sequence& AppendPause(float seconds);
  Sequence& AppendCall(Callback<> call);
  // At a time from the start of the sequence, whatever else goes on then.
  Sequence& Insert(float time, const Tween& tween);
  Sequence& InsertCall(float time, Callback<> call);
};

// Of an object.
Tween MoveLocal(Object& object, Vector3 to, float seconds);
Tween MoveLocal(Object& object, Axis axis, float to, float seconds);
Tween Move(Object& object, Vector3 to, float seconds);
Tween Move(Object& object, Axis axis, float to, float seconds);
Tween ScaleTo(Object& object, Vector3 to, float seconds);
inline Tween ScaleTo(Object& object, float to, float seconds) {
  return ScaleTo(object, Vector3(to), seconds);
}

enum class Turn : int32_t {
  Shortest,   // to these angles, the short way round
  Beyond360,  // to these angles, however many turns they are
  AddWorld,   // by these angles, about the axes of the world (or parent)
  AddLocal    // by these angles, about the object's own axes
};
Tween RotateLocal(Object& object, Vector3 angles, float seconds, Turn turn = Turn::Shortest);
Tween Rotate(Object& object, Vector3 angles, float seconds, Turn turn = Turn::Shortest);

// In arcs of this height, each landing nearer to the end.
Tween JumpLocal(Object& object, Vector3 to, float height, int32_t jumps, float seconds);
// Out by this much and back, so many times; elasticity (0 to 1) lets it swing to the other side in between.
Tween PunchScale(Object& object, Vector3 by, float seconds, int32_t swings = 1, float elasticity = 0);
// Trembles about its place, `vibrato` times in a second. Each push goes against the one before, turned by up
// to `randomness` degrees.
Tween Shake(Object& object, Vector3 strength, float seconds, int32_t vibrato = 10, float randomness = 90,
            bool fadeOut = true);

// Of anything that can be read and written. The owner may be none.
Tween TweenFloat(const Referable* owner, std::function<float()> read, std::function<void(float)> write,
                 float to, float seconds);
Tween TweenInt64(const Referable* owner, std::function<int64_t()> read, std::function<void(int64_t)> write,
                 int64_t to, float seconds);
Tween TweenVector(const Referable* owner, std::function<Vector3()> read, std::function<void(Vector3)> write,
                  Vector3 to, float seconds);
Tween TweenColor(const Referable* owner, std::function<Color()> read, std::function<void(Color)> write,
                 Color to, float seconds);

// All that have it as their target or owner, inside sequences too.
void KillTweens(const Referable* target, bool complete = false);

}  // namespace Engine
