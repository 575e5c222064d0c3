// Loading a configuration table of 100,000 rows, against RapidJSON parsing the same rows as JSON: wide rows
// of numbers and texts, and short ones. Both end with something to look rows up in.
//
// The last lines give the ratios; a table shall be at least 3 times as fast.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <rapidjson/document.h>

#include <chrono>
#include <map>

#include "config/HeroTables.h"
#include "config/MetaLoader.h"
#include "config/ShopTables.h"
#include "engine/base/Global.h"
#include "engine/base/Text.h"
#include "schema/RecordJson.h"
#include "schema/TableRow.h"

namespace {

using namespace Game::Meta;

constexpr int32_t rowCount = 100'000;

Columns::MetaHeroModel Model(int32_t i) {
  return {.id = i,
          .asset = "hero_man_" + Engine::ToText(i % 400),
          .bodyType = i % 3,
          .face = 1000 + i,
          .hair = 2000 + i,
          .coat = 3000 + i,
          .pants = 4000 + i,
          .weapon1 = 50 + i % 7,
          .weapontapy = i % 5,
          .cameraOfficialPosition = "0.25,1.5,-3.75",
          .cameraOfficialRotation = "180",
          .cameraInfo = "0,1.25,-2",
          .cameraInfoRotation = "175.5",
          .action1 = "interaction_greet",
          .action1Name = "heroAction" + Engine::ToText(i % 20),
          .action2 = "interaction_bow"};
}
Columns::MetaGiftPrice Price(int32_t i) { return {.id = i, .dollar = i % 100, .rmb = i % 700}; }

// Milliseconds by "table" and "JSON", of each case.
std::map<std::string, std::map<std::string, double>> times;

// Only the loading counts, not the giving back of its memory.
template <class Load, class GiveBack>
void Run(benchmark::State& state, double& best, Load load, GiveBack giveBack) {
  for (auto _ : state) {
    auto start = std::chrono::steady_clock::now();
    load();
    std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    state.SetIterationTime(taken.count());
    best = best ? std::min(best, taken.count() * 1e3) : taken.count() * 1e3;
    giveBack();
  }
}

template <class Row, class MakeRow>
void Compare(const std::string& name, MakeRow makeRow) {
  auto bytes = std::make_shared<std::vector<uint8_t>>(4);
  std::memcpy(bytes->data(), &rowCount, sizeof(rowCount));
  auto json = std::make_shared<std::string>("[");
  for (int32_t i = 0; i < rowCount; ++i) {
    auto row = makeRow(i);
    Schema::WriteRow(*bytes, &row, row.schema);
    *json += (i ? "," : "") + Schema::ToJson(row).Write();
  }
  *json += "]";

  auto add = [&](const std::string& what, auto load, auto giveBack) {
    benchmark::RegisterBenchmark(
        (name + "/" + what).c_str(),
        [=](benchmark::State& state) { Run(state, times[name][what], load, giveBack); })
        ->Unit(benchmark::kMillisecond)
        ->UseManualTime();
  };
  add(
      "table",
      [=] {
        MetaBinLoader loader(*bytes);
        Row::table.Load(&loader);
        if (Row::Get(rowCount - 1)->id != rowCount - 1) throw std::logic_error("The last row is missing");
      },
      [] { Engine::ResetGlobals(); });
  auto document = std::make_shared<rapidjson::Document>();
  add(
      "JSON",
      [=] {
        document->Parse(json->data(), json->size());
        if (document->Size() != rowCount) throw std::logic_error("The last row is missing");
      },
      [=] { *document = rapidjson::Document(); });
}

}  // namespace

int main(int count, char** arguments) {
  // Memory that was given back is used again, whatever the size of its pieces. Otherwise the rows, one large
  // piece, come from the system anew each time, and the document's many small ones don't.
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
  benchmark::Initialize(&count, arguments);
  Compare<MetaHeroModel>("wide rows", Model);
  Compare<MetaGiftPrice>("short rows", Price);
  benchmark::RunSpecifiedBenchmarks();
  for (auto& [name, taken] : times)
    std::printf("%-10s loaded %.2f times as fast as JSON is parsed\n", name.c_str(),
                taken["JSON"] / taken["table"]);
}
