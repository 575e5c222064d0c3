// How messages are found: by the game server's ids, and by the gateway's hashed names.
#include <gtest/gtest.h>

#include <set>

#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "gateway/messages/CspbTypes.h"
#include "net/MsgIds.h"
#include "net/MsgParsers.h"
#include "net/PType.h"
#include "net/ProtoHelper.h"
#include "schema/Codec.h"
#include "schema/Files.h"
#include "schema/TableRow.h"
#include "schema/Visit.h"
#include "schema/cspb.h"
#include "schema/messages/alliance.h"
#include "schema/messages/chat.h"
#include "schema/messages/items.h"
#include "schema/messages/session.h"
#include "schema/tables.h"

using namespace Game::Protocols;

// A fixture for the tests that fill the program-wide tables of messages. Those tables outlive a
// test body, and some expectations here need them still empty, so they must not pass from one test
// to the next.
class Registry : public testing::Test {
 protected:
  // The reset lets a test call Init or Initlize anew and still meet unfilled tables. A second Init
  // without it throws, as the first test checks.
  void TearDown() override { Engine::ResetGlobals(); }
};

TEST_F(Registry, GameMessagesHaveTheirIds) {
  Engine::LogCapture log;
  // An id of 0 stands for an unregistered message, both before Init and, afterwards, for a message
  // such as ChatContent that has no id of its own.
  EXPECT_EQ(MsgIds::GetMsgId(CgItemUse::schema), 0) << "before the table is filled";
  MsgIds::Init();
  EXPECT_EQ(MsgIds::GetMsgId(CgItemUse::schema), MsgIds::CgItemUse);
  EXPECT_EQ(MsgIds::GetMsgId(ChatContent::schema), 0);
  EXPECT_TRUE(log.Contains("[MsgDef.GetMsgId]msgType Game.Protocols.ChatContent has not been register"));
  EXPECT_THROW(MsgIds::Init(), std::logic_error);

  for (const Schema::Section& section : Schema::Files::messages.sections) {
    for (const Schema::Description* message : section.records) {
      // Messages without an id cannot be found by number, so the round trip below does not apply
      // to them.
      if (!message->id) continue;
      EXPECT_EQ(MsgIds::GetMsgId(*message), message->id);
      // No bytes are still a valid message with its fields at their defaults, so the empty input
      // tests the choice of the class alone.
      EXPECT_EQ(MsgParsers::ParseMsg(message->id, {}).Description(), message) << message->name;
      if (!message->name.starts_with("Cg")) continue;
      // The id of a request fixes that of its reply: a Cg message with id n needs a Gc message at
      // n + 1. A new request whose next number is free or taken by another Cg message fails here.
      IMessage reply = MsgParsers::ParseMsg(message->id + 1, {});
      ASSERT_TRUE(reply) << message->name;
      EXPECT_TRUE(reply.Description()->name.starts_with("Gc"));
    }
  }
}

TEST_F(Registry, MessagesComeOutOfTheirIdAndBytes) {
  IMessage message = MsgParsers::ParseMsg(103, Schema::ToBytes(GcEnterMap{.x = 3, .y = 5}));
  ASSERT_TRUE(message.As<GcEnterMap>());
  EXPECT_EQ(message.As<GcEnterMap>()->y, 5);
  EXPECT_FALSE(message.As<CgEnterMap>()) << "another class with the same fields";
  // An unknown id gives an empty message and no exception, so a caller has to test the result
  // before using it.
  EXPECT_FALSE(MsgParsers::ParseMsg(5, {}));
  EXPECT_TRUE(MsgParsers::ParseMsg(446, {}).Is<CgAllianceAuctionClose>());
  // 0x08 is the tag of field 1 as a varint, (1 << 3) | 0, and the value that should follow is cut
  // off.
  EXPECT_THROW(MsgParsers::ParseMsg(103, std::vector<uint8_t>{0x08}), InvalidProtocolBufferException);
}

TEST_F(Registry, GatewayMessagesAreKnownByTheHashOfTheirName) {
  EXPECT_EQ(PType::BKDRHash(""), 0);
  // Each step multiplies the hash by 131 and adds the next character: 97 * 131 * 131 + 98 * 131 +
  // 99 = 1677554.
  EXPECT_EQ(PType::BKDRHash("abc"), 1677554);
  // Seven letters overflow 32 bits, and the expected id is what remains modulo 2^32. A wider or
  // signed type would give other ids.
  EXPECT_EQ(PType::BKDRHash("AuthReq"), 3607879254);
  // In UTF-8 this character takes three bytes, but it is a single UTF-16 unit, so the hash is the
  // unit itself.
  EXPECT_EQ(PType::BKDRHash("\u4E2D"), 0x4E2D) << "by UTF-16 units";
  EXPECT_THROW(PType::FindType("cspb.AuthReq"), std::runtime_error);

  CspbTypes_struct::Initlize();
  EXPECT_EQ(PType::MsgName2ID("HeartBeatReq"), 1241063862);
  // The way back from an id gives the bare name, while FindType wants it with the "cspb." in
  // front.
  EXPECT_EQ(PType::MsgID2Name(3070047752), "SyncDataAck");
  EXPECT_TRUE(PType::CreateInstance(PType::FindType("cspb.SyncDataAck")).Is<cspb::SyncDataAck>());
  EXPECT_TRUE(PType::FindType("cspb.ErrCode").enumeration);
  // Enumerations can be found as types but get no message id, so asking for one throws.
  EXPECT_THROW(PType::MsgName2ID("ErrCode"), std::out_of_range);

  size_t messages = 0, enumerations = 0;
  std::set<uint32_t> ids;
  for (const Schema::Section& section : Schema::Files::cspb.sections) {
    messages += section.records.size();
    enumerations += section.enumerations.size();
    // MsgName2ID throws for a name that is not registered, so this loop also proves that each
    // described message is known.
    for (auto* message : section.records) ids.insert(PType::MsgName2ID(std::string(message->name)));
  }
  EXPECT_EQ(messages, 792);
  EXPECT_EQ(enumerations, 48);
  // The set keeps equal ids once. A smaller size means that two names share a hash and could not
  // be told apart on arrival.
  EXPECT_EQ(ids.size(), messages) << "two names with one id";
}

