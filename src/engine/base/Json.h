// A JSON value that keeps the order of members and the text of numbers.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine {

class Json {
 public:
  enum class Kind : int32_t { Null, Bool, Number, Text, Array, Object };
  struct Member;

  // Nothing here makes a Json inline: the class of its members comes only below.
  Json();
  Json(std::nullptr_t);
  Json(bool value);
  Json(float value);  // as many digits as reading it back takes
  Json(double value);
  template <class T>
  requires std::is_integral_v<T>
  Json(T value) : Json(Kind::Number, std::to_string(value)) {}
  Json(std::string_view value);
  Json(const std::string& value);
  Json(const char* value);
  static Json Array();
  static Json Array(std::vector<Json> items);
  static Json Object();
  static Json Object(std::vector<Member> members);

  // Throws std::runtime_error with the line and column of what is wrong. Values nested more than 200 deep,
  // and bytes that are no UTF-8, are wrong too.
  static Json Parse(std::string_view text);
  std::string Write() const;           // without spaces
  std::string WriteForPeople() const;  // with line breaks

  Kind GetKind() const { return kind; }
  bool IsNull() const { return kind == Kind::Null; }
  // A missing member or item reads as null, and null as the empty value of each kind. Where a text from
  // outside names a member twice, the last one holds.
  const Json& operator[](std::string_view member) const;
  const Json& operator[](const char* member) const { return (*this)[std::string_view(member)]; }
  const Json& operator[](size_t item) const;
  const Json& operator[](int item) const { return (*this)[static_cast<size_t>(item)]; }
  bool Has(std::string_view member) const { return Find(member) != nullptr; }
  size_t Count() const;
  const std::vector<Json>& Items() const { return items; }
  const std::vector<Member>& Members() const { return members; }

  bool AsBool() const;
  int32_t AsInt() const;  // texts that are numbers too, fractions cut off; 0 for what is none
  int64_t AsInt64() const;
  double AsDouble() const;
  std::string AsText() const;  // of a number, the digits as they came; of true, "True"; of a list, its JSON

  // Replaces a member of the same name, in its place. Both make null an object or an array first.
  void Set(std::string member, Json value);
  void Add(Json item);
  bool operator==(const Json& other) const = default;

 private:
  struct Builder;
  Json(Kind kind, std::string text);
  const Json* Find(std::string_view member) const;
  template <class Writer>
  void WriteTo(Writer& writer) const;

  Kind kind = Kind::Null;
  std::string text;  // of a number, its digits; of true, "true"
  std::vector<Json> items;
  std::vector<Member> members;
};

struct Json::Member {
  std::string name;
  Json value;
  bool operator==(const Member&) const = default;
};

}  // namespace Engine
