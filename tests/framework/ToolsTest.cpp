/*
 * Checks timed calls, countdowns, routines, log lines and stored switches without the whole game
 * around them. The fixture runs on a manual clock, and its Step moves the time, runs one frame of
 * the engine and then updates Tick by hand. Calls under test append to story, which Told returns
 * and empties. The log level and the engine's globals are shared by the process, so the destructor
 * sets both back.
 */
#include <gtest/gtest.h>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/core/RoutineManager.h"
#include "Code/Framework/core/SafeTimer.h"
#include "Code/Framework/core/Tick.h"
#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

using namespace Frame;
using Frame::Tools::Tick;

namespace {

std::string story;

class FrameTools : public testing::Test {
 protected:
  FrameTools() {
    story.clear();
    Engine::Time().UseManual();
  }
  ~FrameTools() override {
    Debug::LogLevel = Debug::Level::Log;
    Engine::ResetGlobals();
  }
  static std::string Told() { return std::exchange(story, ""); }
  static void Step(double seconds) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
    Tick::Update();
  }
};

}  // namespace

TEST_F(FrameTools, TimedCallsCountRealOrGameTime) {
  // Game time is cut at this value for each frame, so it is raised above the steps of 2 and 1.5
  // seconds used here.
  Engine::Time().maximumDelta = 10;
  Tick::SetTimeScale(0.5);
  Tick::AddCallback([] { story += "real "; }, 2.5, 3);
  Tick::AddDelayCallback([] { story += "game "; }, 2.5, false);
  Step(2);
  // Steps end at 3.5, 5, 6.5 and so on. The real call is due at 2.5 and runs at 3.5; the next
  // interval starts there, so it is due at 6 and runs at 6.5, then at 9.5, its third and last
  // time. At half speed 2.5 seconds of game time are 5 real ones.
  for (const char* expected : {"real ", "game ", "real ", "", "real ", "", ""}) {
    Step(1.5);
    EXPECT_EQ(Told(), expected) << Engine::Time().RealTime();
  }
  EXPECT_THROW(Tick::SetTimeScale(0), std::invalid_argument);
  EXPECT_EQ(Engine::Time().scale, 0.5f);
}

TEST_F(FrameTools, FixedStepsHaveTheirOwnCalls) {
  Tick::Action step = [] { story += "step "; };
  Tick::AddFixUpdate(step);
  // Added twice, it still counts once: the three fixed steps within 0.06 seconds write three words
  // and not six, and one removal silences it.
  Tick::AddFixUpdate(step);
  Entrance::CreateEntrance();
  Step(0.001);
  story.clear();
  Step(0.06);
  EXPECT_EQ(Told(), "step step step ");
  Tick::RemoveFixUpdate(step);
  Step(0.06);
  EXPECT_EQ(Told(), "");
}

TEST_F(FrameTools, CallsMayEndThemselvesAndFail) {
  Tick::Action every = [] { story += "every "; };
  Tick::AddUpdate(every);
  Tick::AddUpdate(every);
  // Static, so that the lambda can name it without a capture. It has its value before the first
  // step, when the call first runs.
  static int32_t own;
  own = Tick::AddCallback(
      [] {
        story += "own ";
        Tick::RemoveCallback(own);
        Tick::AddDelayCallback([] { story += "next "; }, 1);
      },
      0, 0);
  // The exception has to end in the log and must not keep the calls behind it from running, which
  // "after " shows.
  Tick::AddDelayCallback(
      [] {
        story += "fails ";
        throw std::runtime_error("a broken call");
      },
      0);
  Tick::AddCallback([] { story += "after "; }, 0, 0);
  Engine::LogCapture log;
  Step(0.1);
  EXPECT_EQ(Told(), "every own fails after ");
  EXPECT_TRUE(log.Contains("a broken call"));
  Tick::RemoveUpdate(every);
  Step(1);
  EXPECT_EQ(Told(), "after next ");
}

TEST_F(FrameTools, ACallMayAskForItselfAgain) {
  static void (*again)() = [] {
    story += "again ";
    Tick::AddDelayCallback(again, 0);
  };
  Tick::AddDelayCallback(again, 0);
  Step(0.1);
  // A call without delay that is added during the update still runs in it, but the chain stops
  // there after two words, so it cannot hold the frame forever.
  EXPECT_EQ(Told(), "again again ");
  Step(0.1);
  EXPECT_FALSE(Told().empty());
}

