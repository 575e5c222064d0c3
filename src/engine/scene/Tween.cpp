/*
 * Moves values along over game time. A Tween is a handle to a shared State, which holds the
 * timing, the callbacks and a Motion that turns a share of the way into a value. Each round
 * advances the active states outside sequences: Advance works out the time played, Show turns it
 * into loop and share, and callbacks follow. A sequence is a State with items in place of a
 * Motion, and it advances those items itself. Callbacks may kill or retarget the very tween that
 * calls them, so its state is looked at again before it goes on.
 */
#include "engine/scene/Tween.h"

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Owners.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr double rounding = 1e-6;  // sums of frame times miss the round figure by a little

// What a tween does. Its target is there whenever one of these is called.
class Motion {
 public:
  virtual ~Motion() = default;
  virtual void Begin() = 0;  // reads where it starts
  // The share has been through the ease curve already; a tween without duration gets 0 or 1
  // directly.
  virtual void Show(float share) = 0;
  virtual void SetSnapping() {}
  // A motion overrides the one that fits its value. Retargeting with another type, such as a float
  // for a vector tween, ends up here and throws.
  virtual void SetEnd(float) { ThrowOtherKind(); }
  virtual void SetEnd(int64_t) { ThrowOtherKind(); }
  virtual void SetEnd(Vector3) { ThrowOtherKind(); }

 private:
  [[noreturn]] static void ThrowOtherKind() {
    throw std::logic_error("The tween is of another kind of value");
  }
};

using Engine::Mix;
// A share of 1 returns the end itself, because a double cannot hold every integer above 2^53:
// 9007199254740993 would come out one lower.
int64_t Mix(int64_t from, int64_t to, float share) {
  if (share == 1) return to;
  double start = static_cast<double>(from);
  return SaturateToInt64(RoundHalfToEven(start + (static_cast<double>(to) - start) * share));
}

void Snap(float& value) { value = std::nearbyint(value); }
void Snap(Vector3& value) {
  value = {std::nearbyint(value.x), std::nearbyint(value.y), std::nearbyint(value.z)};
}
// Integers are whole already and other types have no snapping, so for them this does nothing.
template <class T>
void Snap(T&) {}

template <class T>
class ValueMotion : public Motion {
 public:
  ValueMotion(std::function<T()> read, std::function<void(T)> write, T end)
      : read(std::move(read)), write(std::move(write)), end(end) {}
  // Runs at the first step after the delay, not when the tween is made, so the way starts from
  // whatever the value is by then.
  void Begin() override { start = read(); }
  void Show(float share) override {
    T value = Mix(start, end, share);
    if (snapping) Snap(value);
    write(value);
  }
  void SetSnapping() override { snapping = true; }
  using Motion::SetEnd;
  // Overrides the base version where the base has one for T. The keyword is left out because with
  // any other T there would be nothing to override.
  void SetEnd(T newEnd) { end = newEnd; }

 private:
  std::function<T()> read;
  std::function<void(T)> write;
  T start{}, end;
  bool snapping = false;
};

class Rotation : public Motion {
 public:
  Rotation(Object& object, bool inWorld, Turn turn, Vector3 angles)
      : object(object), inWorld(inWorld), turn(turn), angles(angles) {}
  void Begin() override {
    start = inWorld ? object.Rotation() : object.LocalRotation();
    startAngles = ToEuler(start);
  }
  void Show(float share) override {
    Quaternion rotation = At(share);
    inWorld ? object.SetRotation(rotation) : object.SetLocalRotation(rotation);
  }
  using Motion::SetEnd;
  void SetEnd(Vector3 newAngles) override { angles = newAngles; }

