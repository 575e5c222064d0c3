/*
 * Runs tweens and sequences frame by frame on a manual clock and compares the moved values with
 * ones worked out by hand. With a linear ease a share of the time is the same share of the way,
 * which many of the midway numbers rest on. Durations are multiples of the frame's tenth of a
 * second, so that ends fall on a frame. Callbacks write to the story, which Told() reads and
 * empties.
 */
#include "engine/scene/Tween.h"

#include "engine/base/Random.h"
#include "tests/engine/scene/Timing.h"

using namespace Engine;

namespace {

class Tweens : public Timing {
 protected:
  Callback<> Tell(std::string what) {
    return [this, what] { story += what; };
  }
  float X() const { return object.LocalPosition().x; }
  void ExpectPosition(Vector3 expected) const {
    EXPECT_NEAR(glm::distance(object.LocalPosition(), expected), 0, 1e-3)
        << object.LocalPosition().x << " " << object.LocalPosition().y << " " << object.LocalPosition().z;
  }

  Object& object = Object::Create();
};

}  // namespace

TEST_F(Tweens, GoFromWhereTheValueIsWhenTheDelayIsOver) {
  Tween tween = MoveLocal(object, {10, 0, 0}, 1)
                    .SetDelay(0.5)
                    .SetEase(Ease::Linear)
                    .OnStart(Tell("start "))
                    .OnComplete(Tell("complete"));
  Pass(0.3);
  // Moved during the delay, so the way begins at 2 and not at 0: halfway to 10 is 6.
  object.SetLocalPosition({2, 0, 0});
  Pass(0.2);
  EXPECT_EQ(Told(), "start ");
  Pass(0.5);
  EXPECT_NEAR(X(), 6, 1e-3);
  Pass(0.4);
  EXPECT_TRUE(tween.IsActive());
  Pass(0.1);
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(Told(), "complete");
  EXPECT_FALSE(tween.IsActive());
  // Completing a tween that is already over must not tell of its end a second time.
  tween.Kill(true);
  EXPECT_EQ(Told(), "");
}

TEST_F(Tweens, EndSilentlyOrCompleteWhenAsked) {
  Tween killed = MoveLocal(object, {10, 0, 0}, 1).SetEase(Ease::Linear).OnComplete(Tell("never"));
  Pass(0.5);
  killed.Kill();
  Pass(1);
  EXPECT_NEAR(X(), 5, 1e-3);
  // Completing skips the rest of the delay and puts x at its end, 10; the endless scale below ends
  // at 2 likewise.
  MoveLocal(object, {10, 0, 0}, 1).SetDelay(3).OnComplete(Tell("a"));
  ScaleTo(object, 2, 1).SetLoops(-1).OnComplete(Tell("b"));
  Object& other = Object::Create();
  Tween untouched = ScaleTo(other, 2, 1);
  KillTweens(&object, true);
  EXPECT_EQ(Told(), "ab");
  EXPECT_EQ(X(), 10);
  EXPECT_EQ(object.LocalScale(), Vector3(2));
  EXPECT_TRUE(untouched.IsActive());

  MoveLocal(other, {1, 0, 0}, 1).OnComplete(Tell("never"));
  Object& owner = Object::Create();
  // Moves one object and is owned by another; the end of the owner is enough to end it.
  Tween owned = ScaleTo(object, 1, 1).SetOwner(&owner);
  DestroyNow(&other);
  DestroyNow(&owner);
  EXPECT_FALSE(untouched.IsActive());
  EXPECT_FALSE(owned.IsActive());
  Pass(2);
  EXPECT_EQ(Told(), "");
}

TEST_F(Tweens, TheLaterOneHasTheLastWord) {
  // The second writes the whole position after the first, and the third then writes z alone, which
  // leaves (0, 5, 7).
  MoveLocal(object, {10, 0, 0}, 0.5f);
  MoveLocal(object, {0, 5, 0}, 0.5f);
  MoveLocal(object, Axis::Z, 7, 0.5f);
  Pass(0.5);
  ExpectPosition({0, 5, 7});
}

