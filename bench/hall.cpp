// The officials' hall: what loading it behind the map's clouds costs the main thread in its longest frame,
// and what a picture of 1920 by 1080 costs where the processor draws, while people stand there and while one
// looks around. The hall has the most large pictures, so it also shows what it costs the main thread to open
// a screen again, before and after its pictures have left the memory.
#include <benchmark/benchmark.h>

#include <ctime>
#include <thread>

#include "demo/ComponentTypes.h"
#include "demo/SampleGame.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "features/officials/OfficaleRoom.h"
#include "tests/Content.h"
#include "ui/panel/UIManager.h"

using namespace Engine;
using namespace HotFix_Project;

namespace {

void Begin(bool hasScreen) {
  GiveDriverAThread();
  Resources::SetFolder(CONTENT);
  RegisterDemoTypes();
  if (hasScreen) TheScreen().OpenUnseen();
  UIManager::Create();
  SampleGame::Start();
  SampleGame::UpdateState(R"({"heroModule": {"heroMap": {"datas": {
      "a": {"id": "a", "metaId": 1004, "defaultModel": 1004}, "b": {"id": "b", "metaId": 1008, "defaultModel": 1008},
      "c": {"id": "c", "metaId": 1005, "defaultModel": 1005}}}},
    "officialModule": {"officialMap": {"datas": {"3": {"id": 3, "heroId": "a"}, "4": {"id": 4, "heroId": "b"}, "5": {"id": 5, "heroId": "c"}}}}})");
  for (int i = 0; i < 10; i++) Loop().RunFrame();
}

double FrameOfMainThread() {
  auto now = [] {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
  };
  double before = now();
  Loop().RunFrame();
  return now() - before;
}

void LongestFrameWhileLoading(benchmark::State& state) {
  LogCapture quiet;
  double longest = 0;
  for (auto _ : state) {
    Begin(false);
    OfficaleRoomUtils::PreLoadOfficaleRoom();
    while (!OfficaleRoomUtils::OfficialCamera()) longest = std::max(longest, FrameOfMainThread());
    ResetGlobals();
  }
  state.counters["milliseconds"] = longest;
}
BENCHMARK(LongestFrameWhileLoading)->Unit(benchmark::kMillisecond)->Iterations(5);

void Look(benchmark::State& state, float step) {
  LogCapture quiet;
  Begin(true);
  OfficaleRoomUtils::LoadOfficaleRoom();
  for (int i = 0; i < 10; i++) Loop().RunFrame();
  Object& eye = OfficaleRoomUtils::OfficialCamera()->object;
  for (int i = 0; auto _ : state) {
    if (step > 0) eye.SetLocalAngles({8.8f, 120 + step * static_cast<float>(++i % 100), 0});
    Loop().RunFrame();
  }
  ResetGlobals();
}
void PeopleStand(benchmark::State& state) { Look(state, 0); }
void OneLooksAround(benchmark::State& state) { Look(state, 0.5f); }
BENCHMARK(PeopleStand)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(OneLooksAround)->Unit(benchmark::kMillisecond)->UseRealTime();

// The longest frame of the second after that.
void OpenAgain(benchmark::State& state) {
  LogCapture quiet;
  Begin(true);
  Time().UseManual();
  auto pass = [](int frames, double seconds) {
    double longest = 0;
    for (; frames > 0; frames--) {
      Time().Advance(seconds);
      longest = std::max(longest, FrameOfMainThread());
      std::this_thread::sleep_for(std::chrono::milliseconds(15));  // other threads read meanwhile
    }
    return longest;
  };
  OfficaleRoomUtils::LoadOfficaleRoom();
  pass(60, 0.1);
  double longest = 0;
  for (auto _ : state) {
    OfficaleRoomUtils::HideOfficaleSceneModel();
    pass(10, static_cast<double>(state.range(0)) / 10);
    OfficaleRoomUtils::LoadOfficaleRoom();
    longest = std::max(longest, pass(60, 1.0 / 60));
  }
  state.counters["milliseconds"] = longest;
  ResetGlobals();
}
BENCHMARK(OpenAgain)->ArgName("secondsClosed")->Arg(2)->Arg(20)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace

BENCHMARK_MAIN();