 private:
  // Mixing the angles keeps whole turns: from 0 to 720 degrees goes round twice. The default slerp
  // takes the short way, so 0 to 270 turns 90 degrees backwards. Multiplying before the start
  // turns about the axes of the world, or of the parent for a local rotation; multiplying after it
  // turns about the object's own axes.
  Quaternion At(float share) const {
    switch (turn) {
      case Turn::Beyond360:
        return FromEuler(Mix(startAngles, angles, share));
      case Turn::AddWorld:
        return FromEuler(angles * share) * start;
      case Turn::AddLocal:
        return start * FromEuler(angles * share);
      default:
        return glm::slerp(start, FromEuler(angles), share);
    }
  }

  Object& object;
  bool inWorld;
  Turn turn;
  Vector3 angles, startAngles{0};
  Quaternion start{1, 0, 0, 0};
};

class Jump : public Motion {
 public:
  Jump(Object& object, Vector3 end, float height, int32_t jumps)
      : object(object), end(end), height(height), jumps(jumps) {}
  void Begin() override { start = object.LocalPosition(); }
  void Show(float share) override {
    // The fraction of the current jump. With 2 jumps, a share of 0.25 gives 0.5, and 4 * 0.5 * 0.5
    // = 1 is the full height. At a share of 1 the fraction is 0, so it lands on the end.
    float ofJump = share * jumps - std::floor(share * jumps);
    object.SetLocalPosition(Mix(start, end, share) + Vector3(0, height * 4 * ofJump * (1 - ofJump), 0));
  }
  using Motion::SetEnd;
  void SetEnd(Vector3 newEnd) override { end = newEnd; }

 private:
  Object& object;
  Vector3 start{0}, end;
  float height;
  int32_t jumps;
};

// Keeps the SetEnd versions of the base, as it returns to where it began; retargeting it throws.
class Punch : public Motion {
 public:
  // The number of half swings is odd, so the last one goes outward like the first: 3 swings make 5
  // halves, and anything below 1 counts as 1.
  Punch(Object& object, Vector3 by, int32_t swings, float elasticity)
      : object(object), by(by), halves(2 * std::max(swings, 1) - 1), elasticity(elasticity) {}
  void Begin() override { start = object.LocalScale(); }
  void Show(float share) override {
    // Half swings out and to the other side in turn, each weaker than the one before.
    int32_t half = std::min(static_cast<int32_t>(share * halves), halves - 1);
    // With 5 halves, a share of 0.3 is 1.5: the middle of half 1, where the sine is 1 and the
    // weight 4/5. The order of the factors matters, since (halves - half) / halves alone would be
    // an integer division.
    float strength = std::sin(glm::pi<float>() * (share * halves - half)) * (halves - half) / halves;
    if (half % 2 == 1) strength *= -elasticity;
    // The sine of a rounded pi is not quite zero, so the end puts back the exact start.
    object.SetLocalScale(share == 1 ? start : start + by * strength);
  }

 private:
  Object& object;
  Vector3 by, start{1};
  int32_t halves;
  float elasticity;
};

class Trembling : public Motion {
 public:
  // One place more than pushes: 10 pushes are 10 legs between 11 places. At least 2 places are
  // needed, or the index in Show would wrap around.
  Trembling(Object& object, Vector3 strength, int32_t pushes, float randomness, bool fadeOut)
      : object(object), strength(strength), randomness(randomness), fadeOut(fadeOut), places(pushes + 1) {}
  void Begin() override {
    start = object.LocalPosition();
    // The first and the last place are the start.
    float direction = Chance().Between(0.0f, 360.0f);
    for (size_t i = 1; i + 1 < places.size(); i++) {
      // Half a turn, give or take the randomness, so that each push goes roughly to the other side
      // of the last.
      direction += 180 + Chance().Between(-randomness, randomness);
      // With 11 places the weight falls from 10/11 at the first push to 2/11 at the last one
      // before the return.
      float weight = fadeOut ? 1 - static_cast<float>(i) / places.size() : 1;
      // Depth goes along with the height, so that a strength in z alone shakes as well.
      float angle = glm::radians(direction);
      places[i] = strength * Vector3(std::cos(angle), std::sin(angle), std::sin(angle)) * weight;
    }
  }
  void Show(float share) override {
    float at = share * (places.size() - 1);
    // A share of 0.25 over 10 legs is 2.5, halfway between places 2 and 3. At a share of 1 the
    // limit picks the last leg at its full length, not one past the end.
    size_t before = std::min(static_cast<size_t>(at), places.size() - 2);
    object.SetLocalPosition(start + Mix(places[before], places[before + 1], at - before));
  }

