/*
 * Turns records into JSON and back by walking their Description, so no class needs code of its
 * own. VisitField hands a field's value to the visitor of that direction, which calls itself for
 * list elements and map values and goes back through RecordToJson or FromJson for nested records.
 * The wish to hide secrets travels down with the visitor. Equality works on encoded bytes, not on
 * JSON.
 */
#include "schema/RecordJson.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "schema/Codec.h"
#include "schema/Visit.h"

namespace Schema {
namespace {

using Engine::Json;

Json RecordToJson(const void* record, const Description& schema, bool hideSecrets);

struct ToJsonVisitor {
  const Field& field;
  bool hideSecrets;

  // Widened first, so that 4294967295 stays positive instead of turning into -1 as an int32_t.
  Json operator()(uint32_t value) const { return static_cast<int64_t>(value); }
  Json operator()(uint8_t value) const { return static_cast<int32_t>(value); }
  template <class T>
  Json operator()(const T& value) const {
    return value;
  }
  Json operator()(const std::shared_ptr<void>& record) const {
    return record ? RecordToJson(record.get(), *field.record, hideSecrets) : Json();
  }
  // Bytes pass here too, as an optional vector: absent ones become null, present but empty ones an
  // empty array.
  template <class T>
  Json operator()(const std::optional<T>& value) const {
    return value ? (*this)(*value) : Json();
  }
  template <class T>
  Json operator()(const std::vector<T>& list) const {
    Json array = Json::Array();
    for (const T& element : list) array.Add((*this)(element));
    return array;
  }
  template <class Key, class Value>
  Json operator()(const Engine::OrderedMap<Key, Value>& map) const {
    // The map's field describes an entry. Its fields[1] describes the value, and nested records
    // find their own description through that.
    ToJsonVisitor visitor{field.record->fields[1], hideSecrets};
    std::vector<Json::Member> members;
    for (const auto& entry : map) members.push_back({KeyText(entry.key), visitor(entry.value)});
    return Json::Object(std::move(members));
  }
  // Only the current one of the fields that share the choice has a value.
  Json operator()(const Choice& choice) const {
    // Fields of one choice come here with the same object. Those whose number is not current
    // answer null, which RecordToJson leaves out.
    if (choice.current != static_cast<int32_t>(field.Number())) return Json();
    return std::visit(
        [&](const auto& value) {
          if constexpr (std::is_same_v<decltype(value), const std::monostate&>) {
            return Json();
          } else {
            return (*this)(value);
          }
        },
        choice.value);
  }

  static std::string KeyText(int64_t key) { return Engine::ToText(key); }
  static std::string KeyText(const std::string& key) { return key; }
};

struct FromJsonVisitor {
  const Json& json;
  const Field& field;