TEST_F(Tweens, Loop) {
  MoveLocal(object, {10, 0, 0}, 0.2f)
      .SetEase(Ease::Linear)
      .SetLoops(2, Loops::BackAndForth)
      .OnLoop(Tell("loop "))
      .OnComplete(Tell("complete"));
  std::vector<float> places;
  for (int i = 0; i < 4; i++) {
    Step();
    places.push_back(std::round(X()));
  }
  // A loop of 0.2 is two frames: there by 5 and 10, back by 5 and 0. The last loop is told as
  // well, before the completion.
  EXPECT_EQ(places, (std::vector<float>{5, 10, 5, 0}));
  EXPECT_EQ(Told(), "loop loop complete");

  // When no kind of loop is given, a round begins at the start again: 0.8 is two rounds of 0.3 and
  // 0.2 of the third, so x is two thirds of 10.
  Tween endless = MoveLocal(object, {10, 0, 0}, 0.3f).SetEase(Ease::Linear).SetLoops(-1).OnLoop(Tell("x"));
  Pass(0.8);
  EXPECT_NEAR(X(), 20.0f / 3, 1e-2);
  EXPECT_EQ(Told(), "xx");
  EXPECT_TRUE(endless.IsActive());
}

TEST_F(Tweens, PassThroughAllThatLiesBetween) {
  float share = 1;
  Color color;
  TweenFloat(nullptr, [&] { return share; }, [&](float value) { share = value; }, 0, 1).SetEase(Ease::Linear);
  TweenColor(
      nullptr, [&] { return color; }, [&](Color value) { color = value; }, {0, 0, 0, 0}, 1)
      .SetEase(Ease::Linear);
  Pass(0.3);
  EXPECT_NEAR(share, 0.7f, 1e-4);
  EXPECT_NEAR(color.a, 0.7f, 1e-4);
}

