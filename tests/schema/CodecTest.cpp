// The bytes that the game's peers and stored files rely on.
#include <gtest/gtest.h>
#include <malloc.h>

#include <atomic>
#include <thread>

#include "engine/base/Text.h"
#include "schema/Codec.h"
#include "schema/cspb.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/session.h"

namespace {

using namespace Game::Protocols;
using Schema::FromBytes;
using Schema::New;
using Schema::ToBytes;

// Puts a space before every byte but the first, so {0x0A, 0x01} gives "0A 01" and no bytes give
// "". Four chars hold the space, two digits and the closing zero.
std::string Hex(std::span<const uint8_t> bytes) {
  std::string text;
  for (uint8_t byte : bytes) {
    char digits[4];
    std::snprintf(digits, sizeof(digits), text.empty() ? "%02X" : " %02X", byte);
    text += digits;
  }
  return text;
}

// Goes back from the text that Hex writes, three characters a step: "08 01" has five, so steps at
// 0 and 3 give two bytes. What stands between the pairs isn't looked at.
std::vector<uint8_t> FromHex(std::string_view text) {
  std::vector<uint8_t> bytes;
  for (size_t at = 0; at + 1 < text.size(); at += 3) {
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(text.substr(at, 2)), nullptr, 16)));
  }
  return bytes;
}

// The count is set, though to 0, so it must be written as an empty wrapper, 12 80 80 80 80 00, and
// not be left out.
MSoldierModuleData::DMapSoldierMap SoldierWithoutCount() {
  return {.datas = {{101, New(MSoldierData{.soldierId = 101, .count = 0})}}};
}

}  // namespace

// The messages are encoded while the table is built and then compared as text, so that a failure
// shows both rows of bytes.
TEST(Codec, WritesTheBytesThatPeersExpect) {
  struct Case {
    std::vector<uint8_t> written;
    // In capitals with single spaces, exactly as Hex prints, since the texts themselves are
    // compared.
    const char* bytes;
  };
  using Sample = MSampleData;
  // Lengths of nested records and packed lists take five bytes here even when small: seven bits a
  // byte, lowest first, so 82 80 80 80 00 is 2. Texts have short ones: 03 before "abc". An outer
  // length counts the padded inner ones: a map entry 08 07 10 09 makes four bytes, but the map
  // around it has 0x90, or 16, with six for the entry's head and six for the empty delList.
  Case cases[] = {
      // Numbers and texts; what is at its default is left out.
      {ToBytes(CgLogin{}), ""},
      {ToBytes(CgLogin{.device = AccountEnums::DeviceType::IOS}), "28 01"},
      {ToBytes(CgReconnect{.roleId = 1LL << 32}), "10 80 80 80 80 10"},
      {ToBytes(cspb::AuthReq{.userType = "anonymous", .clientState = 1}),
       "0A 09 61 6E 6F 6E 79 6D 6F 75 73 30 01"},
      {ToBytes(cspb::AuthAck{.errCode = static_cast<cspb::ErrCode>(-1)}), "08 FF FF FF FF FF FF FF FF FF 01"},
      {ToBytes(cspb::LoginAck{.errCode = cspb::ErrCode::ErrCodeServerNotFound}), "18 05"},
      // Wrappers: present with a default differs from absent.
      {ToBytes(MPlayerData{.id = 5}), "0A 82 80 80 80 00 08 05"},
      {ToBytes(Sample{.intField = 0}), "12 80 80 80 80 00"},
      {ToBytes(Sample{.floatField = -0.0f}), "22 80 80 80 80 00"},
      {ToBytes(Float{.value = 1}), "0D 00 00 80 3F"},
      {ToBytes(Double{.value = 1}), "09 00 00 00 00 00 00 F0 3F"},
      {ToBytes(MSimpleValueData{.value = "abc"}), "0A 85 80 80 80 00 0A 03 61 62 63"},
      {ToBytes(MRewardData{.type = 3, .code = 1001, .amount = 5}),
       "0A 82 80 80 80 00 08 03 12 83 80 80 80 00 08 E9 07 1A 82 80 80 80 00 08 05"},
      // Containers.
      {ToBytes(Sample{.mapField = New(Sample::DMapMapField{.datas = {{7, 9}}})}),
       "6A 90 80 80 80 00 0A 84 80 80 80 00 08 07 10 09 12 80 80 80 80 00"},
      {ToBytes(Sample::DMapMapField{.datas = {{0, 9}}}), "0A 82 80 80 80 00 10 09 12 80 80 80 80 00"},
      {ToBytes(
           Sample::DMapMapField2{.datas = {{"k", New(MSimpleValueData{.value = "abc"})}}, .delList = {"x"}}),
       "0A 94 80 80 80 00 0A 01 6B 12 8B 80 80 80 00 0A 85 80 80 80 00 0A 03 61 62 63 12 01 78"},
      {ToBytes(SoldierWithoutCount()),
       "0A 96 80 80 80 00 08 65 12 8E 80 80 80 00 0A 82 80 80 80 00 08 65 12 80 80 80 80 00 12 80 80 80 80 "
       "00"},
      {ToBytes(MSoldierModuleData::DMapSoldierMap{.delList = {101}}), "12 81 80 80 80 00 65"},
      {ToBytes(MPropHolderData::DMapPropMap{.datas = {{3, 1.5}}}),
       "0A 8B 80 80 80 00 08 03 11 00 00 00 00 00 00 F8 3F 12 80 80 80 80 00"},
      {ToBytes(Sample::DListListField{.datas = {1, 2, 300}}), "0A 84 80 80 80 00 01 02 AC 02"},
      {ToBytes(Sample::DListListField2{.datas = {nullptr}}), "0A 80 80 80 80 00"},
      {ToBytes(Sample::DSetSetField{.datas = {"a", "a"}}), "0A 01 61 0A 01 61"},
      // Packed lists stand there even when empty; texts one by one.
      {ToBytes(cspb::BuffListReq{}), "0A 80 80 80 80 00"},
      {ToBytes(cspb::BuffListReq{.categories = {1, 300}}), "0A 83 80 80 80 00 01 AC 02"},
      {ToBytes(cspb::GMReq{.args = {"a", "", "b"}}), "0A 01 61 0A 00 0A 01 62"},
      {ToBytes(cspb::PlayerInfo{.unifyInfo = New(cspb::UnifyPlayerInfo{})}), "0A 80 80 80 80 00"},
      {ToBytes(cspb::UseItem{.CfgID = 5, .customCtx = {{"a", "b"}}}),
       "08 05 1A 86 80 80 80 00 0A 01 61 12 01 62"},
      {ToBytes(cspb::GetPlayerHeadInfoAck{.heads = {{5, nullptr}}}), "12 82 80 80 80 00 08 05"},
      // A reply without bytes differs from one with none inside.
      {ToBytes(BizResponse{.msgType = 1201}), "08 B1 09"},
      {ToBytes(BizResponse{.msgData = std::vector<uint8_t>()}), "12 00"},
  };
  for (const Case& one : cases) EXPECT_EQ(Hex(one.written), one.bytes);

  // The first case where the length needs more than its lowest seven bits: 200 is 72 + 1 * 128, so
  // C8 (72 with the continuation bit), then 81, then padding. WriteMessage puts no tag before it,
  // so the length is the first five bytes.
  CodedOutputStream writer;
  writer.WriteMessage([](CodedOutputStream& body) { body.WriteRawBytes(std::vector<uint8_t>(200)); });
  EXPECT_EQ(Hex(writer.Bytes().first(5)), "C8 81 80 80 00");
}

