/*
 * Turns JSON text into a tree of values, writes such a tree back as text and converts single
 * values. Parsing runs the text through RapidJSON's reader, whose events a builder turns into
 * nested values; writing walks the tree and sends each value to a RapidJSON writer, compact or
 * indented. Numbers stay the digits they came as until a conversion asks for them, so reading and
 * writing again loses no precision. Looking up what is missing gives null, while changing a value
 * of the wrong kind throws.
 */
#include "engine/base/Json.h"

#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/Text.h"

namespace Engine {

namespace {

// The reader, WriteTo and the destruction of a value all recurse once for each level, so this
// bound also limits the stack that a parsed text can use.
constexpr size_t deepest = 200;

[[noreturn]] void ThrowAt(std::string_view text, size_t offset, const std::string& what) {
  std::string_view before = text.substr(0, std::min(offset, text.size()));
  size_t line = 1 + std::count(before.begin(), before.end(), '\n');
  size_t column = before.size() - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
  throw std::runtime_error("Wrong JSON at line " + std::to_string(line) + ", column " +
                           std::to_string(column) + ": " + what);
}

}  // namespace

// Takes the reader's events. The containers that are open only grow at their ends, where the next one opens,
// so that pointers to them stay good.
struct Json::Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Json::Builder> {
  Json root;
  std::vector<Json*> open;
  // The key read last, kept until its value comes. Place moves it out before the members of that
  // value are read, so one string serves every depth.
  std::string name;
  bool tooDeep = false;

  // Puts the value into the innermost open container, or makes it the root when none is open. It
  // returns where the value now lies, which Open keeps as the next container to fill.
  Json& Place(Json value) {
    if (open.empty()) return root = std::move(value);
    Json& container = *open.back();
    if (container.kind == Kind::Array) return container.items.emplace_back(std::move(value));
    return container.members.emplace_back(Member{std::move(name), std::move(value)}).value;
  }
  // Returning false makes the reader stop, and tooDeep lets Parse tell this from other errors.
  // With 200 containers open, the next one is refused.
  bool Open(Kind kind) {
    tooDeep = open.size() == deepest;
    if (!tooDeep) open.push_back(&Place(Json(kind, "")));
    return !tooDeep;
  }
  bool Close() {
    open.pop_back();
    return true;
  }
  bool Take(Json value) {
    Place(std::move(value));
    return true;
  }

