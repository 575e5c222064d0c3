// A game server that makes no sense: every message that the client knows, with any content, told by itself and as an
// answer, while screens are open. MESSAGES=100000 SEED=5 ./test entry/troubles says more, and other things.
#include <random>

#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/messages/envelopes.h"
#include "tests/entry/ServerWorldClient.h"
#include "tests/entry/Wanderer.h"
#include "tools/standins/Script.h"

namespace HotFix_Project {
namespace {

using Engine::Json;
using Schema::Description, Schema::Field, Schema::Shape, Schema::Type;

// Half of what it says are things that there are, so that it is not dismissed at once.
class Nonsense {
 public:
  // Each choice is drawn from this one generator, so the same seed and the same things learnt give
  // the same messages again.
  explicit Nonsense(uint64_t seed) : random(seed) {}

  // Walks the value to its leaves and keeps each number and text under the name of the field that
  // holds it. From {"level":[5,7]} it keeps "5" and "7" under "level", and "level" itself under
  // "key", from which the keys of maps are drawn later. What occurs twice is kept twice, and so is
  // drawn more often.
  void Learn(const Json& value, const std::string& name = "") {
    for (const auto& [member, inner] : value.Members()) {
      Learn(inner, member);
      if (value.GetKind() == Json::Kind::Object) words["key"].push_back(member);
    }
    for (const Json& item : value.Items()) Learn(item, name);
    if (value.GetKind() == Json::Kind::Number || value.GetKind() == Json::Kind::Text)
      words[name].push_back(value.AsText());
  }

  // Builds the content as JSON first and then reads it into a new record of this schema, so the
  // drawing of values needs no code for single message types.
  IMessage Message(const Description& schema) {
    IMessage message(Schema::New(schema), schema);
    Schema::FromJson(Record(schema, 0), message.Record(), schema);
    return message;
  }
  // Gives 0 to count - 1, so Chance(4) == 0 holds about once in four times. The count must not be
  // 0, since it is the divisor.
  size_t Chance(size_t count) { return random() % count; }

 private:
  Json Record(const Description& schema, int32_t depth) {
    Json record = Json::Object();
    // One record in four is sparse and has about a quarter of its fields; the others have about
    // seven in eight. A field that is passed over isn't set at all, which is not the same as an
    // empty value.
    const bool isSparse = Chance(4) == 0;
    for (size_t place = 0; place < schema.fields.size(); place++)
      if (isSparse ? Chance(4) == 0 : Chance(8) != 0)
        record.Set(std::string(schema.names[place]),
                   Value(schema.fields[place], std::string(schema.names[place]), depth));
    return record;
  }
  Json Value(const Field& field, const std::string& name, int32_t depth) {
    if (field.Shape() == Shape::Map) {
      Json map = Json::Object();
      // A map's entry is described by a record of two fields, first the key and then the value.
      // The key is drawn under the name "key", so it is often a member name that was heard in real
      // data.
      for (size_t count = Count(depth); count > 0; count--)
        map.Set(One(field.record->fields[0], "key", depth + 1).AsText(),
                One(field.record->fields[1], name, depth + 1));
      return map;
    }
    if (field.Shape() != Shape::List) return One(field, name, depth);
    Json list = Json::Array();
    for (size_t count = Count(depth); count > 0; count--) list.Add(One(field, name, depth + 1));
    return list;
  }
  size_t Count(int32_t depth) {
    // The deeper the list, the fewer of these counts are open to it: all six at depth 0, up to 7
    // at depth 1, up to 3 at depth 2, and up to 2 from depth 3 on. Without this, nested lists
    // would multiply beyond measure.
    constexpr size_t counts[] = {0, 1, 2, 3, 7, 40};
    if (depth == 0 && Chance(60) == 0) return 2000;
    return counts[Chance(std::size(counts) - std::min(depth, 3))];
  }
  Json One(const Field& field, const std::string& name, int32_t depth) {
    switch (field.Type()) {
      case Type::Record:
        // Descriptions may contain themselves, so below depth 6 an empty value ends the descent.
        // Each record and each list adds one to the depth.
        return depth > 6 ? Json() : Record(*field.record, depth + 1);
      case Type::Bool:
        return Chance(2) == 0;
      case Type::Text:
      case Type::Bytes:
        return Text(name);
      case Type::Enum:
        return Chance(8) == 0 ? Any({-1, 1000, 2147483647})
                              : field.enumeration->members[Chance(field.enumeration->members.size())].value;
      case Type::Float:
      case Type::Double:
        return Chance(2) ? Number(name) : Json(Any({0.0, -1.0, 0.5, 1e9, -1e30, 3e38}));
      case Type::Int64:
      case Type::SInt64:
        // A quarter of the wide numbers are ones that mostly don't fit 32 bits; the rest are drawn
        // like narrow ones.
        if (Chance(4) == 0)
          return Any<int64_t>({std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::min(),
                               1'000'000'000'000, -5});
        [[fallthrough]];
      default:
        return Number(name);
    }
  }
  template <class T>
  T Any(std::initializer_list<T> all) {
    return all.begin()[Chance(all.size())];
  }
  // Once in eight times it takes a known "id" instead, so that real ids turn up in fields where
  // they don't belong. It gives null for a name that was never heard. A list in words is never
  // empty, as it is made only when something is put into it.
  const std::string* Known(const std::string& name) {
    auto found = words.find(Chance(8) == 0 ? "id" : name);
    return found == words.end() ? nullptr : &found->second[Chance(found->second.size())];
  }
  Json Number(const std::string& name) {
    // Words are kept as text, so the way back to a number leads through Json. Two times in three a
    // known word is taken, otherwise one of the numbers below, among them both ends of the 32-bit
    // range.
    if (const std::string* known = Known(name); known && Chance(3) != 0) return Json(*known).AsInt();
    return Any<int64_t>({0, 1, 2, 3, 10, 99999, -1, 2147483647, -2147483647 - 1, 16777216, 1500, 7});
  }
  Json Text(const std::string& name) {
    if (const std::string* known = Known(name); known && Chance(3) != 0) return *known;
    // The control characters need their length of 8 beside them, because the first one is a zero
    // byte and would otherwise end the text.
    static const std::string texts[] = {"",
                                        "0",
                                        "-1",
                                        "99999999999999999999",
                                        std::string("\x00\x01\x07\x1b\n\r\t\x7f", 8),
                                        "{0}{1}{99}{",
                                        "[url=x][b]<color=#ff",
                                        "{\"a\":[1,{}]}",
                                        "1,2;3|4:5",
                                        "\u202e\u0301\U0001F3F0\uFFFF",
                                        "../../../x",
                                        std::string(300, 'W')};
    return texts[Chance(std::size(texts))];
  }