 private:
  Object& object;
  Vector3 strength, start{0};
  float randomness;
  bool fadeOut;
  std::vector<Vector3> places;
};

}  // namespace

struct Tween::State {
  struct Item {
    double at;
    std::shared_ptr<State> tween;
  };

  std::unique_ptr<Motion> motion;  // none in a pause or a sequence
  std::vector<Item> items;         // of a sequence, in the order of their times
  Ref<Referable> target, owner;
  Curve ease = Ease::OutQuad;
  double delay = 0;
  double duration = 0;  // of one loop
  int32_t loops = 1;
  Loops loopKind = Loops::Restart;
  Callback<> onStart, onUpdate, onLoop, onComplete;

  double time = 0;    // since it was made, pauses left out
  double seenAt = 0;  // on the clock
  bool active = true;
  bool paused = false;
  bool inSequence = false;
  // Differs from begun: a rewind clears begun, so that onStart comes again, but the start that was
  // read stays.
  bool knowsStart = false;
  bool begun = false;
  // Played to its end. Outside a sequence active goes as well; inside one it stays, so that the
  // next loop can play the item again.
  bool over = false;
  int64_t loopsDone = 0;
  int64_t shownLoop = 0;
  int32_t course = 0;  // counts retargetings

  double Length() const { return duration * loops; }

  // A sequence is lost when it has items with something to move and each of them is lost or
  // killed. Pauses and calls do not count: with two moves and a pause, it goes on while one move
  // lives, and a sequence of calls alone is not lost through its items.
  bool IsLost() const {
    if (target.IsLost() || owner.IsLost()) return true;
    bool anyLost = false;
    for (const Item& item : items) {
      if (!item.tween->motion && item.tween->items.empty()) continue;
      if (item.tween->active && !item.tween->IsLost()) return false;
      anyLost = true;
    }
    return anyLost;
  }

  // Runs a callback and says whether the tween goes on as before.
  bool Call(const Callback<>& callback) {
    if (!callback) return true;
    int32_t before = course;
    // A copy runs, because the callback may put another one in its own place.
    Guarded("A tween", Callback<>(callback));
    return active && course == before && !IsLost();
  }

  // The value at a time after the delay; calls nothing.
  void Show(double played) {
    // With a duration of 1 and 3 loops, 2.5 is loop 2 at 0.5. The small addition lets a frame that
    // falls just short of a boundary count as having reached it.
    int64_t loop = duration > 0 ? static_cast<int64_t>((played + rounding) / duration) : 0;
    // At the very end, 3.0 would be loop 3 at 0; held to loop 2, it is 1.0 into that loop and
    // shows the end, not the start.
    if (loops >= 0) loop = std::min<int64_t>(loop, loops - 1);
    double inLoop = std::clamp(played - loop * duration, 0.0, duration);
    bool back = loopKind == Loops::BackAndForth && loop % 2 == 1;
    if (back) inLoop = duration - inLoop;
    if (motion) motion->Show(duration > 0 ? ease.At(static_cast<float>(inLoop / duration)) : back ? 0 : 1);
    for (size_t i = items.size(); i-- > 0;) {
      State& tween = *items[i].tween;
      // An item that has not begun yet has read no start, so there is nothing to show for it.
      if (tween.knowsStart && tween.active && !tween.IsLost())
        tween.Show(std::clamp(inLoop - items[i].at - tween.delay, 0.0, tween.Length()));
    }
  }

