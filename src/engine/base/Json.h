// A JSON value that keeps the order of members and the text of numbers.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Json {
 public:
  enum class Kind : int32_t { Null, Bool, Number, Text, Array, Object };
  struct Member;

  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool value);
  Json(int32_t value);
  Json(int64_t value);
  Json(double value);
  Json(std::string_view value);
  Json(const std::string& value) : Json(std::string_view(value)) {}
  Json(const char* value) : Json(std::string_view(value)) {}
  static Json Array(std::vector<Json> items = {});
  static Json Object(std::vector<Member> members = {});

  // Throws std::runtime_error with the position of what is wrong.
  static Json Parse(std::string_view text);
  std::string Write() const;           // without spaces
  std::string WriteForPeople() const;  // with line breaks

  Kind GetKind() const { return kind; }
  bool IsNull() const { return kind == Kind::Null; }
  // A missing member or item reads as null, and null as the empty value of each kind.
  const Json& operator[](std::string_view member) const;
  const Json& operator[](size_t item) const;
  bool Has(std::string_view member) const;
  size_t Count() const;
  const std::vector<Json>& Items() const { return items; }
  const std::vector<Member>& Members() const { return members; }

  bool AsBool() const;
  int32_t AsInt() const;  // texts that are numbers too; 0 for what is none
  int64_t AsInt64() const;
  double AsDouble() const;
  std::string AsText() const;  // of a number, the digits as they came; of true, "True"

  void Set(std::string member, Json value);
  void Add(Json item);
  bool operator==(const Json& other) const;

 private:
  Kind kind = Kind::Null;
  std::string text;
  std::vector<Json> items;
  std::vector<Member> members;
};

struct Json::Member {
  std::string name;
  Json value;
  bool operator==(const Member&) const = default;
};

}  // namespace Engine