  std::mt19937_64 random;
  std::map<std::string, std::vector<std::string>> words;  // that have been heard, by their field's name
};

// The using lines make these members public, so that the test body can call them.
struct Visitor : Wanderer {
  using Wanderer::ComeBackToTheServer, Wanderer::GoBack, Wanderer::NumberFrom, Wanderer::TouchSomething;
  using Wanderer::Wanderer;
};

class SenselessServer : public ServerWorldClient {
 protected:
  void SetUp() override {
    EnterMap();
    for (const IMessage& message : world.map) nonsense.Learn(StandIns::AsJson(message));
    nonsense.Learn(Schema::ToJson(*PlayerGameInfo::Instance().PlayerData()));
    for (const Schema::Section& section : Schema::Files::messages.sections)
      for (const Description* message : section.records)
        if (message->id) kinds[message->id] = message;
  }
  // Draws again until the name doesn't begin with "Cg". At least one such kind must be there, or
  // this never ends.
  const Description& AnyNews() {
    for (;;) {
      auto kind = std::next(kinds.begin(), static_cast<std::ptrdiff_t>(nonsense.Chance(kinds.size())));
      if (!kind->second->name.starts_with("Cg")) return *kind->second;
    }
  }
  // On the server's thread.
  void AnswerWithNonsense() {
    // The handler gets its own copy of the words and the generator, since the test goes on drawing
    // from the original meanwhile. It shares only kinds, which stays as SetUp left it. A request
    // with code 100 is answered with the message whose id is 101, or with an empty one if there is
    // none.
    server.AnswerAll([this, own = nonsense](const StandIns::GameServer::Request& request) mutable {
      auto answer = kinds.find(request.opCode + 1);
      return StandIns::GameServer::Reply{answer == kinds.end() ? IMessage() : own.Message(*answer->second)};
    });
  }

  Nonsense nonsense{Visitor::NumberFrom("SEED", 1)};
  std::map<int32_t, const Description*> kinds;  // by their ids
};

TEST_F(SenselessServer, BreaksNothingForGood) {
  const uint64_t messages = Visitor::NumberFrom("MESSAGES", 400);
  Visitor visitor({734, 744}, {}, {});
  for (uint64_t count = 1; count <= messages; count++) {
    const IMessage message =
        nonsense.Message(nonsense.Chance(4) == 0 ? Game::Protocols::NotifyDiff::schema : AnyNews());
    // Printed and flushed before the message is sent, so that after a crash the last line tells
    // which one it was.
    std::cout << count << " " << Schema::ToText(message).substr(0, 300) << std::endl;
    server.Push(message);
    Pass(0.1);
    // Of 400 messages about 133 are followed by a touch, and about half of these touches get
    // nonsense for an answer.
    if (nonsense.Chance(3) != 0) continue;
    if (nonsense.Chance(2) == 0) AnswerWithNonsense();
    visitor.TouchSomething();
    // The usual answers must be back before he returns to the server, or his return would be
    // answered with nonsense too.
    server.AnswerAll({});
    visitor.ComeBackToTheServer();
  }
  // Nonsense may have overwritten what the client knows of the player. After a new link his name
  // has to be the one in the server's world again.
  server.CutAll();
  EXPECT_TRUE(Comes([&] { return server.ClientCount() > 0; }, 60));
  visitor.ComeBackToTheServer();
  visitor.GoBack();
  auto nameOf = [](const Game::Protocols::MPlayerData& player) { return player.playerInfo->name; };
  EXPECT_EQ(nameOf(*PlayerGameInfo::Instance().PlayerData()), nameOf(world.player));
}

}  // namespace
}  // namespace HotFix_Project
