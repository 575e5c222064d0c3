// The whole start over the client's own content, from an empty program to the first screens being asked for.
// At 60 frames a second it takes as long as its frames, or as its work where that is more.
#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include "Code/Framework/core/ModuleEvent.h"
#include "Code/Framework/core/Settings.h"
#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "tests/Content.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelConst.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {

namespace {

// The most that the program has used.
double Megabytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return static_cast<double>(usage.ru_maxrss) / 1024;
}

void Start(benchmark::State& state) {
  for (auto round : state) {
    Engine::LogCapture log;
    Engine::Resources::SetFolder(CONTENT);
    Engine::TheDevice().streamingFolder = CONTENT + "/streaming";
    HotFix::TheSettings().Read(CONTENT + "/streaming/settings.txt");
    RegisterDemoTypes();
    bool isOver = false;
    auto hear = [&](const Frame::Notification& heard) {
      isOver |= (*std::any_cast<const ME_OpenCloseUI*>(&heard.body))->panelId == PanelID::NoticePanel;
    };
    Frame::ModuleEventManager::AddEvent(Frame::ClassKey<ME_OpenCloseUI>(), hear, "bench");
    Engine::LoadScene("Res/Scenes/Start");
    while (!isOver) Engine::Loop().RunFrame();

    state.PauseTiming();
    state.counters["frames"] = static_cast<double>(Engine::Time().frame);
    state.counters["megabytes"] = Megabytes();
    Engine::ResetGlobals();
    state.ResumeTiming();
  }
}
BENCHMARK(Start)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace HotFix_Project

BENCHMARK_MAIN();
