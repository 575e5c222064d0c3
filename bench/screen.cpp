// What a picture of 1920 by 1080 costs in a window where the processor draws: of the client's first scene,
// all of it and with one thing moving.
#include <benchmark/benchmark.h>

#include "demo/ComponentTypes.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "tests/Content.h"

using namespace Engine;

namespace {

// The types are registered before the scene is loaded, and the ten frames after it keep first-time
// work out of the measurement.
void Begin() {
  GiveDriverAThread();
  Resources::SetFolder(CONTENT);
  TheDevice().shadowResolution = 1;
  TheDevice().streamingFolder = CONTENT + "/streaming";
  HotFix_Project::RegisterDemoTypes();
  TheScreen().OpenUnseen();
  LoadScene("Res/Scenes/Start");
  for (int i = 0; i < 10; i++) {
    Loop().RunFrame();
  }
}

void AllOfIt(benchmark::State& state) {
  Begin();
  Object& eye = Camera::Main()->object;
  const Vector3 place = eye.Position();
  for (int i = 0; auto _ : state) {
    // x goes to and fro by 0.001, so the camera has moved in every frame though the view hardly
    // changes.
    eye.SetPosition(place + Vector3(0.001f * (++i % 2), 0, 0));
    Loop().RunFrame();
  }
  ResetGlobals();
}
// Work on other threads counts only in real time; the main thread's processor time would miss it.
BENCHMARK(AllOfIt)->Unit(benchmark::kMillisecond)->UseRealTime();

void OneThingMoves(benchmark::State& state) {
  Begin();
  Object& moving = Object::Create("Moving");
  // On the camera's layer and five units in front of it, so that it comes into the picture.
  moving.layer = Camera::Main()->object.layer;
  moving.SetPosition(Camera::Main()->object.Position() + Camera::Main()->object.Forward() * 5.0f);
  MeshRenderer& piece = moving.Add<MeshRenderer>();
  piece.shape = MeshRenderer::Shape::Cube;
  piece.castsShadow = false;
  for (int i = 0; auto _ : state) {
    // It is the color that changes: green runs from 0.01 to 0.49, falls to 0 and begins again, so
    // each frame differs from the last.
    piece.color.g = 0.01f * (++i % 50);
    Loop().RunFrame();
  }
  ResetGlobals();
}
BENCHMARK(OneThingMoves)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

BENCHMARK_MAIN();