  void operator()(bool& value) const { value = json.AsBool(); }
  void operator()(int32_t& value) const { value = json.AsInt(); }
  void operator()(uint8_t& value) const { value = static_cast<uint8_t>(json.AsInt()); }
  void operator()(uint32_t& value) const { value = static_cast<uint32_t>(json.AsInt64()); }
  void operator()(int64_t& value) const { value = json.AsInt64(); }
  void operator()(float& value) const { value = static_cast<float>(json.AsDouble()); }
  void operator()(double& value) const { value = json.AsDouble(); }
  void operator()(std::string& value) const { value = json.AsText(); }
  // A nested record is made anew, not filled in place: fields missing from the JSON get their
  // defaults, unlike at the top level, and other holders of the old record see no change.
  void operator()(std::shared_ptr<void>& record) const {
    record = json.IsNull() ? nullptr : New(*field.record);
    if (record) FromJson(json, record.get(), *field.record);
  }
  template <class T>
  void operator()(std::optional<T>& value) const {
    if (json.IsNull()) return value.reset();
    (*this)(value.emplace());
  }
  template <class T>
  void operator()(std::vector<T>& list) const {
    list.clear();
    for (const Json& item : json.Items()) FromJsonVisitor{item, field}(list.emplace_back());
  }
  template <class Key, class Value>
  void operator()(Engine::OrderedMap<Key, Value>& map) const {
    map.Clear();
    for (const Json::Member& member : json.Members()) {
      Key key;
      FromJsonVisitor{member.name, field}(key);
      FromJsonVisitor{member.value, field.record->fields[1]}(map[key]);
    }
  }
  void operator()(Choice& choice) const {
    // Null leaves the choice alone, since it may hold the value of another field. When several
    // members are not null, the last one in the JSON wins.
    if (json.IsNull()) return;
    switch (field.Type()) {
      case Type::SInt32:
        return Choose<int32_t>(choice);
      case Type::SInt64:
        return Choose<int64_t>(choice);
      case Type::Float:
        return Choose<float>(choice);
      case Type::Text:
        return Choose<std::string>(choice);
      default:
        return Choose<std::shared_ptr<void>>(choice);
    }
  }
  template <class T>
  void Choose(Choice& choice) const {
    T value{};
    (*this)(value);
    choice.Set(static_cast<int32_t>(field.Number()), std::move(value));
  }
};

Json TuplesToJson(const void* record, const Field& field) {
  Json all = Json::Array();
  std::span<const char> tuples = TuplesIn(record, field);
  // Steps by the size in memory: 24 bytes of 8-byte tuples give three inner arrays, from 0, 8 and
  // 16. Offsets of the parts count from the start of their tuple, not of the record.
  for (size_t i = 0; i < tuples.size(); i += field.record->size) {
    Json numbers = Json::Array();
    for (const Field& part : field.record->fields)
      numbers.Add(VisitField(const_cast<char*>(&tuples[i]), part, ToJsonVisitor{part, false}));
    all.Add(std::move(numbers));
  }
  // A plain tuple becomes [3,5], where a list holding just that tuple becomes [[3,5]].
  return field.Shape() == Shape::List ? all : all[0];
}

Json RecordToJson(const void* record, const Description& schema, bool hideSecrets) {
  std::vector<Json::Member> members;
  for (size_t i = 0; i < schema.fields.size(); ++i) {
    const Field& field = schema.fields[i];
    Json value = field.Type() == Type::Tuple
                     ? TuplesToJson(record, field)
                     : VisitField(const_cast<void*>(record), field, ToJsonVisitor{field, hideSecrets});
    if (field.Shape() == Shape::OneOf && value.IsNull()) continue;
    // Stands after the check of the choice, so a secret that is not chosen stays out, while an
    // absent one outside a choice still shows as ***.
    if (field.isSecret && hideSecrets) value = "***";
    members.push_back({std::string(schema.names[i]), std::move(value)});
  }
  return Json::Object(std::move(members));
}

}  // namespace

Json ToJson(const void* record, const Description& schema) { return RecordToJson(record, schema, false); }

void FromJson(const Json& json, void* record, const Description& schema) {
  for (const Json::Member& member : json.Members()) {
    // Names and fields run in parallel, so the place of the name is that of the field.
    auto name = std::find(schema.names.begin(), schema.names.end(), member.name);
    if (name == schema.names.end()) continue;
    const Field& field = schema.fields[static_cast<size_t>(name - schema.names.begin())];
    VisitField(record, field, FromJsonVisitor{member.value, field});
  }
}

std::string ToText(const IMessage& message) {
  if (!message) return "null";
  return std::string(message.Description()->fullName) + ToJsonWithoutSecrets(message).Write();
}
// Needs a message that holds a record, because the description is dereferenced; ToText deals with
// the empty one beforehand.
Json ToJsonWithoutSecrets(const IMessage& message) {
  return RecordToJson(message.Record(), *message.Description(), true);
}

bool Equal(const IMessage& a, const IMessage& b) {
  if (a.Description() != b.Description()) return false;
  // Nested records count by their content, not their address, and a difference that encoding
  // leaves out does not count.
  CodedOutputStream first, second;
  a.Encode(first);
  b.Encode(second);
  return std::ranges::equal(first.Bytes(), second.Bytes());
}

}  // namespace Schema