  // Goes on to a time that counts from the beginning of the delay.
  void Advance(double to) {
    // Still in the delay. Items of a sequence whose turn has not come arrive here with a negative
    // time and leave the same way.
    if (!active || over || to - delay < -rounding) return;
    if (IsLost()) {
      active = false;
      return;
    }
    if (!begun) {
      begun = true;
      // An item played again in a later loop keeps its first start, so each loop covers the same
      // way.
      if (motion && !knowsStart) motion->Begin();
      knowsStart = true;
      if (!Call(onStart)) return;
    }
    double played = std::max(to - delay, 0.0);
    // With a duration of 0.5, 1.7 played means 3 loops are over. Without a duration, each call
    // finishes one loop, which also spares the division by zero.
    int64_t loopsOver = duration > 0 ? static_cast<int64_t>((played + rounding) / duration) : loopsDone + 1;
    if (loops >= 0 && loopsOver >= loops) {
      loopsOver = loops;
      // Drops whatever the frame ran past the end, so the last value shown is that of the end.
      played = Length();
    }
    // Read after onStart, which may have retargeted the tween. Callbacks of the items below may do
    // so too, and then the rest of this step belongs to the old course.
    int32_t before = course;
    items.empty() ? Show(played) : PlayItems(played, loopsOver);
    if (!active || course != before || !Call(onUpdate)) return;
    // One long frame can finish several loops; onLoop comes once for each.
    while (loopsDone < loopsOver) {
      loopsDone++;
      if (!Call(onLoop)) return;
    }
    // Endless tweens have -1 here, which loopsDone never equals.
    if (loopsDone != loops) return;
    // Set before the callback, so that in onComplete the tween already reads as finished.
    over = true;
    active = inSequence;
    Guarded("A tween", Callback<>(onComplete));
  }

  // Plays each unfinished loop up to the present, so that items skipped by a long frame still
  // reach their ends and make their calls. With a duration of 2 and 5 played from the beginning,
  // loops 0 and 1 run to 2 and loop 2 runs to 1.
  void PlayItems(double played, int64_t loopsOver) {
    for (int64_t loop = loopsDone; loop != loops && active; loop++) {
      bool whole = loop < loopsOver;
      double inLoop = whole ? duration : played - loop * duration;
      bool back = loopKind == Loops::BackAndForth && loop % 2 == 1;
      // A new loop forwards puts the items back first. A loop backwards only shows values, so the
      // callbacks of the items stay silent in it.
      if (std::exchange(shownLoop, loop) != loop && !back) Rewind();
      if (back) {
        Show(loop * duration + inLoop);
      } else {
        for (size_t i = 0; i < items.size() && active; i++) items[i].tween->Advance(inLoop - items[i].at);
      }
      // Without a duration one loop per call is enough; the next one would be played too early.
      if (!whole || duration <= 0) return;
    }
  }

  // Goes from last to first, like undoing: where several items change the same value, the start of
  // the first one is written last and stands.
  void Rewind() {
    for (size_t i = items.size(); i-- > 0;) {
      State& tween = *items[i].tween;
      if (tween.knowsStart && tween.active && !tween.IsLost()) tween.Show(0);
      tween.Rewind();
      tween.begun = tween.over = false;
      tween.loopsDone = tween.shownLoop = 0;
    }
  }

  // Before the tween has begun only the end and the duration change, and the delay runs on.
  // Afterwards the time goes back to the end of the delay, so it moves on at once, without onStart
  // coming again. It starts from the present value or, without fromCurrent, from the old start.
  template <class T>
  void Retarget(T end, float seconds, bool fromCurrent) {
    if (!motion || !active || over || IsLost()) return;
    // Comes first, because it throws on the wrong kind of value, and then nothing has been
    // changed.
    motion->SetEnd(end);
    duration = std::max(seconds, 0.0f);
    course++;
    if (!begun) return;
    if (fromCurrent) motion->Begin();
    time = delay;
    loopsDone = 0;
  }

