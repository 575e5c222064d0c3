/*
 * Runs small coroutines that write into a story and compares the story after each stretch of
 * frames. StartRoutine takes a routine's first step and returns a handle; later steps come from
 * the loop, in the stage that the awaited thing belongs to. The tests cover nesting, errors,
 * pausing and the ways in which a routine can be ended early.
 */
#include "engine/scene/Routine.h"

#include "tests/engine/scene/Timing.h"

using namespace Engine;

namespace {

using Routines = Timing;

// Takes its name by value, because the coroutine lives on after the call, when a reference to a
// temporary would dangle. The story is only pointed to and has to outlive the routine.
Routine Count(std::string* story, std::string name, int frames) {
  for (int i = 0; i < frames; i++) {
    *story += name + std::to_string(i) + " ";
    co_await NextFrame();
  }
  *story += name + "end ";
}

Routine Fail(std::string message) {
  co_await NextFrame();
  throw std::runtime_error(message);
}

// An inner routine's error comes out of the co_await, where it can be caught. The second one isn't
// caught, so it ends this routine before its last line and goes to the log.
Routine Nest(std::string* story) {
  co_await Count(story, "inner", 2);
  Routine failing = Fail("expected");
  try {
    co_await std::move(failing);
  } catch (const std::runtime_error& error) {
    *story += error.what();
  }
  Routine unexpected = Fail("unexpected");
  co_await std::move(unexpected);
  *story += "never";
}

// Says so when its routine is over, however that came.
struct Guest {
  std::string* story;
  ~Guest() { *story += "gone "; }
};

// Never returns, so "gone" can only come from the coroutine itself being destroyed.
Routine Stay(std::string* story) {
  Guest guest{story};
  while (true) co_await NextFrame();
}

Routine Await(std::string* story, RoutineHandle other) {
  co_await other;
  *story += "awaited ";
}

Routine WaitFor(std::string* story, std::string name, Wait wait) {
  co_await wait;
  *story += name + " ";
}

}  // namespace

TEST_F(Routines, TakeTheirFirstStepAtOnceAndThenOneAFrame) {
  RoutineHandle handle = StartRoutine(nullptr, Count(&story, "", 2));
  EXPECT_EQ(Told(), "0 ");
  Step();
  EXPECT_EQ(Told(), "1 ");
  EXPECT_TRUE(handle.IsRunning());
  Step();
  EXPECT_EQ(Told(), "end ");
  EXPECT_FALSE(handle.IsRunning());
  // The routine is already over; stopping it again must be allowed.
  handle.Stop();

  // Starts a routine from within the stage that carries routines on. It may take its first step at
  // once but not a second one in the same frame, which would add "1 ".
  Loop().Add(Stage::UpdateList, [this] {
    if (Time().frame == 3) StartRoutine(nullptr, Count(&story, "", 2));
  });
  Step();
  EXPECT_EQ(Told(), "0 ");
}

TEST_F(Routines, WaitInTheirStage) {
  auto told = std::make_shared<std::string>("busy");
  StartRoutine(nullptr, WaitFor(&story, "end", EndOfFrame()));
  StartRoutine(nullptr, WaitFor(&story, "fixed", NextFixedStep()));
  StartRoutine(nullptr, WaitFor(&story, "frame", NextFrame()));
  StartRoutine(nullptr, WaitFor(&story, "while", WaitWhile([told] { return !told->empty(); })));
  StartRoutine(nullptr, WaitFor(&story, "seconds", Seconds(0.3)));
  StartRoutine(nullptr, WaitFor(&story, "real", RealSeconds(0.3)));
  Time().scale = 0.5;
  Step();
  // The order is that of the stages, not that in which the routines were started.
  EXPECT_EQ(Told(), "fixed frame end ");
  told->clear();
  Pass(0.2);
  // At half speed 0.3 real seconds have passed but only 0.15 scaled ones. The scaled wait ends
  // after 0.6 real seconds, in the last step below.
  EXPECT_EQ(Told(), "while real ");
  Pass(0.2);
  EXPECT_EQ(Told(), "");
  Step();
  EXPECT_EQ(Told(), "seconds ");
}

TEST_F(Routines, RunInnerOnesToTheirEnd) {
  LogCapture log;
  RoutineHandle nest = StartRoutine(nullptr, Nest(&story));
  StartRoutine(nullptr, Await(&story, nest));
  Pass(0.2);
  EXPECT_EQ(Told(), "inner0 inner1 innerend ");
  Pass(0.1);
  EXPECT_EQ(Told(), "expected");
  EXPECT_EQ(log.lines.size(), 0u);
  Pass(0.1);
  // Whoever awaits a handle goes on even though that routine ended by an error.
  EXPECT_EQ(Told(), "awaited ");
  EXPECT_TRUE(log.Contains("unexpected"));
}

TEST_F(Routines, EndWithTheirHostOrItsActivity) {
  Object& above = Object::Create();
  Object& host = Object::Create("host", &above);
  auto expectGoneAfter = [&](auto end) {
    RoutineHandle handle = StartRoutine(&host, Stay(&story));
    Step();
    EXPECT_TRUE(handle.IsRunning());
    end(handle);
    EXPECT_FALSE(handle.IsRunning());
    Step();
    EXPECT_EQ(Told(), "gone ");
  };
  expectGoneAfter([](RoutineHandle handle) { handle.Stop(); });
  expectGoneAfter([&](RoutineHandle) { StopRoutines(&host); });
  expectGoneAfter([&](RoutineHandle) {
    // Switching the parent off is enough to end the routine, and switching it on again doesn't
    // bring it back.
    above.SetActive(false);
    above.SetActive(true);
  });
  // Has to come last, since the other ways need the host.
  expectGoneAfter([&](RoutineHandle) { DestroyNow(&host); });
}

TEST_F(Routines, StopAndPause) {
  RoutineHandle handle;
  // The pointers are parameters, which the coroutine keeps; captures would stay behind in the
  // lambda. The handle is filled only when StartRoutine returns, so it is first used a frame
  // later.
  auto stopItself = [](RoutineHandle* handle, std::string* story) -> Routine {
    Guest guest{story};
    co_await NextFrame();
    // Stopping itself doesn't cut the routine off here: it runs on to its next co_await and is
    // destroyed there.
    handle->Stop();
    *story += "last ";
    co_await NextFrame();
    *story += "never ";
  };
  handle = StartRoutine(nullptr, stopItself(&handle, &story));
  handle.SetPaused(true);
  Pass(0.3);
  EXPECT_EQ(Told(), "");
  handle.SetPaused(false);
  Pass(0.3);
  EXPECT_EQ(Told(), "last gone ");
}

TEST_F(Routines, MayBeEndedByWhatTheyWaitFor) {
  RoutineHandle handle;
  auto end = [&handle] {
    handle.Stop();
    // False alone would let the routine go on and tell "never", so the stop has to count although
    // it comes in the middle of the check.
    return false;
  };
  handle = StartRoutine(nullptr, WaitFor(&story, "never", WaitWhile(end)));
  Pass(0.2);
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_EQ(Told(), "");
}
