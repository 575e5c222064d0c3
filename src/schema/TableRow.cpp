/*
 * Writes and reads table rows as bare bytes, column after column in the order of the description,
 * with no names or tags between them. Both directions must therefore agree on every width: numbers
 * as they lie in memory, texts and lists behind a 4-byte count, tuples as rows within the row.
 * Reading passes a position along, and each step returns where the next one starts.
 */
#include "schema/TableRow.h"

#include <cstring>
#include <stdexcept>
#include <string>

#include "engine/base/Text.h"
#include "schema/Visit.h"
#include "schema/Wire.h"

namespace Schema {
namespace {

template <class T>
constexpr bool isList = false;
template <class T>
constexpr bool isList<std::vector<T>> = std::is_arithmetic_v<T> || std::is_same_v<T, std::string>;

// Reached at run time by optionals, maps, choices and lists of records, since the visitors must
// compile for them too. Being a logic_error, it passes the handler in ReadRow and gets no column
// name.
[[noreturn]] void FailKind() { throw std::logic_error("No table has a column of this kind"); }

// Writing

template <class T>
void Write(std::vector<uint8_t>& bytes, const T& value) {
  if constexpr (std::is_arithmetic_v<T>) {
    const auto* start = reinterpret_cast<const uint8_t*>(&value);
    bytes.insert(bytes.end(), start, start + sizeof(value));
  } else if constexpr (std::is_same_v<T, std::string>) {
    // The text "ab" takes six bytes: the count 2 in four, then its two letters.
    Write(bytes, static_cast<int32_t>(value.size()));
    bytes.insert(bytes.end(), value.begin(), value.end());
  } else if constexpr (isList<T>) {
    Write(bytes, static_cast<int32_t>(value.size()));
    for (const auto& element : value) Write(bytes, element);
  } else {
    FailKind();
  }
}

// Reading

[[noreturn]] void FailEnd() { throw std::runtime_error("the bytes end too early"); }

template <class T>
const uint8_t* ReadFixed(T& value, const uint8_t* at, const uint8_t* end) {
  if (end - at < static_cast<ptrdiff_t>(sizeof(value))) FailEnd();
  std::memcpy(&value, at, sizeof(value));
  return at + sizeof(value);
}

// Lengths are counts of things that take at least that many bytes each.
const uint8_t* ReadCount(size_t& count, size_t smallest, const uint8_t* at, const uint8_t* end) {
  int32_t number;
  at = ReadFixed(number, at, end);
  if (number < 0) throw std::runtime_error("a length is negative");
  count = static_cast<size_t>(number);
  // Checked before the caller makes room: a count of 1000000 with 100 bytes left fails here
  // instead of allocating. The count is below 2^31, so the product fits a 64-bit size_t.
  if (count * smallest > static_cast<size_t>(end - at)) FailEnd();
  return at;
}

template <class T>
const uint8_t* Read(T& value, const uint8_t* at, const uint8_t* end) {
  if constexpr (std::is_same_v<T, bool>) {
    // Copying a byte other than 0 or 1 straight into a bool would be undefined behaviour.
    uint8_t byte;
    at = ReadFixed(byte, at, end);
    value = byte != 0;
    return at;
  } else if constexpr (std::is_arithmetic_v<T>) {
    return ReadFixed(value, at, end);
  } else if constexpr (std::is_same_v<T, std::string>) {
    size_t size;
    at = ReadCount(size, 1, at, end);
    std::string_view text(reinterpret_cast<const char*>(at), size);
    // ASCII is also valid UTF-8, so the second check runs only when the first fails. Text that
    // passes neither does not fail the row here but goes through ReadBrokenText.
    if (Wire::IsAscii(at, size) || Wire::IsUtf8(at, size)) {
      value.assign(text);
    } else {
      value = Wire::ReadBrokenText(text);
    }
    return at + size;
  } else if constexpr (isList<T>) {
    size_t count;
    // Four bytes is the least that an element takes, be it a number or the count of an empty text.
    // Narrower elements would need a smaller bound.
    at = ReadCount(count, 4, at, end);
    value.resize(count);
    for (auto& element : value) at = Read(element, at, end);
    return at;
  } else {
    FailKind();
  }
}

const uint8_t* ReadTuples(void* value, const Field& field, const uint8_t* at, const uint8_t* end) {
  if (field.Shape() == Shape::Plain) return ReadRow(value, *field.record, at, end);
  size_t count;
  at = ReadCount(count, SmallestRow(*field.record), at, end);
  char* tuple = ResizeTuples(value, *field.record, count);
  // Two different strides: the tuple moves on by its size in memory, the position by the bytes
  // that were read.
  for (; count > 0; --count, tuple += field.record->size) at = ReadRow(tuple, *field.record, at, end);
  return at;
}

}  // namespace

void WriteRow(std::vector<uint8_t>& bytes, const void* row, const Description& columns) {
  for (const Field& field : columns.fields) {
    if (field.Type() != Type::Tuple) {
      // Visiting takes what can be changed, and changes nothing here.
      VisitField(const_cast<void*>(row), field, [&](const auto& held) { Write(bytes, held); });
      continue;
    }
    std::span<const char> tuples = TuplesIn(row, field);
    size_t size = field.record->size;
    // Only a list has a count: 24 bytes of 8-byte tuples write 3. A plain tuple follows without
    // one, as ReadTuples expects.
    if (field.Shape() == Shape::List) Write(bytes, static_cast<int32_t>(tuples.size() / size));
    for (size_t i = 0; i < tuples.size(); i += size) WriteRow(bytes, &tuples[i], *field.record);
  }
}

const uint8_t* ReadRow(void* row, const Description& columns, const uint8_t* at, const uint8_t* end) {
  // Declared outside the try, so that the handler can name the column. Names add up through
  // tuples, as in "reward: amount: the bytes end too early". Columns read before the failure keep
  // their new values.
  size_t column = 0;
  try {
    for (; column < columns.fields.size(); ++column) {
      const Field& field = columns.fields[column];
      char* value = static_cast<char*>(row) + field.offset;
      switch (field.kind) {
        // Most columns are of these two kinds.
        case KindOf(Shape::Plain, Type::Int32):
          at = ReadFixed(*reinterpret_cast<int32_t*>(value), at, end);
          break;
        case KindOf(Shape::Plain, Type::Text):
          at = Read(*reinterpret_cast<std::string*>(value), at, end);
          break;
        case KindOf(Shape::Plain, Type::Tuple):
        case KindOf(Shape::List, Type::Tuple):
          at = ReadTuples(value, field, at, end);
          break;
        default:
          VisitField(row, field, [&](auto& held) { at = Read(held, at, end); });
      }
    }
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string(columns.names[column]) + ": " + error.what());
  }
  return at;
}