TEST_F(FrameTools, ACountdownKnowsWhatIsLeft) {
  Tools::SafeTimer timer;
  EXPECT_FALSE(timer.IsOK());
  EXPECT_EQ(timer.SurplusTime(), -1);
  // Four of the ten seconds count as spent, so after one more step 10 - 4 - 1 = 5 are left. Six
  // more seconds take it to -1, while the percentage stops at 0. A timer that was not started also
  // tells -1, and IsOK tells the two apart.
  timer.Start(10, 4);
  Step(1);
  EXPECT_NEAR(timer.SurplusTime(), 5, 1e-4);
  EXPECT_NEAR(timer.Percent(), 0.5, 1e-4);
  EXPECT_FALSE(timer.IsOK());
  Step(6);
  EXPECT_TRUE(timer.IsOK());
  EXPECT_NEAR(timer.SurplusTime(), -1, 1e-4);
  EXPECT_EQ(timer.SurplusTimePercentage(), 0);
  timer.Start(0);
  EXPECT_TRUE(timer.IsOK());
}

TEST_F(FrameTools, RoutinesHaveAHost) {
  EXPECT_THROW(RoutineManager::Instance(), std::logic_error);
  Engine::Object& root = Engine::Object::Create("root");
  RoutineManager::Init(&root);
  auto count = [](int* steps) -> Engine::Routine {
    while (true) {
      ++*steps;
      co_await Engine::NextFrame();
    }
  };
  int steps = 0;
  Engine::RoutineHandle counting = RoutineManager::Instance().StartRoutine(count(&steps));
  Step(0.1);
  // The routine runs to its first co_await as soon as it is started, which is one step, and the
  // frame adds the second.
  EXPECT_EQ(steps, 2);
  // The routine belongs to its host and ends with it; Instance then throws as it did before Init.
  Engine::DestroyNow(&root);
  EXPECT_FALSE(counting.IsRunning());
  EXPECT_THROW(RoutineManager::Instance(), std::logic_error);
}

TEST_F(FrameTools, LogLinesNameTheirPlace) {
  Engine::LogCapture log;
  Debug::Log("a {0} b", 7);
  Debug::LogWarning(std::string("{braces} of {0}its own"));
  Debug::LogError("{0} and {1}", "one");
  Debug::LogException(std::runtime_error("broken"));
  ASSERT_EQ(log.lines.size(), 4u);
  // A text without arguments is not formatted, so its braces stay, and a placeholder without an
  // argument is left as it is.
  const char* ends[] = {" a 7 b", " {braces} of {0}its own", " one and {1}", " std.runtime_error: broken"};
  for (int i = 0; i < 4; i++) {
    // TestBody is the function into which GoogleTest puts the body of a test, so the prefix names
    // the place of the call.
    EXPECT_TRUE(log.lines[i].text.starts_with("ToolsTest<1>:[TestBody]")) << log.lines[i].text;
    EXPECT_TRUE(log.lines[i].text.ends_with(ends[i])) << log.lines[i].text;
  }
}

TEST_F(FrameTools, TheLogLevelIsAMinimum) {
  // The index is the level, and entry 0 is unused because the loop starts at 1. Each level
  // silences one more of the four lines.
  int expected[] = {0, 4, 3, 2, 1, 0};
  for (int level = 1; level <= 5; level++) {
    Debug::LogLevel = static_cast<Debug::Level>(level);
    Engine::LogCapture log;
    Debug::Log("information");
    Debug::LogWarning("warning");
    Debug::LogException(std::runtime_error("exception"));
    Debug::LogError("error");
    EXPECT_EQ(log.lines.size(), expected[level]) << level;
  }
}

TEST_F(FrameTools, SwitchesAreStoredAsNumbers) {
  using HotFix_Project::GamePrefs, HotFix_Project::GamePrefsConst;
  GamePrefs::SetInt("two", 2);
  GamePrefs::SetInt("minus", -1);
  GamePrefs::SetBool("off", false);
  // A stored 2 is false although the default is true, whereas -1 and a missing key both give true.
  EXPECT_FALSE(GamePrefs::GetBool("two", true));
  EXPECT_TRUE(GamePrefs::GetBool("minus", true));
  EXPECT_TRUE(GamePrefs::GetBool("missing", true));
  EXPECT_FALSE(GamePrefs::GetBool("off", true));
  EXPECT_TRUE(GamePrefs::HasKey("off"));

  EXPECT_EQ(GamePrefsConst::FirstRecon(), "_FirstRecon");
  // The user's id stands in front of the key and is read at the call, so a key fetched before this
  // line names a different entry.
  GamePrefsConst::RefreshUserId("1001");
  EXPECT_EQ(GamePrefsConst::FirstRecon(), "1001_FirstRecon");
}
