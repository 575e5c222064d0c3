// What a picture of the island costs at 1920 by 1080 where the processor draws, with 60 soldiers who march
// and fight: while the camera stands, while it moves, and the same frame without the island. And what a frame
// of the map costs without a picture.
#include <benchmark/benchmark.h>

#include "demo/ComponentTypes.h"
#include "demo/MapStage.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"
#include "tests/Content.h"

using namespace Engine;

namespace {

void Begin(const char* view, bool hasScreen) {
  Resources::SetFolder(CONTENT);
  TheDevice().shadowResolution = 1;
  TheDevice().streamingFolder = CONTENT + "/streaming";
  HotFix_Project::RegisterDemoTypes();
  if (hasScreen) TheScreen().OpenUnseen();
  LoadScene("pages/island");
  if (view) {
    TheWorld().SendMessage("Page", "Show", view);
  } else {
    Destroy(Object::FindInScene("Page"));
  }
  for (int i = 0; i < 60; i++) Loop().RunFrame();
}

void Run(benchmark::State& state, const char* view, bool hasScreen, float step) {
  Begin(view, hasScreen);
  Object& eye = Camera::Main()->object;
  const Vector3 place = eye.Position();
  for (int i = 0; auto _ : state) {
    if (step > 0) eye.SetPosition(place + Vector3(step * static_cast<float>(++i % 100), 0, 0));
    Loop().RunFrame();
  }
  ResetGlobals();
}

void EmptyScene(benchmark::State& state) { Run(state, nullptr, true, 0); }
void CameraStands(benchmark::State& state) { Run(state, "battle", true, 0); }
void CameraMoves(benchmark::State& state) { Run(state, "battle", true, 0.05f); }
void AllOfTheIsland(benchmark::State& state) { Run(state, "far", true, 0.05f); }
void WithoutPicture(benchmark::State& state) { Run(state, "battle", false, 0); }

BENCHMARK(EmptyScene)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(CameraStands)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(CameraMoves)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(AllOfTheIsland)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(WithoutPicture)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
