/*
 * Reads field values from text and copies them, through a table of functions for each type of
 * value. A component's Describe fills a Fields with names, addresses and such tables; a caller
 * then finds a field by name and calls its kind's read, or pairs two lists and calls copy. The
 * tables work on untyped pointers, so a field's kind has to match what its value points to. Text
 * that does not fit ends in a std::runtime_error that quotes it.
 */
#include "engine/scene/Fields.h"

#include <cstring>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/base/TypeName.h"

namespace Engine {

namespace {

void VisitNothing(const Field&, void (*)(Asset*, void*), void*) {}

[[noreturn]] void ThrowWrongValue(std::string_view text, const char* expected) {
  throw std::runtime_error("\"" + std::string(text) + "\" is not " + expected);
}

// Spaces and commas both separate, so "1 2" and "1,2" read alike. The count must match exactly;
// callers index the result up to it without looking again.
std::vector<float> ReadFloats(std::string_view text, size_t count, const char* expected) {
  std::vector<float> numbers;
  for (const std::string& part : Split(text, " ,", true)) {
    std::optional<float> number = ParseNumber<float>(part);
    if (!number) ThrowWrongValue(text, expected);
    numbers.push_back(*number);
  }
  if (numbers.size() != count) ThrowWrongValue(text, expected);
  return numbers;
}

// Like the other readers here, this writes to value only after the whole text has been read, so a
// failure leaves the old value in place.
void Read(bool& value, std::string_view text) {
  std::optional<bool> read = ParseBool(text);
  if (!read) ThrowWrongValue(text, "true or false");
  value = *read;
}
void Read(int32_t& value, std::string_view text) {
  std::optional<int32_t> read = ParseInt32(text);
  if (!read) ThrowWrongValue(text, "a whole number");
  value = *read;
}
void Read(int64_t& value, std::string_view text) {
  std::optional<int64_t> read = ParseInt64(text);
  if (!read) ThrowWrongValue(text, "a whole number");
  value = *read;
}
void Read(double& value, std::string_view text) {
  std::optional<double> read = ParseDouble(text);
  if (!read) ThrowWrongValue(text, "a number");
  value = *read;
}
void Read(float& value, std::string_view text) { value = ReadFloats(text, 1, "a number")[0]; }
void Read(std::string& value, std::string_view text) { value = text; }
void Read(Vector2& value, std::string_view text) {
  auto n = ReadFloats(text, 2, "two numbers");
  value = {n[0], n[1]};
}
void Read(Vector3& value, std::string_view text) {
  auto n = ReadFloats(text, 3, "three numbers");
  value = {n[0], n[1], n[2]};
}
void Read(Vector4& value, std::string_view text) {
  auto n = ReadFloats(text, 4, "four numbers");
  value = {n[0], n[1], n[2], n[3]};
}
// Text gives a rotation as three angles, not as the four parts of the quaternion.
void Read(Quaternion& value, std::string_view text) {
  auto n = ReadFloats(text, 3, "three angles");
  value = FromEuler({n[0], n[1], n[2]});
}
void Read(Rect& value, std::string_view text) {
  auto n = ReadFloats(text, 4, "x, y, width and height");
  value = {n[0], n[1], n[2], n[3]};
}
void Read(Color& value, std::string_view text) {
  constexpr const char* expected = "a colour such as #3A5F0B or #3A5F0B80";
  // Seven characters are the sign and three bytes, nine add the alpha; short forms of one digit
  // per part are refused.
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) ThrowWrongValue(text, expected);
  // The last byte starts at 255, so a colour without alpha is opaque.
  int bytes[4] = {0, 0, 0, 255};
  for (size_t i = 1; i < text.size(); i++) {
    size_t digit = std::string_view("0123456789abcdef").find(ToLowerAscii(text.substr(i, 1)));
    if (digit == std::string_view::npos) ThrowWrongValue(text, expected);
    int& byte = bytes[(i - 1) / 2];
    // Odd places hold the high digit and even ones the low digit of a byte. In #3A5F0B, '3' sets
    // byte 0 to 48 and 'A' adds 10 to make 58.
    byte = i % 2 == 1 ? static_cast<int>(digit) * 16 : byte + static_cast<int>(digit);
  }
  value = Color::FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

// One constant table per type, so the address that Fields keeps stays good for the whole run. The
// casts rely on Fields::operator() having chosen the kind by the type of the value. No plain value
// holds a reference, so source and mapping go unused.
template <class T>
constexpr FieldKind plainKind{[](const Field& field, std::string_view text, const FieldSource&) {
                                Read(*static_cast<T*>(field.value), text);
                              },
                              [](const Field& to, const Field& from, const FieldMapping&) {
                                *static_cast<T*>(to.value) = *static_cast<const T*>(from.value);
                              },
                              VisitNothing};

}  // namespace

#define PLAIN_KIND(T)                 \
  template <>                         \
  const FieldKind& FieldKindOf<T>() { \
    return plainKind<T>;              \
  }
PLAIN_KIND(bool)
PLAIN_KIND(int32_t)
PLAIN_KIND(int64_t)
PLAIN_KIND(float)
PLAIN_KIND(double)
PLAIN_KIND(std::string)
PLAIN_KIND(Vector2)
PLAIN_KIND(Vector3)
PLAIN_KIND(Vector4)
PLAIN_KIND(Quaternion)
PLAIN_KIND(Rect)
PLAIN_KIND(Color)
#undef PLAIN_KIND

const FieldKind& Fields::EnumerationKind() {
  // One table serves all enumerations, since the names and the first value come from the field.
  static constexpr FieldKind kind{[](const Field& field, std::string_view text, const FieldSource&) {
                                    for (size_t i = 0; i < field.names.size(); i++) {
                                      if (text != field.names[i]) continue;
                                      // Names stand for consecutive values. With none, slow, fast
                                      // and a first value of 0, "slow" gives 1; with a first value
                                      // of 5 it would give 6.
                                      int32_t value = field.firstValue + static_cast<int32_t>(i);
                                      // The enumeration's own type is not known here, so its bytes
                                      // are copied; operator() has asserted that it is as large as
                                      // an int32_t.
                                      std::memcpy(field.value, &value, sizeof value);
                                      return;
                                    }
                                    std::string known;
                                    for (const char* name : field.names)
                                      known += (known.empty() ? "" : ", ") + std::string(name);
                                    // The joined text is a temporary that lives until the call
                                    // ends, and the exception builds its own string before that.
                                    ThrowWrongValue(text, ("one of " + known).c_str());
                                  },
                                  [](const Field& to, const Field& from, const FieldMapping&) {
                                    std::memcpy(to.value, from.value, sizeof(int32_t));
                                  },
                                  VisitNothing};
  return kind;
}

// The pointer leads into the vector all, so adding another field may invalidate it. With equal
// names the first one wins.
const Field* Fields::Find(std::string_view name) const {
  for (const Field& field : all)
    if (name == field.name) return &field;
  return nullptr;
}

namespace FieldDetails {

Object* ObjectFor(const FieldSource& source, std::string_view path) { return source.FindObject(path); }
Asset* AssetFor(const FieldSource& source, std::string_view path, bool (*fits)(const Asset&)) {
  return source.FindAsset(path, fits);
}

void ThrowNoSuch(const char* what, std::string_view path, std::type_index type) {
  throw std::runtime_error("There is no " + std::string(what) + " \"" + std::string(path) + "\" of kind " +
                           NameOf(type));
}

// Items are parted by semicolons because a single item may hold spaces and commas: "1 2 3; 4 5 6"
// makes two items, each fit for a Vector3.
std::vector<std::string> ListItems(std::string_view text) {
  std::vector<std::string> items;
  for (const std::string& item : Split(text, ";", true)) items.emplace_back(Trim(item));
  return items;
}

}  // namespace FieldDetails

}  // namespace Engine
