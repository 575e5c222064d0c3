// What a picture of 1920 by 1080 costs where the processor draws, as milliseconds of all its threads: sixty
// pictures a second of a still page, of the island at rest, under a dialog, as a whole and dragged, of the
// loading screen, and of somebody who plays.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "bench/Pace.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "map/camera/GameCameraVision.h"
#include "tests/entry/TouchingHands.h"
#include "tests/play/SensiblePlayer.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project::VQD {

namespace {

using Player = SensiblePlayer<TouchingHands>;

double Milliseconds(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

void Begin(const char* page, const char* view, float seconds = 10) {
  Engine::Time().UseManual();
  Engine::Chance().Seed(1);
  Engine::GiveDriverAThread();
  Engine::Resources::SetFolder(CONTENT);
  Engine::Device& device = Engine::TheDevice();
  device.streamingFolder = CONTENT + "/streaming";
  device.shadowResolution = 1;
  RegisterDemoTypes();
  Engine::LoadScene(page);
  Engine::TheWorld().SendMessage("Page", "Show", view);
  Player::Pass(seconds);
  RunAsInAWindow();
  Engine::TheScreen().OpenUnseen();
  // Nothing is drawn before other threads have read its pictures.
  while (Engine::TheScreen().DrawCalls() == 0) Player::Pass(1);
}

// Sixty frames a second for as long as `live` takes, over and over.
void Measure(benchmark::State& state, const std::function<void()>& live) {
  std::vector<double> pictures;
  double last = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
  const double start = last, mainStart = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
  const auto token = Engine::Loop().Add(Engine::Stage::FrameEnd, [&] {
    const double now = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    pictures.push_back(now - std::exchange(last, now));
  });
  for (auto _ : state) live();
  Engine::Loop().Remove(Engine::Stage::FrameEnd, token);
  const double count = static_cast<double>(pictures.size());
  state.counters["picture"] = (last - start) / count;
  state.counters["main"] = (Milliseconds(CLOCK_THREAD_CPUTIME_ID) - mainStart) / count;
  std::ranges::sort(pictures);
  state.counters["p95"] = pictures[pictures.size() * 95 / 100];
  Engine::ResetGlobals();
}
struct View {
  const char *name, *page, *part = "";
  bool hasDialog = false;
  float step = 0;  // of the camera in each picture, as a share of its distance
};
constexpr View views[] = {
    {"StillPage", "pages/dialogs"},
    {"IslandAtRest", "pages/play"},
    {"DialogOverIsland", "pages/play", "", true},
    {"IslandDragged", "pages/play", "middle", false, 0.001f},
    {"CastleRaised", "pages/play", "95"},
    {"WholeIsland", "pages/island", "far"},
    {"WholeIslandDragged", "pages/island", "far", false, 0.001f},
};

void Look(benchmark::State& state, const View& view) {
  const Engine::LogCapture quiet;
  // A new player's first soldiers march by themselves. The island is at rest when they are home, whenever other
  // threads have read its pictures.
  Begin(view.page, view.part, *view.part ? 10 : 60);
  if (view.hasDialog)
    ShowDialog<ME_AlertPopup>({.title = "Leave", .content = "Leave the island?", .okBtn = "Yes"});
  Player::Pass(1);
  float moved = 0;
  Engine::Loop().Add(Engine::Stage::UpdateList, [&] {
    if (view.step <= 0) return;
    Engine::Object& eye = Engine::Camera::Main()->object;
    const float height = eye.Position().y;
    // There and back again.
    moved += 1;
    const float way = std::fmod(moved, 240.0f) < 120 ? 1 : -1;
    eye.SetPosition(eye.Position() + Engine::Vector3(way, 0, way / 3) * view.step * height);
    if (auto* vision = eye.Get<Code::Map::GameCameraVision>()) vision->CameraPosChange();
  });
  Measure(state, [] { Player::Pass(1); });
}

// Also behind the login.
void Loading(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/dialogs", "");
  Engine::Destroy(Engine::Object::FindInScene("Page"));
  Engine::Resources::Load<Engine::Template>("Res/UI/Window/Panel_Loading")
      ->Instantiate(Engine::Object::FindInScene("UIRoot"));
  Player::Pass(6);
  Measure(state, [] { Player::Pass(1); });
}

void Playing(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/play", "middle");
  Player player;
  Measure(state, [&] {
    if (!player.CloseWhatIsOpen()) player.Act();
    Player::Pass(1);
  });
}

BENCHMARK(Loading)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(Playing)->Iterations(40)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace HotFix_Project::VQD

int main(int count, char** arguments) {
  using namespace HotFix_Project::VQD;
  for (const View& view : views)
    benchmark::RegisterBenchmark(view.name, [&view](benchmark::State& state) { Look(state, view); })
        ->Iterations(3)
        ->Unit(benchmark::kMillisecond);
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
