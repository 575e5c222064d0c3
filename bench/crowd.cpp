// What a picture of a crowded server's map costs at 1920 by 1080 where the processor draws: 5,000 cities are
// known, and 500 armies march around the view. It is looked at from near, from as far as armies are shown,
// and from above the whole world. "CPU" is the time of all threads, "main" that of the main one.
#include <benchmark/benchmark.h>

#include <ctime>

#include "boot/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "map/camera/MapCameraController.h"
#include "map/flow/MapManager.h"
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

void Crowd(benchmark::State& state) {
  Resources::SetFolder(CONTENT);
  TheDevice().shadowResolution = 1;
  TheDevice().streamingFolder = CONTENT + "/streaming";
  HotFix_Project::RegisterGameTypes();
  Time().UseManual();
  TheScreen().OpenUnseen();
  LoadScene("pages/map");
  TheWorld().SendMessage("Page", "Show", "crowd");
  Frame();
  auto& vision = HotFix_Project::MapManager::Instance().cameraCtrl->CameraVision();
  vision.OnZoom((static_cast<float>(state.range(0)) - vision.visionDistanceXFov) / vision.zommSpeed);
  vision.CameraPosChange();
  for (int i = 0; i < 100; i++) Frame();
  Object& eye = Camera::Main()->object;
  const Vector3 place = eye.Position();
  const double start = MainThreadTime();
  for (int i = 0; auto _ : state) {
    if (state.range(1)) {
      eye.SetPosition(place + Vector3(0.2f * static_cast<float>(++i % 50), 0, 0));
      vision.CameraPosChange();
    }
    Frame();
  }
  state.counters["main"] = (MainThreadTime() - start) / static_cast<double>(state.iterations());
  state.counters["calls"] = TheScreen().DrawCalls();
  ResetGlobals();
}
BENCHMARK(Crowd)
    ->ArgNames({"distance", "moves"})
    ->ArgsProduct({{700, 3900, 12000}, {0, 1}})
    ->Iterations(100)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

}  // namespace

BENCHMARK_MAIN();
