// Our records against protobuf's own classes, on the same bytes in the same run: a full player state and
// small messages, written and read, and the memory that a state takes.
//
// The last lines give the ratios. A state shall be written at least 4 and read 5 times as fast in at most 0.6
// of the memory, small messages 1.5 times as fast written and 1.4 times read.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <ctime>
#include <map>

#include "messages.pb.h"
#include "schema/Codec.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/items.h"
#include "schema/messages/map.h"
#include "schema/messages/session.h"

namespace {

using namespace Game::Protocols;
using Schema::New;

// The product is taken in 64 bits. Id("hero", 2) gives hero1600000015838. The numbers used here
// are too small to add a digit, so ids of one kind are equally long, and they differ whenever
// their numbers do.
std::string Id(const char* kind, int number) {
  return kind + std::to_string(1'600'000'000'000 + number * 7919LL);
}

MHeroData Hero(int i) {
  auto properties = New(MPropHolderData::DMapPropMap{});
  for (int property = 1; property <= 6; ++property) properties->datas.Add(property, property * 1.25 + i);
  auto skills = New(MHeroData::DListSkillList{});
  for (int skill = 0; skill < 3; ++skill) skills->datas.push_back(New(MSkillData{.id = 3000 + skill}));
  // Designated initializers have to follow the order in which the fields are declared. The
  // remainders keep values in a range: hero 2,999 has metaId 1039, level 59 and star 5.
  return {.id = Id("hero", i),
          .metaId = 1000 + i % 80,
          .level = i % 60,
          .levelExp = i * 977LL,
          .star = i % 6,
          .starExp = 0,
          .skillList = skills,
          .baseCommand = 60 + i % 40,
          .baseStrength = 50 + i % 50,
          .baseWisdom = 40 + i % 60,
          .baseStamina = 100,
          .basePhysique = 77,
          .baseCharm = 51,
          .defaultSkill = New(MSkillData{.id = 3001}),
          .defaultModel = 12,
          .propData = New(MPropHolderData{.propMap = properties})};
}

MPlayerData State() {
  auto items = New(MBagData::DMapItems{});
  // The key and the id inside the value are the same string, here and for heroes and lands, so a
  // state holds each of them twice.
  for (int i = 0; i < 4000; ++i) {
    items->datas.Add(Id("", i), New(MBagItemData{.id = Id("", i),
                                                 .metaId = 20000 + i % 700,
                                                 .count = i % 99,
                                                 .bagType = 1,
                                                 .expireTime = 0,
                                                 .isEquip = i % 4 == 0}));
  }
  auto heroes = New(MHeroModuleData::DMapHeroMap{});
  for (int i = 0; i < 3000; ++i) heroes->datas.Add(Id("hero", i), New(Hero(i)));
  auto lands = New(MLandModuleData::DMapLandMap{});
  // Both coordinates stay below 1,500. Lands 0 and 1,500 share x = 0 but have y = 0 and 750, so no
  // two lie on one tile.
  for (int i = 0; i < 3000; ++i) {
    lands->datas.Add(Id("land", i), New(MLandData{.id = Id("land", i),
                                                  .x = i % 1500,
                                                  .y = i / 2,
                                                  .metaId = 31 + i % 9,
                                                  .cityId = "",
                                                  .armyId = ""}));
  }
  auto bags = New(MBagModuleData::DMapBags{});
  bags->datas.Add(1, New(MBagData{.items = items, .bagType = 1}));
  auto currencies = New(MCurrencyModuleData::DMapCurrencyMap{});
  // LL keeps this from overflowing: from kind 18 on, where the product is 2,222,222,202, it no
  // longer fits in a signed 32-bit number.
  for (int kind = 1; kind <= 20; ++kind) currencies->datas.Add(kind, kind * 123'456'789LL);
  return {.id = 90071,
          .playerInfo = New(MPlayerInfoData{.uid = 90071,
                                            .name = "曹操的使者",
                                            .createTime = 1'600'000'000'000,
                                            .head = "head_12",
                                            .country = "CN",
                                            .level = 17}),
          .currencyModule = New(MCurrencyModuleData{.currencyMap = currencies}),
          .bagModule = New(MBagModuleData{.bags = bags}),
          .heroModule = New(MHeroModuleData{.heroMap = heroes}),
          .LandModule = New(MLandModuleData{.landMap = lands})};
}

// The same types as the full state, with only what has changed filled in: two currencies, the
// count of one item, and in delList the key of an item that is gone.
NotifyDiff Diff() {
  auto currencies = New(MCurrencyModuleData::DMapCurrencyMap{.datas = {{10, 5'000'000}, {11, 73}}});
  auto items = New(MBagData::DMapItems{.datas = {{"a1", New(MBagItemData{.count = 3})}}, .delList = {"a2"}});
  auto bags = New(MBagModuleData::DMapBags{.datas = {{1, New(MBagData{.items = items})}}});
  return {.playerDiffData =
              New(MPlayerData{.currencyModule = New(MCurrencyModuleData{.currencyMap = currencies}),
                              .bagModule = New(MBagModuleData{.bags = bags})})};
}

// Nanoseconds by "write ours", "read theirs" and so on, of each case.
std::map<std::string, std::map<std::string, double>> times;

// The processor's own time, which other programs disturb least.
double Now() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e9 + static_cast<double>(now.tv_nsec);
}