TEST(Codec, ReadsWhatPeersSend) {
  // The nested record has a length of one byte and nothing inside: reading must take short lengths
  // as well as the padded ones, and still make a record for it.
  auto info = FromBytes<cspb::PlayerInfo>(FromHex("0A 00 10 03 10 04"));
  EXPECT_TRUE(info->unifyInfo);
  EXPECT_EQ(info->freeChangeNameTimes, 4) << "the last one counts";

  // A nested record that comes twice is replaced, not merged.
  auto player = FromBytes<cspb::UnifyPlayerInfo>(FromHex("12 03 0A 01 61 12 02 10 07"));
  // The first head brought only the name "a", the second only the number 7. Had they been merged,
  // the name would still be there.
  EXPECT_EQ(player->head->avatarCfgID, 7);
  EXPECT_EQ(player->head->name, "");

  // A known number in another form, and unknown fields of every form, are passed over.
  EXPECT_TRUE(FromBytes<cspb::BuffListReq>(FromHex("08 01"))->categories.empty());
  // In order: a varint, eight fixed bytes, a length with one byte, four fixed bytes, and a group
  // from 33 to 34 with a field inside. 07 has a wire type that stands for nothing and is passed
  // over alone. If any of them took a byte too many or too few, the last field would be lost.
  auto shield = FromBytes<cspb::ActiveShieldAck>(
      FromHex("10 05 19 00 00 00 00 00 00 00 00 22 01 00 2D 00 00 00 00 33 08 01 34 07 88 00 02"));
  // 88 00 is the tag 08 spread over two bytes, so tags must be compared by value and not by their
  // first byte.
  EXPECT_EQ(static_cast<int>(shield->errCode), 2) << "also behind a tag in a longer form";

  // A wrapper that didn't come stays null, while one that came with no bytes inside, as in 0A 00
  // below, is there and holds 0.
  auto vip = FromBytes<MVipModuleData>(FromHex("0A 82 80 80 80 00 08 03"));
  EXPECT_EQ(vip->vipLevel, 3);
  EXPECT_FALSE(vip->vipExp);
  EXPECT_EQ(FromBytes<MVipModuleData>(FromHex("0A 00"))->vipLevel, 0);
  // Field 1 is known but comes as four fixed bytes instead of a varint. They are skipped, not
  // reinterpreted, and the value keeps its default.
  EXPECT_EQ(FromBytes<Int>(FromHex("0D 00 00 80 3F"))->value, 0);

  // An entry without value, one without key, and one without both, which is none.
  EXPECT_EQ(FromBytes<cspb::GetPlayerHeadInfoAck>(FromHex("12 02 08 05"))->heads.At(5), nullptr);
  // The first entry has only the value 7, so its key is 0. The second is empty; if it counted, it
  // would have key 0 too and be refused as the same key twice.
  auto counters = FromBytes<cspb::PlayerCounterNtf>(FromHex("0A 02 10 07 0A 00"))->counter;
  EXPECT_EQ(counters.Count(), 1);
  EXPECT_EQ(counters.At(0), 7);

  // FF can't occur in UTF-8. It is replaced by U+FFFD, and the message is still accepted.
  EXPECT_EQ(FromBytes<cspb::ChangeNameReq>(FromHex("0A 02 61 FF"))->name, "a\uFFFD");

  // Decoding into a record that is already filled starts from the defaults, even when there is no
  // input at all.
  GcLogin login{.playerData = New(MPlayerData{})};
  CodedInputStream nothing({});
  Schema::Decode(&login, GcLogin::schema, nothing);
  EXPECT_FALSE(login.playerData) << "reading replaces all that was there";
}