TEST_F(Registry, AMessageTravelsWithItsName) {
  CspbTypes_login::Initlize();
  // One byte holds the length of the full name, 14 or 0x0E for "cspb.LogoutReq". The name follows,
  // then the message: tag 8 and the value 7, which the text below spells \b and \a.
  std::vector<uint8_t> bytes = ProtoHelper::EncodeWithName(cspb::LogoutReq{.playerID = 7});
  EXPECT_EQ(std::string(bytes.begin(), bytes.end()),
            "\x0E"
            "cspb.LogoutReq\b\a");
  std::string name;
  EXPECT_EQ(ProtoHelper::DecodeWithName(bytes, name).As<cspb::LogoutReq>()->playerID, 7);
  EXPECT_EQ(name, "LogoutReq");
  // Of the 14 letters promised by the first byte only 8 are there.
  EXPECT_THROW(ProtoHelper::DecodeWithName(std::span(bytes).first(9), name), std::runtime_error);

  // 255 is the longest name whose length fits into the one byte. A LogoutReq with default fields
  // adds no bytes, hence 1 + 255 = 256.
  std::string longName(255, 'x');
  // The name is captured by reference, so the letter added below changes what the next encoding
  // sees.
  PType::RegisterFunctionGetRealType([&](const IMessage&) { return PType::Type(longName); });
  EXPECT_EQ(ProtoHelper::EncodeWithName(cspb::LogoutReq{}).size(), 256);
  longName += 'x';
  EXPECT_THROW(ProtoHelper::EncodeWithName(cspb::LogoutReq{}), std::runtime_error);
}

// Paths of state changes name fields by these places; they differ from the numbers on the wire.
TEST(ModelsSchema, FieldsKeepTheirPlaces) {
  using namespace ModelsSchema;
  EXPECT_EQ(static_cast<int>(Player::soldierModule), 7);
  EXPECT_EQ(static_cast<int>(Player::guideInfo), 18);
  EXPECT_EQ(static_cast<int>(BagItem::otherProp), 11);
  EXPECT_EQ(static_cast<int>(SceneArmy::initPower), 18);
  EXPECT_EQ(static_cast<int>(ModelsSchema::Alliance::auction), 9);
  EXPECT_EQ(RecordOf(Player::LandModule).names[static_cast<size_t>(Player::LandModule)], "LandModule");
}

TEST(Tables, RowsAreDescribedInTheOrderOfLoading) {
  auto tables = Schema::Files::configuration;
  // The assertion ends the test here if rows are missing, before the fixed indices below read past
  // the end.
  ASSERT_GE(tables.size(), 53);
  // Positions count from 1 and indices from 0, so tables[30] is the table loaded as the 31st.
  for (int32_t position = 1; position <= 53; ++position)
    EXPECT_EQ(tables[position - 1].loadPosition, position);
  EXPECT_EQ(tables[30].row, &Game::Meta::Columns::MetaItem::schema);
  EXPECT_EQ(tables[46].keyColumn, -1) << "MetaSetting has one row";
  EXPECT_EQ(tables[27].row->names[static_cast<size_t>(tables[27].keyColumn)], "name") << "MetaSkilllGroup";

  // A tuple column is filled in place.
  Game::Meta::Columns::MetaSetting row;
  const Schema::Description& schema = row.schema;
  // Names and fields run in parallel, so the index of a name is also that of its field.
  auto column = std::ranges::find(schema.names, "initialProperty") - schema.names.begin();
  const Schema::Field& field = schema.fields[static_cast<size_t>(column)];
  char* tuples = Schema::ResizeTuples(reinterpret_cast<char*>(&row) + field.offset, *field.record, 2);
  // The value needs more than 32 bits, so a column filled or read too narrowly would lose it.
  int64_t value = 1LL << 40;
  // The second tuple begins one record size after the first, and the offset of field 1 leads to
  // its member b.
  std::memcpy(tuples + field.record->size + field.record->fields[1].offset, &value, sizeof(value));
  EXPECT_EQ(row.initialProperty.at(1).b, value);
}

// By its form the build knows which tables were made for other columns.
TEST(Tables, ARowWhoseColumnsChangeHasAnotherForm) {
  Schema::Description row = Game::Meta::Columns::MetaBuilding::schema;
  std::vector fields(row.fields.begin(), row.fields.end());
  std::vector names(row.names.begin(), row.names.end());
  // The description only views its fields and names. Pointing it at these copies keeps the edits
  // below away from the shared schema.
  row.fields = fields;
  row.names = names;
  std::set forms{Schema::FormOf(row)};
  // Names move along with their fields, so only the order of the columns differs.
  std::swap(fields[0], fields[2]);
  std::swap(names[0], names[2]);
  forms.insert(Schema::FormOf(row));
  fields[0].kind = Schema::KindOf(Schema::Shape::Plain, Schema::Type::Double);
  forms.insert(Schema::FormOf(row));
  row.fields = row.fields.first(fields.size() - 1);
  forms.insert(Schema::FormOf(row));
  // The changes add up: the row as it is, reordered, with another type in its first column, and
  // without its last field. Each has to give a form of its own.
  EXPECT_EQ(forms.size(), 4);
}