TEST_F(Tweens, GoOnToAnotherEnd) {
  int64_t shown = 0;
  Tween count = TweenInt64(nullptr, [&] { return shown; }, [&](int64_t value) { shown = value; }, 100, 1);
  count.SetEase(Ease::Linear);
  Pass(0.5);
  EXPECT_EQ(shown, 50);
  // This end is 2 to the power of 53 plus 1, which a double cannot hold, so the exact comparison
  // below fails if the last value passes through one.
  count.Retarget(int64_t{9'007'199'254'740'993}, 2);
  Pass(1);
  EXPECT_NEAR(shown, 4.5e15, 1e13);
  Pass(1);
  EXPECT_EQ(shown, 9'007'199'254'740'993);

  // Follows a target that moves while the tween runs.
  Tween chase = MoveLocal(object, {10, 0, 0}, 1).SetEase(Ease::Linear).OnComplete(Tell("there"));
  Pass(0.5);
  // Goes on from (5, 0, 0), where the object is now. After 0.3 of the new 0.5 seconds y is 0.6 of
  // 10; from the old start x would be 3 and not 5.
  chase.Retarget(Vector3(5, 10, 0), 0.5f, true);
  Pass(0.3);
  ExpectPosition({5, 6, 0});
  Pass(0.2);
  EXPECT_EQ(Told(), "there");
}

TEST_F(Tweens, SequencesKeepTheirTimetable) {
  Object& list = Object::Create();
  Sequence sequence(&object);
  // The scale runs from 0 to 0.5 and the pause to 0.7, where the call is made and the move along x
  // begins, which ends at 1.0. Insert places its part at 0.6 without shifting the others, and that
  // one keeps the sequence going until 1.3.
  sequence.Append(ScaleTo(object, 2, 0.5f).SetEase(Ease::Linear))
      .AppendPause(0.2f)
      .AppendCall(Tell("slide "))
      .Append(MoveLocal(object, Axis::X, -425, 0.3f).OnStart(Tell("start ")))
      .Insert(0.6f, MoveLocal(list, Axis::Y, -40, 0.7f).SetEase(Ease::Linear))
      .OnComplete(Tell("complete"));
  Pass(0.6);
  EXPECT_EQ(object.LocalScale(), Vector3(2));
  EXPECT_EQ(list.LocalPosition().y, 0);
  EXPECT_EQ(Told(), "");
  Pass(0.1);
  EXPECT_EQ(Told(), "slide start ");
  Pass(0.5);
  EXPECT_EQ(X(), -425);
  EXPECT_TRUE(sequence.IsActive());
  Pass(0.1);
  EXPECT_EQ(Told(), "complete");
  EXPECT_EQ(list.LocalPosition().y, -40);
}

TEST_F(Tweens, SequencesLoopFromTheirStart) {
  Sequence pulse(nullptr);
  // A round takes 0.4: up to 3 at 0.2, through 2 at 0.3, back to 1 at 0.4, where the beat is told.
  pulse.Append(ScaleTo(object, 3, 0.2f).SetEase(Ease::Linear))
      .Append(ScaleTo(object, 1, 0.2f).SetEase(Ease::Linear))
      .AppendCall(Tell("beat "))
      .SetLoops(-1);
  for (int i = 0; i < 3; i++) {
    Pass(0.2);
    EXPECT_NEAR(object.LocalScale().x, 3, 1e-3);
    Pass(0.1);
    EXPECT_NEAR(object.LocalScale().x, 2, 1e-3);
    Pass(0.1);
    EXPECT_NEAR(object.LocalScale().x, 1, 1e-3);
    EXPECT_EQ(Told(), "beat ");
  }
  // Only what it moves tells that an endless sequence without an owner is over.
  DestroyNow(&object);
  Pass(1);
  EXPECT_FALSE(pulse.IsActive());
  EXPECT_EQ(Told(), "");
}

TEST_F(Tweens, Turn) {
  auto angleAfterHalf = [&](Vector3 from, Vector3 angles, Turn turn) {
    object.SetLocalAngles(from);
    RotateLocal(object, angles, 1, turn).SetEase(Ease::Linear);
    Pass(0.5);
    Vector3 half = object.LocalAngles();
    // The second half runs too, so that the turn is over before the next case sets its angles.
    Pass(0.5);
    return half;
  };
  // Compares numbers and not directions, so the expected angles must be in the form that
  // LocalAngles gives: 340, not -20.
  auto near = [](Vector3 a, Vector3 b) { return glm::distance(a, b) < 0.1f; };
  // From 350 to 30 is 40 degrees by way of 0, so half is 10. In the next case -540 keeps its extra
  // turn: half is -270, the same as 90. In the last, half of the added 20 leads from 330 to 340.
  EXPECT_TRUE(near(angleAfterHalf({0, 0, 350}, {0, 0, 30}, Turn::Shortest), {0, 0, 10}));
  EXPECT_TRUE(near(angleAfterHalf({0, 0, 0}, {0, -540, 0}, Turn::Beyond360), {0, 90, 0}));
  EXPECT_TRUE(near(angleAfterHalf({0, 0, 330}, {0, 0, 20}, Turn::AddWorld), {0, 0, 340}));
  // Lying on its side, its own up is the world's right.
  object.SetLocalAngles({0, 0, 90});
  // Turning about its own y brings forward to where its own x pointed, which is the world's y
  // after the first turn. About the world's y the result would be (1, 0, 0).
  RotateLocal(object, {0, 90, 0}, 0.1f, Turn::AddLocal);
  Step();
  EXPECT_NEAR(glm::distance(object.Forward(), Vector3(0, 1, 0)), 0, 1e-3);
}

TEST_F(Tweens, JumpPunchAndShakeComeToRest) {
  // Halfway the straight line is at (5, 1, 0), and the top of the single jump adds 8, so y is 9.
  JumpLocal(object, {10, 2, 0}, 8, 1, 1);
  PunchScale(object, Vector3(2), 1);
  Pass(0.5);
  ExpectPosition({5, 9, 0});
  EXPECT_NEAR(object.LocalScale().x, 3, 1e-3);
  Pass(0.5);
  ExpectPosition({10, 2, 0});
  EXPECT_EQ(object.LocalScale(), Vector3(1));

  // A fixed seed gives the same shake in each run, so the sums compared below do not vary.
  Chance().Seed(1);
  Shake(object, {1, 0.5f, 0}, 1);
  float early = 0, late = 0;
  for (int i = 0; i < 10; i++) {
    Step();
    Vector3 off = object.LocalPosition() - Vector3(10, 2, 0);
    EXPECT_LE(std::fabs(off.y), 0.5f);
    (i < 5 ? early : late) += glm::length(off);
  }
  // The shake dies down: the first five offsets add up to more than the last five, which are not
  // all zero.
  EXPECT_GT(early, late);
  EXPECT_GT(late, 0);
  ExpectPosition({10, 2, 0});
}

TEST_F(Tweens, CallbacksMayEndAnything) {
  Tween self = MoveLocal(object, {10, 0, 0}, 1);
  self.OnUpdate([&] {
    story += "update ";
    self.Kill();
  });
  // Ends after one frame and destroys the very object that it scales.
  Tween next = ScaleTo(object, 2, 0.1f).OnComplete([&] {
    story += "destroyed ";
    DestroyNow(&object);
  });
  // The sequence runs though no handle to it is kept, and the error of its first call does not
  // stop the second.
  Sequence(nullptr).AppendCall([] { throw std::runtime_error("broken call"); }).AppendCall(Tell("goes on"));
  LogCapture log;
  Pass(0.5);
  EXPECT_EQ(Told(), "update destroyed goes on");
  EXPECT_TRUE(log.Contains("broken call"));
}
