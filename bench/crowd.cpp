// What a picture of a crowded server's map costs at 1920 by 1080 where the processor draws: 5,000 cities are
// known, and 500 armies march around the view. It is looked at from near, from as far as armies are shown,
// and from above the whole world, while the view stands (0), is dragged (1), zooms out and in (2) or jumps
// (3). "CPU" is the time of all threads, "main" that of the main one, "worst" its longest.
#include <benchmark/benchmark.h>

#include <ctime>

#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "map/camera/MapCameraController.h"
#include "map/data/MapManager.h"
#include "tests/Content.h"

using namespace Engine;

namespace {

double MainThreadTime() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

void Frame() {
  Time().Advance(1.0 / 30);
  Loop().RunFrame();
}

auto& Vision() { return HotFix_Project::MapManager::Instance().cameraCtrl->CameraVision(); }

void ZoomTo(float distance) {
  auto& vision = Vision();
  vision.OnZoom((distance - vision.visionDistanceXFov) / vision.zommSpeed);
  vision.CameraPosChange();
}

enum Way { Stands, Drags, Zooms, Jumps };

void Crowd(benchmark::State& state) {
  GiveDriverAThread();
  Resources::SetFolder(CONTENT);
  TheDevice().shadowResolution = 1;
  TheDevice().streamingFolder = CONTENT + "/streaming";
  HotFix_Project::RegisterDemoTypes();
  Time().UseManual();
  TheScreen().OpenUnseen();
  LoadScene("pages/map");
  TheWorld().SendMessage("Page", "Show", "crowd");
  Frame();
  auto& vision = Vision();
  ZoomTo(static_cast<float>(state.range(0)));
  for (int i = 0; i < 100; i++) Frame();
  const float start = vision.visionDistanceXFov;
  double all = 0, worst = 0;
  for (int i = 0; auto _ : state) {
    const double before = MainThreadTime();
    const float share = static_cast<float>(++i % 100) / 100;
    auto move = [&](float x) {
      vision.object.SetPosition(vision.object.Position() + Vector3(x, 0, 0));
      vision.CameraPosChange();
    };
    if (state.range(1) == Drags) {
      move((i / 100 % 2 ? -1 : 1) * start / 2000);
    } else if (state.range(1) == Jumps) {
      if (i % 20 == 1) move(i / 20 % 2 ? -300 : 300);
    } else if (state.range(1) == Zooms) {
      ZoomTo(start + (12000 - start) * std::min(share, 1 - share) * 2);
    }
    Frame();
    const double time = MainThreadTime() - before;
    all += time;
    worst = std::max(worst, time);
  }
  state.counters["main"] = all / static_cast<double>(state.iterations());
  state.counters["worst"] = worst;
  state.counters["calls"] = TheScreen().DrawCalls();
  ResetGlobals();
}
BENCHMARK(Crowd)
    ->ArgNames({"distance", "way"})
    ->ArgsProduct({{700, 3900, 6800, 12000}, {Stands, Drags}})
    ->Args({700, Zooms})
    ->Args({3900, Jumps})
    ->Iterations(200)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

}  // namespace

BENCHMARK_MAIN();
