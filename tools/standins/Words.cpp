/*
 * Turns a message into JSON, lets a rule change it, and reads the result into a new record, so the
 * given message stays as it was. Translation is one such rule, which looks up whole texts among
 * the words.
 */
#include "tools/standins/Words.h"

#include "schema/RecordJson.h"

namespace StandIns {

using Engine::Json;

namespace {

Json InWords(const Json& value, const Json& words);

// Reports and the bodies of letters are JSON in a text.
Json InWords(const std::string& text, const Json& words) {
  if (words.Has(text)) return words[text];
  // An array in a text doesn't begin like this and so stays untranslated.
  if (!text.starts_with("{\"")) return text;
  try {
    return InWords(Json::Parse(text), words).Write();
  } catch (const std::runtime_error&) {
    return text;  // somebody has written it by hand
  }
}

Json InWords(const Json& value, const Json& words) {
  // Numbers and the like come back as this copy; names of members are not translated.
  Json own = value;
  if (value.GetKind() == Json::Kind::Text) return InWords(value.AsText(), words);
  if (value.GetKind() == Json::Kind::Object)
    for (const auto& [name, part] : value.Members()) own.Set(name, InWords(part, words));
  if (value.GetKind() != Json::Kind::Array) return own;
  std::vector<Json> items;
  for (const Json& item : value.Items()) items.push_back(InWords(item, words));
  return Json::Array(items);
}

}  // namespace

IMessage Rewritten(const IMessage& message, const std::function<Json(const Json&)>& rule) {
  const Schema::Description& record = *message.Description();
  auto rewritten = Schema::New(record);
  Schema::FromJson(rule(Schema::ToJson(message.Record(), record)), rewritten.get(), record);
  return {rewritten, record};
}

IMessage Translated(const IMessage& message, const Json& words) {
  // An empty message leaves here, before Rewritten asks for its description.
  if (!message || words.Count() == 0) return message;
  return Rewritten(message, [&](const Json& json) { return InWords(json, words); });
}

}  // namespace StandIns
