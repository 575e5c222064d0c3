/*
 * Turns a JSON script into the behaviour of two servers: fixed answers, faults, and messages sent
 * at regular times. The constructor reads the whole script and registers answers and faults with
 * the servers; the pushes it keeps, and PushWhatIsDue() sends them when it is called. MessageIn()
 * and ClassOf() find message classes by name, and with AsJson() and Without() they serve other
 * code that handles messages as JSON.
 */
#include "tools/standins/Script.h"

#include "engine/base/Clock.h"
#include "schema/Files.h"
#include "schema/RecordJson.h"
#include "schema/records.h"

namespace StandIns {

using Engine::Json;

namespace {

const Schema::Description& ClassOf(std::string_view name, const Schema::File& file) {
  for (const Schema::Section& section : file.sections)
    for (const Schema::Description* record : section.records)
      if (record->name == name) return *record;
  throw std::runtime_error("There is no message " + std::string(name));
}

Faults FaultsIn(const Json& json) {
  Faults faults{.delay = json["delay"].AsDouble()};
  faults.isSilent = json["isSilent"].AsBool();
  faults.isGarbled = json["isGarbled"].AsBool();
  faults.secondsPerByte = json["secondsPerByte"].AsDouble();
  // These two are set only if the script names them; otherwise the defaults of Faults stay, as 0
  // would be a place in the stream.
  if (json.Has("cutAfter")) faults.cutAfter = json["cutAfter"].AsInt64();
  if (json.Has("spoilAt")) faults.spoilAt = json["spoilAt"].AsInt64();
  return faults;
}

}  // namespace

// Takes the first member whose name starts below 'a', as capitals do: in {"every": 30,
// "GcSendMsgToPlayer": {}} it passes over "every". Without such a member the message is null.
IMessage MessageIn(const Json& json, const Schema::File& file) {
  for (const Json::Member& member : json.Members()) {
    if (member.name[0] >= 'a') continue;
    const Schema::Description& schema = ClassOf(member.name, file);
    IMessage message(Schema::New(schema), schema);
    Schema::FromJson(member.value, message.Record(), schema);
    return message;
  }
  return nullptr;
}

// The message must not be null, because its description is read at once.
Json AsJson(const IMessage& message) {
  const Schema::Description& schema = *message.Description();
  return Json::Object({{std::string(schema.name), Schema::ToJson(message.Record(), schema)}});
}

// The test is put to members of objects, not to the value itself or to items of an array, so
// arrays keep their length. A member is tested before its own parts are left out; an object that
// becomes empty by this stays.
Json Without(const Json& value, const std::function<bool(const Json&)>& isLeftOut) {
  if (value.GetKind() == Json::Kind::Array) {
    std::vector<Json> items;
    for (const Json& item : value.Items()) items.push_back(Without(item, isLeftOut));
    return Json::Array(items);
  }
  if (value.GetKind() != Json::Kind::Object) return value;
  std::vector<Json::Member> members;
  for (const auto& [name, part] : value.Members())
    if (!isLeftOut(part)) members.push_back({name, Without(part, isLeftOut)});
  return Json::Object(members);
}

Script::Script(const Json& script, GameServer& gameServer, Gateway& gateway) {
  const Json& game = script["gameServer"];
  // The member's name is the class of the request, and the class inside its value is that of the
  // answer.
  for (const Json::Member& member : game["answer"].Members()) {
    GameServer::Reply reply{MessageIn(member.value, Schema::Files::messages)};
    // "changes" stands beside the answer's class; MessageIn() passes over it because of its small
    // letter.
    if (const Json& changes = member.value["changes"]; !changes.IsNull()) {
      reply.changes = Schema::New<Game::Protocols::MPlayerData>();
      Schema::FromJson(changes, reply.changes.get(), Game::Protocols::MPlayerData::schema);
    }
    gameServer.Answer(ClassOf(member.name, Schema::Files::messages),
                      [reply](const IMessage&) { return reply; });
  }
  const Json& gate = script["gateway"];
  for (const Json::Member& member : gate["answer"].Members()) {
    IMessage answer = MessageIn(member.value, Schema::Files::cspb);
    gateway.Answer(ClassOf(member.name, Schema::Files::cspb),
                   [answer](Gateway::Client&, const IMessage&) { return answer; });
  }

  auto addRegulars = [this](const Json& pushes, const Schema::File& file, auto& server) {
    for (const Json& push : pushes.Items()) {
      IMessage message = MessageIn(push, file);
      // A push without "every", or with 0, would be due at each call; it comes at most a hundred
      // times a second by this.
      double every = std::max(push["every"].AsDouble(), 0.01);
      // The server is held by reference, so both servers must outlive the script's last push. The
      // first push comes after one full interval.
      regulars.push_back(
          {[message, &server] { server.Push(message); }, every, Engine::Time().RealTime() + every});
    }
  };
  addRegulars(game["push"], Schema::Files::messages, gameServer);
  addRegulars(gate["push"], Schema::Files::cspb, gateway);
  gameServer.SetFaults(FaultsIn(game));
  gateway.SetFaults(FaultsIn(gate));
}

void Script::PushWhatIsDue() {
  for (Regular& regular : regulars) {
    if (Engine::Time().RealTime() < regular.next) continue;
    // Counted from the time it was due, not from now, so late calls don't shift the rhythm: due at
    // 130 with an interval of 30 and sent at 131, it is next due at 160. After a long pause each
    // call sends one of those missed.
    regular.next += regular.every;
    regular.push();
  }
}

}  // namespace StandIns