  void Complete() {
    // An endless tween stops at the end of the loop it is in: with 3 loops done, it gets 4 in all.
    if (loops < 0) loops = static_cast<int32_t>(loopsDone + 1);
    Advance(delay + Length());
    // Needed even after Advance, which leaves early when a callback retargets the tween.
    active = false;
  }

  // Inside a sequence the others go on.
  void Kill(const Owners& owners, bool complete) {
    if (owners.contains(target) || owners.contains(owner)) {
      if (complete && active && !over) Complete();
      active = false;
    }
    // Runs even when the sequence itself does not match, since an item may have a target of its
    // own among the owners.
    for (size_t i = 0; i < items.size(); i++) items[i].tween->Kill(owners, complete);
  }
};

class Tweens {
 public:
  Tweens() { Loop().Add(Stage::Tweens, {this, &Tweens::RunFrame}); }
  ~Tweens() {
    // Handles share the states and may live on; this way they read as inactive.
    for (const auto& tween : all) tween->active = false;
  }

  static Tween Make(const Referable* target, float seconds, std::unique_ptr<Motion> motion);

  void Start(Tween& tween) {
    tween.state = all.emplace_back(std::make_shared<Tween::State>());
    // The first round then counts only the time since the tween was made.
    tween.state->seenAt = Time().now;
  }

  void Kill(const Owners& owners, bool complete) {
    for (size_t i = 0; i < all.size(); i++) {
      // Completing runs callbacks that may make new tweens and grow the vector, so this holds its
      // own pointer and the loop goes by index.
      std::shared_ptr<Tween::State> tween = all[i];
      // Items are reached through their sequence instead.
      if (!tween->inSequence) tween->Kill(owners, complete);
    }
  }

 private:
  void RunFrame() {
    // Tweens made by callbacks during the round wait for the next one.
    size_t count = all.size();
    for (size_t i = 0; i < count; i++) {
      std::shared_ptr<Tween::State> tween = all[i];
      if (!tween->active || tween->inSequence) continue;
      // The clock is taken even while paused, so a pause is not made up later: paused at 3 for
      // five seconds, the tween goes on from 3.
      double passed = Time().now - std::exchange(tween->seenAt, Time().now);
      if (tween->paused) continue;
      tween->time += passed;
      // A read or write function that throws ends its own tween, and the others go on.
      try {
        tween->Advance(tween->time);
      } catch (...) {
        LogCallbackException("A tween");
        tween->active = false;
      }
    }
    // Items of a sequence leave the list here; from then on the sequence holds them.
    std::erase_if(all, [](const auto& tween) { return !tween->active || tween->inSequence; });
  }

  std::vector<std::shared_ptr<Tween::State>> all;  // in the order in which they were made
};

namespace {

constinit Global<Tweens> tweens;

template <class T>
Tween MakeValueTween(const Referable* owner, std::function<T()> read, std::function<void(T)> write, T to,
                     float seconds) {
  return Tweens::Make(owner, seconds,
                      std::make_unique<ValueMotion<T>>(std::move(read), std::move(write), to));
}

}  // namespace

// A negative length counts as 0, which ends at the first step. Without a motion this makes a pause
// or a call.
Tween Tweens::Make(const Referable* target, float seconds, std::unique_ptr<Motion> motion) {
  Tween tween;
  tweens->Start(tween);
  tween.state->target = target;
  tween.state->duration = std::max(seconds, 0.0f);
  tween.state->motion = std::move(motion);
  return tween;
}

bool Tween::IsActive() const { return state && state->active && !state->over && !state->IsLost(); }

void Tween::Kill(bool complete) {
  if (!IsActive()) return;
  if (complete) state->Complete();
  state->active = false;
}

void Tween::SetPaused(bool paused) {
  if (state) state->paused = paused;
}