TEST(Codec, RefusesWhatIsNoMessage) {
  struct Case {
    const char* bytes;
    // Only a part of the exception's text, looked for with find.
    const char* error;
  };
  constexpr const char* truncated = "the input ended unexpectedly";
  // Each row is read as a class whose field 1 is a map. 0A 05 promises five bytes where two
  // follow; 11 needs eight fixed bytes; a varint may have ten bytes, so the eleventh is too many;
  // FF FF FF FF 0F is -1 as a 32-bit size. 14 ends group 2 that never began, and 13 1C begins
  // group 2 but ends group 3.
  for (auto [bytes, error] : std::initializer_list<Case>{
           {"0A 02 08 01 0A 02 08 01", "same key"},
           {"0A 05 08 01", truncated},
           {"0A 04 08 01 10 80", truncated},
           {"08", truncated},
           {"80", truncated},
           {"11 00", truncated},
           {"00 01", "invalid tag (zero)"},
           {"10 FF FF FF FF FF FF FF FF FF FF 01", "malformed varint"},
           {"0A FF FF FF FF 0F", "negative size"},
           {"14", "missing"},
           {"13 1C", "Mismatched end-group tag. Started with field 2; ended with field 3"},
           {"13", truncated},
       }) {
    try {
      FromBytes<cspb::PlayerCounterNtf>(FromHex(bytes));
      // Reached only when nothing was thrown. An exception of another type isn't caught here and
      // fails the test as well.
      ADD_FAILURE() << bytes << " was read";
    } catch (const InvalidProtocolBufferException& problem) {
      EXPECT_NE(std::string_view(problem.what()).find(error), std::string::npos)
          << bytes << ": " << problem.what();
    }
  }
  // Each 0x13 opens one more group inside the last, over a million deep. The reader has to give up
  // with its own exception; a call for each level without a limit would run out of stack.
  std::vector<uint8_t> groups(1 << 20, 0x13);
  EXPECT_THROW(FromBytes<CgClose>(groups), InvalidProtocolBufferException);
}

