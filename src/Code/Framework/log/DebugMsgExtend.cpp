/*
 * Turns a received message into JSON and walks it side by side with its schema, writing a line for
 * each field. PrintProperties and PrintList call each other for nested records and lists, and the
 * indent grows by 2 at each step down. The field lines go straight to the engine's log, without
 * Debug's prefix and level check.
 */
#include "Code/Framework/log/DebugMsgExtend.h"

#include <ctime>

#include "Code/Framework/log/Debug.h"
#include "engine/base/Clock.h"
#include "schema/RecordJson.h"

namespace HotFix_Project {

using Engine::Json;

namespace {

std::string LocalTime() {
  std::time_t seconds = Engine::Time().LocalMilliseconds() / 1000;
  std::tm parts;
  char text[32];
  // The milliseconds are already shifted to local time, so gmtime_r is used; localtime_r would
  // shift them twice. The text takes 19 characters, which fit the buffer.
  return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&seconds, &parts))};
}

std::string Green(std::string_view text) { return "<color=green>" + std::string(text) + "</color>"; }

void PrintProperties(const Json& record, const Schema::Description& schema, size_t indent);

bool IsRecord(const Json& value, const Schema::Field& field) {
  // A map is an object in JSON too, but its keys are data and not fields of a schema, so it is
  // written as plain text.
  return value.GetKind() == Json::Kind::Object && field.Shape() != Schema::Shape::Map;
}
std::string TextOf(const Json& value, const Schema::Field& field) {
  return IsRecord(value, field) ? std::string(field.record->fullName) : value.AsText();
}

void PrintList(const Json& list, const Schema::Field& field, size_t indent) {
  for (size_t i = 0; i < list.Count(); i++) {
    // The indent must be at least 1, or the unsigned subtraction would wrap. A list at the top
    // level comes with 4, which gives 9 blanks before the dashes.
    Engine::Log(std::string(indent * 3 - 3, ' ') + "--" + Green(TextOf(list[i], field)) + "[" +
                Engine::ToText(i) + "]");
    if (IsRecord(list[i], field)) PrintProperties(list[i], *field.record, indent + 2);
  }
}

void PrintProperties(const Json& record, const Schema::Description& schema, size_t indent) {
  Debug::LogError("================PrintProperties======1==========");
  std::string pad(indent * 3, ' ');
  for (size_t i = 0; i < schema.fields.size(); i++) {
    const Schema::Field& field = schema.fields[i];
    // Fields are taken in the schema's order, and names[i] belongs to fields[i].
    const Json& value = record[schema.names[i]];
    std::string name = pad + Green(schema.names[i]);
    if (value.GetKind() == Json::Kind::Array) {
      Engine::Log(name + "s Count = " + Engine::ToText(value.Count()) + " :");
      PrintList(value, field, indent + 2);
      continue;
    }
    // For a nested record this line shows only the type's name; its fields follow between
    // brackets.
    Engine::Log(name + ": " + TextOf(value, field));
    if (!IsRecord(value, field)) continue;
    Engine::Log(pad + "[");
    PrintProperties(value, *field.record, indent + 2);
    Engine::Log(pad + "]");
  }
  Debug::LogError("================PrintProperties=======2=========");
}

}  // namespace

void DebugMsgExtend::PrintRecivedMsgProperties(const IMessage& message, int32_t msgModule, int32_t msgId) {
  std::string kind = Engine::Format(" <color=green> type={0},msgId={1}</color>========",
                                    {message ? message.Description()->fullName : "null", msgId});
  // A null message has no description to walk, so it leaves just this line, whatever module is
  // chosen.
  if (!message) return Debug::Log("========  Msg Begin" + kind);
  if (!Debug::enableLogMsgModule || msgModule != Debug::LogMsgModule) return;
  Debug::Log("========  Msg Begin" + kind);
  Debug::Log(LocalTime());
  Debug::Log("[");
  PrintProperties(Schema::ToJsonWithoutSecrets(message), *message.Description(), 2);
  Debug::Log("]");
  Debug::Log("========  Msg End" + kind);
}

}  // namespace HotFix_Project
