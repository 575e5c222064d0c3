// Bytes from outside, wrong in every way: reading them ends in a message or in the one error, and a message
// that was read can be written and read again. The entry point is the one that fuzzers call.
#include <gtest/gtest.h>

#include <random>

#include "schema/Codec.h"
#include "schema/RecordJson.h"
#include "schema/cspb.h"
#include "schema/messages/session.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const Schema::Description* const classes[] = {
      &Game::Protocols::GcLogin::schema, &Game::Protocols::MSampleData::schema, &cspb::MailContentNtf::schema,
      &cspb::UnifyPlayerInfo::schema, &cspb::ActvModuleUnion::schema};
  if (!size) return 0;
  const Schema::Description& schema = *classes[data[0] % std::size(classes)];
  auto read = [&](std::span<const uint8_t> bytes) {
    CodedInputStream reader(bytes);
    return IMessage(Schema::Read(schema, reader), schema);
  };
  auto readAgain = [&](const IMessage& message) {
    CodedOutputStream writer;
    message.Encode(writer);
    return read(writer.Bytes());
  };
  IMessage message;
  try {
    message = read({data + 1, size - 1});
  } catch (const InvalidProtocolBufferException&) {
    return 0;
  }
  // The first time, map entries of nothing but defaults get lost.
  IMessage again = readAgain(message);
  if (!Schema::Equal(again, readAgain(again))) std::abort();
  return 0;
}

namespace {

std::vector<uint8_t> Sample() {
  using namespace Game::Protocols;
  using S = MSampleData;
  auto value = Schema::New(MSimpleValueData{.value = "中文"});
  return Schema::ToBytes(
      S{.id = "a",
        .intField = -1,
        .floatField = 1.5f,
        .modelField = value,
        .listField = Schema::New(S::DListListField{.datas = {1, 2, 300}}),
        .setField = Schema::New(S::DSetSetField{.datas = {"x", ""}}),
        .setField2 = Schema::New(S::DSetSetField2{.datas = {value, nullptr}}),
        .mapField = Schema::New(S::DMapMapField{.datas = {{7, 9}, {0, 1}}, .delList = {5}}),
        .mapField2 = Schema::New(S::DMapMapField2{.datas = {{"k", value}}})});
}

}  // namespace

TEST(Fuzz, AnyBytesEndInAMessageOrTheError) {
  std::mt19937 random(1);
  const std::vector<uint8_t> seed = Sample();
  for (int round = 0; round < 20'000; ++round) {
    std::vector<uint8_t> bytes = seed;
    bytes.insert(bytes.begin(), static_cast<uint8_t>(random()));
    for (unsigned changes = random() % 4; changes > 0; --changes) {
      auto at = bytes.begin() + static_cast<ptrdiff_t>(random() % bytes.size());
      static const uint8_t telling[] = {0, 1, 2, 8, 10, 0x7F, 0x80, 0xFF};
      switch (random() % 4) {
        case 0:
          *at = telling[random() % std::size(telling)];
          break;
        case 1:
          bytes.insert(at, telling[random() % std::size(telling)]);
          break;
        case 2:
          bytes.erase(at, std::min(at + static_cast<ptrdiff_t>(1 + random() % 6), bytes.end()));
          break;
        default:
          *at = static_cast<uint8_t>(random());
      }
      if (bytes.empty()) break;
    }
    LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
  }
}

TEST(Fuzz, CostGrowsWithTheInputOnly) {
  // Elements that never follow one another, in lists and maps, each as small as can be.
  std::vector<uint8_t> bytes;
  for (int i = 0; i < 300'000; ++i) {
    uint8_t low = static_cast<uint8_t>(i & 0x7F), middle = static_cast<uint8_t>(i >> 7 & 0x7F);
    bytes.insert(bytes.end(),
                 {0x0A, 0x04, 0x08, static_cast<uint8_t>(low | 0x80), static_cast<uint8_t>(middle | 0x80),
                  static_cast<uint8_t>(i >> 14), 0x1A, 0x00});
  }
  EXPECT_EQ(Schema::FromBytes<cspb::PlayerCounterNtf>(bytes)->counter.Count(), 300'000);
  EXPECT_EQ(Schema::FromBytes<cspb::GMReq>(bytes)->args.size(), 300'000);
  // A length is believed only as far as there are bytes.
  EXPECT_THROW(Schema::FromBytes<cspb::GMReq>(std::vector<uint8_t>{0x0A, 0xFF, 0xFF, 0xFF, 0x7F, 1}),
               InvalidProtocolBufferException);
}