  bool Null() { return Take(Json()); }
  bool Bool(bool value) { return Take(value); }
  // The digits are copied, since the reader's pointer need not stay good after the call.
  bool RawNumber(const char* digits, rapidjson::SizeType length, bool) {
    return Take(Json(Kind::Number, std::string(digits, length)));
  }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    return Take(std::string_view(text, length));
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    name.assign(text, length);
    return true;
  }
  bool StartObject() { return Open(Kind::Object); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool StartArray() { return Open(Kind::Array); }
  bool EndArray(rapidjson::SizeType) { return Close(); }
};

Json::Json() = default;
Json::Json(std::nullptr_t) {}
Json::Json(Kind kind, std::string text) : kind(kind), text(std::move(text)) {}
Json::Json(std::string_view value) : Json(Kind::Text, std::string(value)) {}
Json::Json(const std::string& value) : Json(Kind::Text, value) {}
Json::Json(const char* value) : Json(Kind::Text, value) {}
// False is kept as an empty text, and AsBool tells the two apart by just that.
Json::Json(bool value) : Json(Kind::Bool, value ? "true" : "") {}
Json::Json(float value) {
  // JSON has no way to write infinity or NaN, so these stay null.
  if (std::isfinite(value)) *this = Json(Kind::Number, ToExactText(value));
}
Json::Json(double value) {
  if (std::isfinite(value)) *this = Json(Kind::Number, ToExactText(value));
}

size_t Json::Count() const { return kind == Kind::Object ? members.size() : items.size(); }

Json Json::Array() { return Array({}); }
Json Json::Array(std::vector<Json> items) {
  Json array(Kind::Array, "");
  array.items = std::move(items);
  return array;
}

Json Json::Object() { return Object({}); }
Json Json::Object(std::vector<Member> members) {
  Json object(Kind::Object, "");
  object.members = std::move(members);
  return object;
}

Json Json::Parse(std::string_view text) {
  constexpr std::string_view mark = "\xEF\xBB\xBF";
  if (text.starts_with(mark)) text.remove_prefix(mark.size());
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  Builder builder;
  // Without the first flag the reader would raise its typed number events, which Builder does not
  // handle, and the numbers would be lost.
  constexpr unsigned flags = rapidjson::kParseNumbersAsStringsFlag | rapidjson::kParseValidateEncodingFlag;
  rapidjson::ParseResult result = reader.Parse<flags>(stream, builder);
  // This has to come before the check for errors: a refused container ends the parse with an error
  // as well, whose general message would hide the reason.
  if (builder.tooDeep) ThrowAt(text, stream.Tell(), "It is nested too deep.");
  if (result.IsError()) ThrowAt(text, result.Offset(), rapidjson::GetParseError_En(result.Code()));
  // The reader takes a zero byte for the end.
  if (stream.Tell() < text.size()) ThrowAt(text, stream.Tell(), "Something follows the end.");
  // The root is a member of a local, not a local itself, so without the move the whole tree would
  // be copied.
  return std::move(builder.root);
}

template <class Writer>
void Json::WriteTo(Writer& writer) const {
  auto writeText = [&](const std::string& some) {
    // Parsed texts have been checked by the reader, but those given to the constructors or to Set
    // have not.
    std::string valid = ToValidUtf8(some);
    writer.String(valid.data(), static_cast<rapidjson::SizeType>(valid.size()));
  };
  switch (kind) {
    case Kind::Null:
      writer.Null();
      break;
    case Kind::Bool:
      writer.Bool(AsBool());
      break;
    case Kind::Number:
      // The digits go out as they are: 1.50 stays 1.50.
      writer.RawValue(text.data(), text.size(), rapidjson::kNumberType);
      break;
    case Kind::Text:
      writeText(text);
      break;
    case Kind::Array:
      writer.StartArray();
      for (const Json& item : items) item.WriteTo(writer);
      writer.EndArray();
      break;
    case Kind::Object:
      writer.StartObject();
      for (const Member& member : members) {
        // The writer knows names from values by their position in the object, so a name goes out
        // as any other text.
        writeText(member.name);
        member.value.WriteTo(writer);
      }
      writer.EndObject();
      break;
  }
}

std::string Json::Write() const {
  rapidjson::StringBuffer buffer;
  rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
  WriteTo(writer);
  return {buffer.GetString(), buffer.GetSize()};
}

std::string Json::WriteForPeople() const {
  rapidjson::StringBuffer buffer;
  rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(buffer);
  writer.SetIndent(' ', 2);
  WriteTo(writer);
  return {buffer.GetString(), buffer.GetSize()};
}

// Searches from the back, because parsing keeps every member, also those of the same name: in
// {"a":1,"a":2} this finds the 2, while Write still gives both.
const Json* Json::Find(std::string_view member) const {
  for (size_t i = members.size(); i-- > 0;)
    if (members[i].name == member) return &members[i].value;
  return nullptr;
}

const Json& Json::operator[](std::string_view member) const {
  // One lasting null serves every miss, so the reference stays good and lookups can be chained:
  // with no "a", value["a"]["b"] is null too.
  static const Json none;
  const Json* found = Find(member);
  return found ? *found : none;
}

const Json& Json::operator[](size_t item) const {
  static const Json none;
  // A negative int has become a huge size_t by now, so it reads as null as well.
  return item < items.size() ? items[item] : none;
}

bool Json::AsBool() const {
  if (kind == Kind::Number) return AsDouble() != 0;
  return kind == Kind::Bool ? !text.empty() : ParseBool(text).value_or(false);
}

int32_t Json::AsInt() const {
  // Clamped rather than wrapped: 3000000000 gives 2147483647.
  return static_cast<int32_t>(std::clamp<int64_t>(AsInt64(), INT32_MIN, INT32_MAX));
}

int64_t Json::AsInt64() const {
  // Whole numbers are read directly, since a double holds them all exactly only up to 2^53:
  // 9007199254740993 would come out as 9007199254740992.
  if (std::optional<int64_t> whole = ParseInt64(text)) return *whole;
  return SaturateToInt64(AsDouble());
}

double Json::AsDouble() const {
  if (kind == Kind::Bool) return AsBool() ? 1 : 0;
  return ParseDouble(text).value_or(0);
}

std::string Json::AsText() const {
  if (kind == Kind::Bool) return ToText(AsBool());
  return kind == Kind::Array || kind == Kind::Object ? Write() : text;
}

void Json::Set(std::string member, Json value) {
  if (kind == Kind::Null) kind = Kind::Object;
  if (kind != Kind::Object) throw std::logic_error("A member is set on JSON that is no object");
  // The const comes only from Find; the value belongs to this object, which may be changed here.
  // Of several members with one name the last is replaced, the same that reading sees.
  if (const Json* found = Find(member)) {
    *const_cast<Json*>(found) = std::move(value);
  } else {
    members.push_back({std::move(member), std::move(value)});
  }
}

void Json::Add(Json item) {
  if (kind == Kind::Null) kind = Kind::Array;
  if (kind != Kind::Array) throw std::logic_error("An item is added to JSON that is no array");
  // This may move the items, so references to them from before the call no longer hold.
  items.push_back(std::move(item));
}

}  // namespace Engine
