/*
 * Runs one-shot and repeating timers on a manual clock, where time moves only when a test steps a
 * frame. The callbacks append to the fixture's story, and Told() hands that text over and empties
 * it, so an expectation covers only the calls since the last one. The tests also end timers by
 * handle, by owner, by a parent object and all at once.
 */
#include "engine/scene/Timer.h"

#include "engine/scene/Owners.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Tween.h"
#include "tests/engine/scene/Timing.h"

using namespace Engine;

namespace {

class Timers : public Timing {
 protected:
  Callback<> Tell(std::string what) {
    return [this, what] { story += what; };
  }
};

}  // namespace

TEST_F(Timers, CallInTheOrderInWhichTheyAreDue) {
  CallAfter(nullptr, 0.3, Tell("c"));
  // Equal delays are called in the order of arming: a before b, and both before c, which was armed
  // first.
  CallAfter(nullptr, 0.2, Tell("a"));
  CallAfter(nullptr, 0.2, Tell("b"));
  CallAfter(nullptr, 0, Tell("0"));
  EXPECT_EQ(Told(), "");
  Step();
  EXPECT_EQ(Told(), "0");
  // One long frame brings the clock to 0.4 and makes all three calls that fell due within it.
  Step(0.3);
  EXPECT_EQ(Told(), "abc");
}

TEST_F(Timers, RepeatFromTheirFirstDelay) {
  // Due at 0.5, 0.7 and 0.9: at 0.7 two calls are made and one is left.
  TimerHandle handle = CallEvery(nullptr, 0.5, 0.2, 3, Tell("x"));
  Pass(0.4);
  EXPECT_EQ(Told(), "");
  Pass(0.3);
  EXPECT_EQ(Told(), "xx");
  EXPECT_TRUE(handle.IsPending());
  Pass(1);
  EXPECT_EQ(Told(), "x");
  EXPECT_FALSE(handle.IsPending());

  handle = CallEvery(nullptr, 5, 1, forever, Tell("y"));
  // Only makes the call due: the next frame makes it, at 0.1, and the interval of 1 leads from
  // there to 1.1.
  handle.FireNow();
  EXPECT_EQ(Told(), "");
  Pass(1.1);
  EXPECT_EQ(Told(), "yy");
}

TEST_F(Timers, AreCancelledAndArmedAgainInsideTheirOwnCall) {
  TimerHandle handle;
  int calls = 0;
  Callback<> call = [&] {
    EXPECT_EQ(handle.IsPending(), calls == 0);
    handle.Cancel();
    // A delay of 0 armed inside a call waits for the next frame, else calls would be 2 after the
    // first step.
    if (++calls == 1) handle = CallAfter(nullptr, 0, call);
  };
  handle = CallEvery(nullptr, 0, 0, forever, call);
  Step();
  EXPECT_EQ(calls, 1);
  Pass(0.5);
  EXPECT_EQ(calls, 2);
}

TEST_F(Timers, EndWithTheirOwner) {
  Object& owner = Object::Create();
  Object& other = Object::Create();
  TimerHandle handle = CallAfter(&owner, 0.2, Tell("owner"));
  CallAfter(&other, 0.2, Tell("other"));
  // Being inactive does not end an owner's timers; being destroyed does.
  other.SetActive(false);
  DestroyNow(&owner);
  EXPECT_FALSE(handle.IsPending());
  Step(0.2);
  EXPECT_EQ(Told(), "other");

  TimerHandle cancelled = CallAfter(&other, 0, Tell("x"));
  TimerHandle kept = CallAfter(nullptr, 0, Tell("kept"));
  CancelTimers(&other);
  EXPECT_FALSE(cancelled.IsPending());
  Step();
  EXPECT_EQ(Told(), "kept");
}

// What a pool does with an object that it takes back.
TEST_F(Timers, EndWithTheirLoan) {
  Object& root = Object::Create();
  Object& child = Object::Create("child", &root);
  CallAfter(nullptr, 0, Tell("kept"));
  CallAfter(&child, 0, Tell("x"));
  Tween inner = ScaleTo(child, 2, 1);
  Sequence sequence(nullptr);
  sequence.Append(inner);
  Tween outside = ScaleTo(Object::Create(), 2, 1);
  auto stay = []() -> Routine { co_await Seconds(9); };
  RoutineHandle routine = StartRoutine(&child, stay());
  // Reaches below root: the child's timer, its routine, and the sequence that holds its tween
  // though it has no owner.
  EndTimedWork(root);
  EXPECT_FALSE(sequence.IsActive());
  EXPECT_TRUE(outside.IsActive());
  EXPECT_FALSE(routine.IsRunning());
  Step();
  EXPECT_EQ(Told(), "kept");
}

// The first one due in a round cancels the others of the same round, as a scene switch does.
TEST_F(Timers, AllEndAtOnce) {
  LogCapture log;
  CallAfter(nullptr, 0, [&] {
    story += "switch";
    // Also drops x, which is due in this same round. The error thrown afterwards is logged, and
    // later timers still run.
    CancelAllTimers();
    throw std::runtime_error("broken timer");
  });
  TimerHandle handle = CallAfter(nullptr, 0, Tell("x"));
  Step();
  EXPECT_EQ(Told(), "switch");
  EXPECT_FALSE(handle.IsPending());
  EXPECT_TRUE(log.Contains("broken timer"));
  CallAfter(nullptr, 0, Tell("new"));
  Step();
  EXPECT_EQ(Told(), "new");
}
