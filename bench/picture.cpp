// What a picture of 1920 by 1080 costs where the processor draws, as milliseconds of all its threads: sixty
// pictures a second of a still page, of the island at rest, near, under a dialog and as a whole, and of
// somebody who plays there.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "engine/draw/Screen.h"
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

void Begin(const char* page, const char* view) {
  Engine::Time().UseManual();
  Engine::Chance().Seed(1);
  Engine::Resources::SetFolder(CONTENT);
  Engine::Device& device = Engine::TheDevice();
  device.streamingFolder = CONTENT + "/streaming";
  device.shadowResolution = 1;
  RegisterGameTypes();
  Engine::LoadScene(page);
  Engine::TheWorld().SendMessage("Page", "Show", view);
  Player::Pass(10);
  Engine::TheScreen().OpenUnseen();
  Player::Pass(1);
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
void Rest() { Player::Pass(1); }

void StillPage(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/dialogs", "");
  Measure(state, Rest);
}
void IslandAtRest(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/play", "");
  Measure(state, Rest);
}
void DialogOverIsland(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/play", "");
  ShowDialog<ME_AlertPopup>({.title = "Leave", .content = "Leave the island?", .okBtn = "Yes"});
  Player::Pass(1);
  Measure(state, Rest);
}
void WholeIsland(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/island", "far");
  Measure(state, Rest);
}
void Playing(benchmark::State& state) {
  const Engine::LogCapture quiet;
  Begin("pages/play", "middle");
  Player player;
  Measure(state, [&] {
    player.Act();
    Player::Pass(1);
  });
}

BENCHMARK(StillPage)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(IslandAtRest)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(DialogOverIsland)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(WholeIsland)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(Playing)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace HotFix_Project::VQD

BENCHMARK_MAIN();
