// What it costs to take a diff of one entry into the player's state: the same, however much the player owns.
// The last lines compare a bag of 100,000 items with one of 100.
#include <benchmark/benchmark.h>

#include <chrono>
#include <map>

#include "model/ModelsExtend.h"
#include "schema/records.h"

namespace {

using namespace Game::Protocols;
using Schema::New;

std::string Id(int64_t number) { return std::to_string(1'600'000'000'000 + number * 7919); }

MPlayerData PlayerWith(std::shared_ptr<MBagData::DMapItems> items) {
  auto bags = New(MBagModuleData::DMapBags{.datas = {{1, New(MBagData{.items = std::move(items)})}}});
  return {.bagModule = New(MBagModuleData{.bags = bags})};
}

// Nanoseconds of each kind of change, by the number of items: of the last run, which is a long one.
std::map<std::string, std::map<int64_t, double>> times;

template <class MakeDiff>
void Run(benchmark::State& state, const std::string& name, MakeDiff makeDiff) {
  auto items = New<MBagData::DMapItems>();
  for (int64_t i = 0; i < state.range(0); ++i) items->datas.Add(Id(i), New(MBagItemData{.count = 1}));
  MPlayerData player = PlayerWith(items);
  int64_t turn = 0;
  auto start = std::chrono::steady_clock::now();
  for (auto _ : state) {
    MPlayerData diff = PlayerWith(New(makeDiff(turn++ % 100, state.range(0))));
    benchmark::DoNotOptimize(ModelsExtend::SyncDiff(player, diff).Events.data());
  }
  std::chrono::duration<double, std::nano> taken = std::chrono::steady_clock::now() - start;
  times[name][state.range(0)] = taken.count() / static_cast<double>(state.iterations());
}

// Items spread over the whole bag, the same hundred again and again.
MBagData::DMapItems Change(int64_t turn, int64_t owned) {
  return {.datas = {{Id(turn * (owned / 100)), New(MBagItemData{.count = 3})}}};
}
MBagData::DMapItems AddAndRemove(int64_t turn, int64_t owned) {
  std::string id = Id(owned + turn);
  return {.datas = {{id, New(MBagItemData{.count = 1})}}, .delList = {id}};
}

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  for (auto [name, makeDiff] : {std::pair{"change", &Change}, {"add and remove", &AddAndRemove}}) {
    benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { Run(state, name, makeDiff); })
        ->Arg(100)
        ->Arg(100'000)
        ->Repetitions(5)
        ->ReportAggregatesOnly();
  }
  benchmark::RunSpecifiedBenchmarks();
  for (auto& [name, taken] : times)
    std::printf("%s: %.2f times as long in a large state\n", name.c_str(), taken[100'000] / taken[100]);
}