// Keeps its own times beside the library's, since main needs them for the ratios. The lowest
// average of all runs of a case stays: 900, 850 and 870 leave 850. A new entry in the map starts
// at 0, which stands for none yet.
template <class Step>
void Run(benchmark::State& state, const std::string& name, const std::string& what, Step step) {
  double start = Now();
  for (auto _ : state) step();
  double& best = times[name][what];
  double each = (Now() - start) / static_cast<double>(state.iterations());
  best = best ? std::min(best, each) : each;
}

// Nothing is timed here; the steps are registered for later and hold their data through shared
// pointers, so it outlives this call and the message passed in. Both sides start from the same
// bytes, and ours is the message as read back, just as theirs is.
template <class Ours, class Theirs>
void Compare(const std::string& name, const Ours& message) {
  auto bytes = std::make_shared<std::vector<uint8_t>>(Schema::ToBytes(message));
  auto ours = Schema::FromBytes<Ours>(*bytes);
  auto theirs = std::make_shared<Theirs>();
  if (!theirs->ParseFromArray(bytes->data(), static_cast<int>(bytes->size())))
    throw std::logic_error("No agreement");
  auto theirBytes = std::make_shared<std::string>(theirs->SerializeAsString());

  // The registered lambda copies name, what and step, because these are gone when the benchmarks
  // run. ReportAggregatesOnly thins the report only; Run still sees each of the five repetitions.
  auto add = [&](const std::string& what, auto step) {
    benchmark::RegisterBenchmark((name + "/" + what).c_str(),
                                 [=](benchmark::State& state) { Run(state, name, what, step); })
        ->Repetitions(5)
        ->ReportAggregatesOnly();
  };
  // One output is cleared and used again, as text is below, so neither side pays for a new one in
  // each step. The shared pointer also lets a lambda that is not mutable change it.
  add("write ours", [=, writer = std::make_shared<CodedOutputStream>()] {
    writer->Clear();
    Schema::Encode(ours.get(), Ours::schema, *writer);
    benchmark::DoNotOptimize(writer->Bytes().data());
  });
  add("write theirs", [=, text = std::make_shared<std::string>()] {
    theirs->SerializeToString(text.get());
    benchmark::DoNotOptimize(text->data());
  });
  // Each side reads what it wrote itself, into a new message, as the client does.
  add("read ours", [=] { benchmark::DoNotOptimize(Schema::FromBytes<Ours>(*bytes).get()); });
  // The message is freed within the step, as the one above is, so both times include taking it
  // down.
  add("read theirs", [=] {
    auto message = std::make_unique<Theirs>();
    message->ParseFromString(*theirBytes);
    benchmark::DoNotOptimize(message.get());
  });
}

template <class Make>
double MemoryOf(Make make) {
  // The difference has to be taken while held is alive; it goes only after the result is computed.
  // As the numbers are unsigned, make must not leave less in use than before.
  size_t before = mallinfo2().uordblks;
  auto held = make();
  return static_cast<double>(mallinfo2().uordblks - before);
}

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  MPlayerData state = State();
  Compare<MPlayerData, peer::MPlayerData>("state", state);
  Compare<CgItemUse, peer::CgItemUse>("request", {.id = "1600000007919", .count = 3});
  Compare<CgLogin, peer::CgLogin>("login", {.uid = 90071,
                                            .roleId = 3,
                                            .timestamp = 1'600'000'000'000,
                                            .sign = "0123456789abcdef0123456789abcdef",
                                            .language = "zh",
                                            .deviceId = "5f2b7c1e-77aa",
                                            .clientVersion = "1.0.37",
                                            .country = "CN"});
  Compare<GcMovePosEyeshot, peer::GcMovePosEyeshot>("move", {.id = "army7",
                                                             .x = 700,
                                                             .y = 701,
                                                             .sx = 690,
                                                             .sy = 690,
                                                             .dx = 720,
                                                             .dy = 720,
                                                             .timeStart = 1'600'000'000'000,
                                                             .time = 90'000,
                                                             .speed = 1.5f});
  Compare<NotifyDiff, peer::NotifyDiff>("diff", Diff());
  benchmark::RunSpecifiedBenchmarks();

  // Made before the first measurement, so that the bytes do not count as memory of either message.
  std::vector<uint8_t> bytes = Schema::ToBytes(state);
  double ours = MemoryOf([&] { return Schema::FromBytes<MPlayerData>(bytes); });
  double theirs = MemoryOf([&] {
    auto message = std::make_unique<peer::MPlayerData>();
    message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
    return message;
  });
  // Not const, because operator[] may insert. All four steps of a case must have run, as one left
  // out by a filter reads as 0. Theirs is divided by ours, so 800 ns against 200 prints 4.00;
  // memory below is the other way round, where 0.60 means that ours takes less.
  for (auto& [name, taken] : times) {
    std::printf("%-8s written %.2f times as fast, read %.2f times\n", name.c_str(),
                taken["write theirs"] / taken["write ours"], taken["read theirs"] / taken["read ours"]);
  }
  std::printf("state: %.1f MB of memory, %.2f of theirs\n", ours / 1e6, ours / theirs);
}