Tween& Tween::SetDelay(float seconds) {
  state->delay = seconds;
  return *this;
}
Tween& Tween::SetEase(Curve ease) {
  state->ease = std::move(ease);
  return *this;
}
Tween& Tween::SetLoops(int32_t count, Loops kind) {
  // Any negative count means endless and is kept as -1; 0 becomes 1.
  state->loops = count < 0 ? -1 : std::max(count, 1);
  state->loopKind = kind;
  return *this;
}
Tween& Tween::SetSnapping() {
  // Needs a motion, which a sequence and a pause do not have.
  state->motion->SetSnapping();
  return *this;
}
Tween& Tween::SetOwner(const Referable* owner) {
  // Comes on top of the target: the tween ends with whichever of the two goes first.
  state->owner = owner;
  return *this;
}
Tween& Tween::OnStart(Callback<> call) {
  state->onStart = std::move(call);
  return *this;
}
Tween& Tween::OnUpdate(Callback<> call) {
  state->onUpdate = std::move(call);
  return *this;
}
Tween& Tween::OnLoop(Callback<> call) {
  state->onLoop = std::move(call);
  return *this;
}
Tween& Tween::OnComplete(Callback<> call) {
  state->onComplete = std::move(call);
  return *this;
}

void Tween::Retarget(float end, float seconds, bool fromCurrent) {
  if (state) state->Retarget(end, seconds, fromCurrent);
}
void Tween::Retarget(int64_t end, float seconds, bool fromCurrent) {
  if (state) state->Retarget(end, seconds, fromCurrent);
}
void Tween::Retarget(Vector3 end, float seconds, bool fromCurrent) {
  if (state) state->Retarget(end, seconds, fromCurrent);
}

Sequence::Sequence(const Referable* owner) {
  tweens->Start(*this);
  state->owner = owner;
}
Sequence& Sequence::Append(const Tween& tween) { return Insert(static_cast<float>(state->duration), tween); }
Sequence& Sequence::AppendPause(float seconds) { return Append(Tweens::Make(nullptr, seconds, nullptr)); }
Sequence& Sequence::AppendCall(Callback<> call) {
  return InsertCall(static_cast<float>(state->duration), std::move(call));
}
Sequence& Sequence::Insert(float time, const Tween& tween) {
  State& added = *tween.state;
  // Its length would have no end, and the sequence needs one to know its own duration.
  if (added.loops < 0) throw std::logic_error("An endless tween cannot be a part of a sequence");
  if (added.inSequence) throw std::logic_error("A tween cannot be a part of two sequences");
  added.inSequence = true;
  // Goes behind items of the same time, so those run in the order in which they were added.
  auto after = std::find_if(state->items.begin(), state->items.end(),
                            [=](const State::Item& item) { return item.at > time; });
  state->items.insert(after, {time, tween.state});
  // Delay, length and loops are read here once, so they must be set before the tween is added. At
  // time 1, a delay of 0.5 and 2 loops of 1 second end at 3.5.
  state->duration = std::max(state->duration, time + added.delay + added.Length());
  return *this;
}
Sequence& Sequence::InsertCall(float time, Callback<> call) {
  // A tween of no length and no motion, whose completion makes the call.
  return Insert(time, Tweens::Make(nullptr, 0, nullptr).OnComplete(std::move(call)));
}

Tween MoveLocal(Object& object, Vector3 to, float seconds) {
  return TweenVector(
      &object, [&object] { return object.LocalPosition(); },
      [&object](Vector3 position) { object.SetLocalPosition(position); }, to, seconds);
}

Tween MoveLocal(Object& object, Axis axis, float to, float seconds) {
  int32_t i = static_cast<int32_t>(axis);
  return TweenFloat(
      &object, [&object, i] { return object.LocalPosition()[i]; },
      [&object, i](float value) {
        // Reads the whole position afresh at each step and changes one axis, so tweens on other
        // axes can run at the same time.
        Vector3 position = object.LocalPosition();
        position[i] = value;
        object.SetLocalPosition(position);
      },
      to, seconds);
}

