// What a picture of the island costs at 1920 by 1080 where the processor draws, with 60 soldiers who march
// and fight: while the camera stands, while it moves, both from near and from where all of the island is seen, and the
// same frame without the island. And what a frame of the map costs without a picture. "CPU" is the time of all threads.
#include <benchmark/benchmark.h>

#include "demo/ComponentTypes.h"
#include "demo/MapStage.h"
#include "engine/assets/Resources.h"
#include "engine/base/Background.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "tests/Content.h"

using namespace Engine;

namespace {

void Frame() {
  Time().Advance(1.0 / 30);
  Loop().RunFrame();
}

void Begin(const char* view, bool hasScreen) {
  GiveDriverAThread();
  Resources::SetFolder(CONTENT);
  TheDevice().shadowResolution = 1;
  TheDevice().streamingFolder = CONTENT + "/streaming";
  HotFix_Project::RegisterDemoTypes();
  Time().UseManual();
  if (hasScreen) TheScreen().OpenUnseen();
  LoadScene("pages/island");
  if (view) {
    TheWorld().SendMessage("Page", "Show", view);
  } else {
    Destroy(Object::FindInScene("Page"));
  }
  // No frame shows anything before other threads have read its pictures.
  for (int i = 0; i < 100; i++) {
    Frame();
    AwaitBackground();
  }
}

void Run(benchmark::State& state, const char* view, bool hasScreen, float step) {
  Begin(view, hasScreen);
  Object& eye = Camera::Main()->object;
  const Vector3 place = eye.Position();
  for (int i = 0; auto _ : state) {
    if (step > 0) eye.SetPosition(place + Vector3(step * static_cast<float>(++i % 100), 0, 0));
    Frame();
  }
  ResetGlobals();
}

void EmptyScene(benchmark::State& state) { Run(state, nullptr, true, 0); }
void CameraStands(benchmark::State& state) { Run(state, "battle", true, 0); }
void CameraMoves(benchmark::State& state) { Run(state, "battle", true, 0.05f); }
void AllStands(benchmark::State& state) { Run(state, "far", true, 0); }
void AllMoves(benchmark::State& state) { Run(state, "far", true, 0.05f); }
void WithoutPicture(benchmark::State& state) { Run(state, "battle", false, 0); }

void Measured(benchmark::internal::Benchmark* one) {
  one->Iterations(100)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}

BENCHMARK(EmptyScene)->Apply(Measured);
BENCHMARK(CameraStands)->Apply(Measured);
BENCHMARK(CameraMoves)->Apply(Measured);
BENCHMARK(AllStands)->Apply(Measured);
BENCHMARK(AllMoves)->Apply(Measured);
BENCHMARK(WithoutPicture)->Apply(Measured);

}  // namespace

BENCHMARK_MAIN();