TEST(Codec, AChoiceHoldsOneField) {
  cspb::ActvModuleUnion module;
  module.SetquestList(New(cspb::QuestListModule{}));
  module.Setrank(New(cspb::RankModule{}));
  // Setting the rank pushed the quest list out, as both share one place.
  EXPECT_FALSE(module.questList());
  // 0x32 is field 6 with a length, so it is the rank that was written.
  EXPECT_EQ(ToBytes(module)[0], 0x32);
  // Resetting a member that isn't the current one must leave the current one alone.
  module.ResetquestList();
  EXPECT_TRUE(module.rank());
  module.Setrank(nullptr);
  EXPECT_TRUE(module.ShouldSerializerank()) << "current, without a record";
  EXPECT_TRUE(ToBytes(module).empty());
  EXPECT_TRUE(FromBytes<cspb::ActvModuleUnion>({})->ShouldSerializeexchangeList());
  EXPECT_TRUE(FromBytes<cspb::ActvModuleUnion>(FromHex("1A 00 2A 00"))->daysQuestList());

  cspb::MailTextArg argument;
  // Choosing a number at its default makes it current, but nothing is written for it, so the
  // choice doesn't survive the way to a peer. The -3 below does.
  argument.Seti32v(0);
  EXPECT_TRUE(argument.ShouldSerializei32v());
  EXPECT_TRUE(ToBytes(argument).empty());
  argument.Seti32v(-3);
  EXPECT_EQ(FromBytes<cspb::MailTextArg>(ToBytes(argument))->i32v(), -3);
  // Unlike the null rank above, which stays current, a null here leaves nothing chosen, the same
  // state as after reading no bytes.
  argument.Setcoordv(nullptr);
  EXPECT_EQ(argument.value.current, 0) << "no record among numbers and texts is none";
  EXPECT_EQ(FromBytes<cspb::MailTextArg>({})->value.current, 0);
}

// The stream grows in the middle of some of them.
TEST(Codec, TextsAreWholeWhereverTheyStand) {
  // With walls between the free places it has to move then.
  std::vector<std::unique_ptr<char[]>> places, walls;
  for (int i = 0; i < 200; i++) {
    places.push_back(std::make_unique<char[]>(4096));
    walls.push_back(std::make_unique<char[]>(2000));
  }
  // Frees only the large blocks. The walls live until the test ends and keep neighbouring holes
  // from joining, so a buffer that outgrows one can't simply extend into the next.
  places.clear();
  // The name starts a little before or after 4096 bytes, depending on the length of the id, and
  // each length is tried with every size of name.
  for (size_t before = 3950; before < 4100; before++)
    for (size_t size : {0, 1, 5, 12, 20, 32, 33, 80}) {
      SCOPED_TRACE(Engine::Format("{0} bytes after {1}", {size, before}));
      const MSceneCityData city{.id = std::string(before, 'i'), .name = std::string(size, 'n')};
      std::vector<uint8_t> bytes;
      ASSERT_NO_THROW(bytes = ToBytes(city));
      auto read = FromBytes<MSceneCityData>(bytes);
      EXPECT_EQ(read->id, city.id);
      EXPECT_EQ(read->name, city.name);
    }
}

// A message as large as a player's state, of which one holder keeps every hundredth land.
TEST(Codec, RecordsOfALargeMessageOutliveIt) {
  auto lands = New(MLandModuleData::DMapLandMap{});
  for (int i = 0; i < 5000; ++i) {
    std::string id = "land" + std::to_string(i);
    lands->datas.Add(id, New(MLandData{.id = id, .x = i, .cityId = std::string(30, 'c')}));
  }
  // The original lands and these bytes stay until the end of the test, so they weigh the same in
  // both measurements of memory below.
  std::vector<uint8_t> bytes = ToBytes(MPlayerData{.LandModule = New(MLandModuleData{.landMap = lands})});

  // Reads the whole message, copies shared pointers to 50 of its 5000 lands and drops the rest on
  // return. Those lands must stay whole without the message, and entry j is land j * 100.
  auto keepSome = [&] {
    std::vector<std::shared_ptr<MLandData>> kept;
    auto player = FromBytes<MPlayerData>(bytes);
    for (int i = 0; i < 5000; i += 100) {
      kept.push_back(*player->LandModule->landMap->datas.Find("land" + std::to_string(i)));
    }
    return kept;
  };
  // Taken before the first keepSome, so that whatever its records leave behind shows up as growth.
  size_t before = mallinfo2().uordblks;
  std::vector<std::thread> threads;
  std::atomic<int> wrong = 0;
  for (int i = 0; i < 4; ++i) {
    // The message is read on this thread, but the thread that checks the lands owns them and
    // releases them when it ends. Memory thus goes back on another thread than the one that took
    // it.
    threads.emplace_back([&wrong, kept = keepSome()] {
      for (size_t j = 0; j < kept.size(); ++j) {
        wrong += kept[j]->id != "land" + std::to_string(j * 100) || kept[j]->cityId != std::string(30, 'c');
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(wrong, 0);
  threads.clear();
  // The margin is for small things such as the vector's own storage, which clear() keeps.
  EXPECT_LT(mallinfo2().uordblks, before + 100'000) << "the memory of all is back";

  // Comes after the measurement because it holds its memory on purpose: these records are released
  // only while the program shuts down, and that must still work.
  static auto endingWithTheProgram = keepSome();
}