Tween Move(Object& object, Vector3 to, float seconds) {
  return TweenVector(
      &object, [&object] { return object.Position(); },
      [&object](Vector3 position) { object.SetPosition(position); }, to, seconds);
}

Tween Move(Object& object, Axis axis, float to, float seconds) {
  int32_t i = static_cast<int32_t>(axis);
  return TweenFloat(
      &object, [&object, i] { return object.Position()[i]; },
      [&object, i](float value) {
        // As in MoveLocal: the other two axes stay as they are at this moment, not as they were at
        // the start.
        Vector3 position = object.Position();
        position[i] = value;
        object.SetPosition(position);
      },
      to, seconds);
}

Tween ScaleTo(Object& object, Vector3 to, float seconds) {
  return TweenVector(
      &object, [&object] { return object.LocalScale(); },
      [&object](Vector3 scale) { object.SetLocalScale(scale); }, to, seconds);
}

Tween RotateLocal(Object& object, Vector3 angles, float seconds, Turn turn) {
  return Tweens::Make(&object, seconds, std::make_unique<Rotation>(object, false, turn, angles));
}
Tween Rotate(Object& object, Vector3 angles, float seconds, Turn turn) {
  return Tweens::Make(&object, seconds, std::make_unique<Rotation>(object, true, turn, angles));
}

// The arcs and swings of these have their own pace.
Tween JumpLocal(Object& object, Vector3 to, float height, int32_t jumps, float seconds) {
  auto jump = std::make_unique<Jump>(object, to, height, std::max(jumps, 1));
  return Tweens::Make(&object, seconds, std::move(jump)).SetEase(Ease::Linear);
}
Tween PunchScale(Object& object, Vector3 by, float seconds, int32_t swings, float elasticity) {
  auto punch = std::make_unique<Punch>(object, by, swings, elasticity);
  return Tweens::Make(&object, seconds, std::move(punch)).SetEase(Ease::Linear);
}
Tween Shake(Object& object, Vector3 strength, float seconds, int32_t vibrato, float randomness,
            bool fadeOut) {
  // A vibrato of 10 over 0.5 seconds makes 5 pushes. At least 2 are needed for one place between
  // the first and the last, which are both the start.
  int32_t pushes = std::max(SaturateToInt32(vibrato * seconds), 2);
  auto trembling = std::make_unique<Trembling>(object, strength, pushes, randomness, fadeOut);
  return Tweens::Make(&object, seconds, std::move(trembling)).SetEase(Ease::Linear);
}

Tween TweenFloat(const Referable* owner, std::function<float()> read, std::function<void(float)> write,
                 float to, float seconds) {
  return MakeValueTween(owner, std::move(read), std::move(write), to, seconds);
}
Tween TweenInt64(const Referable* owner, std::function<int64_t()> read, std::function<void(int64_t)> write,
                 int64_t to, float seconds) {
  return MakeValueTween(owner, std::move(read), std::move(write), to, seconds);
}
Tween TweenVector(const Referable* owner, std::function<Vector3()> read, std::function<void(Vector3)> write,
                  Vector3 to, float seconds) {
  return MakeValueTween(owner, std::move(read), std::move(write), to, seconds);
}
Tween TweenColor(const Referable* owner, std::function<Color()> read, std::function<void(Color)> write,
                 Color to, float seconds) {
  return MakeValueTween(owner, std::move(read), std::move(write), to, seconds);
}

void KillTweens(const Referable* target, bool complete) {
  // None is ignored here, because a set with a null pointer in it could match tweens that have no
  // target or no owner.
  if (target) KillTweens(Owners{target}, complete);
}
void KillTweens(const Owners& owners, bool complete) {
  if (tweens.Exists()) tweens->Kill(owners, complete);
}

}  // namespace Engine