size_t SmallestRow(const Description& columns) {
  size_t size = 0;
  for (const Field& field : columns.fields) {
    if (field.Shape() == Shape::Plain && field.Type() == Type::Tuple) {
      size += SmallestRow(*field.record);
    } else if (field.Shape() == Shape::Plain && field.Type() == Type::Bool) {
      size += 1;
    } else if (field.Shape() == Shape::Plain &&
               (field.Type() == Type::Int64 || field.Type() == Type::Double)) {
      size += 8;
    } else {
      // Texts and lists count with their length alone, as they may be empty. Int32, Text, Bool and
      // Int64 together make 4 + 4 + 1 + 8 = 17.
      size += 4;
    }
  }
  return size;
}

std::string FormOf(const Description& columns) {
  std::string form;
  for (size_t i = 0; i < columns.fields.size(); ++i) {
    const Field& field = columns.fields[i];
    // If plain numbers had kind 5 and tuples kind 9, a tuple "pair" of x and y would give
    // "pair:9(x:5 y:5 ) ". Renaming, moving or retyping a column changes the text.
    form += std::string(columns.names[i]) + ":" + Engine::ToText(int32_t{field.kind});
    if (field.Type() == Type::Tuple) form += "(" + FormOf(*field.record) + ")";
    form += " ";
  }
  return form;
}

}  // namespace Schema
