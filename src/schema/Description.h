// What a record is made of: its fields with name, number and kind. Every record class has one description,
// `T::schema`. All that walks records (the wire codec, JSON, the diff merge, the table reader, debug text) is
// one function over descriptions and knows no class.
//
// Classes and descriptions are generated: what messages/chat.proto declares is in "schema/messages/chat.h".
#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Schema {

struct Description;
struct Enumeration;

// What one value is.
enum class Type : uint8_t {
  Int32,
  Int64,
  UInt32,
  SInt32,
  SInt64,
  Bool,
  Enum,
  Float,
  Double,
  Text,
  Bytes,
  Record,
  Tuple,  // a small record that lives in the field itself: Game::Meta::Tuple
};

// How a field holds values of its type T.
enum class Shape : uint8_t {
  Plain,    // T; a Record as std::shared_ptr, Bytes as std::optional<std::vector<uint8_t>>
  Wrapped,  // std::optional<T>: in state records, where present with its default differs from absent
  List,     // std::vector<T>
  Map,      // Engine::OrderedMap<key, value>; the entry's description has the fields key and value
  OneOf,    // one of several fields that share a Schema::Choice
};

constexpr uint8_t KindOf(Shape shape, Type type) {
  return static_cast<uint8_t>(static_cast<int>(shape) << 4 | static_cast<int>(type));
}

struct Field {
  uint16_t tag;           // number and wire type, as the bytes that stand on the wire, the first one lowest
  uint16_t offset;        // of the value in its record
  uint8_t kind;           // KindOf its shape and type
  uint8_t tagSize;        // bytes of the tag
  bool isSecret = false;  // logs don't show it
  union {
    const Description* record;  // of a Record; of a Map its entry
    const Enumeration* enumeration;
  };

  constexpr Field(uint32_t tag, size_t offset, Shape shape, Type type)
      : tag(static_cast<uint16_t>(tag < 128 ? tag : (tag & 127) | 128 | tag >> 7 << 8)),
        offset(static_cast<uint16_t>(offset)),
        kind(KindOf(shape, type)),
        tagSize(tag < 128 ? 1 : 2),
        record(nullptr) {
    if (offset >> 16 || tag >> 14) throw std::logic_error("A record or a field number is too large");
  }
  constexpr Field(uint32_t tag, size_t offset, Shape shape, Type type, const Description& nested)
      : Field(tag, offset, shape, type) {
    record = &nested;
  }
  constexpr Field(uint32_t tag, size_t offset, Shape shape, Type type, const Enumeration& members)
      : Field(tag, offset, shape, type) {
    enumeration = &members;
  }

  constexpr Field Secret() const {
    Field field = *this;
    field.isSecret = true;
    return field;
  }

  constexpr uint32_t Number() const { return tag < 128 ? tag >> 3 : (tag & 127) >> 3 | tag >> 8 << 4; }
  constexpr Schema::Type Type() const { return static_cast<Schema::Type>(kind & 15); }
  constexpr Schema::Shape Shape() const { return static_cast<Schema::Shape>(kind >> 4); }
};

// The objects that hold a state record's keyed collections and lists, and what changed in them.
enum class Container : uint8_t { None, Map, List };

struct Description {
  std::string_view fullName;      // "Game.Protocols.CgLogin"
  std::string_view name;          // "CgLogin"
  std::span<const Field> fields;  // in the order of declaration: a field's place is its element in diff paths
  std::span<const std::string_view> names;
  std::span<const uint8_t> owners;  // places of the fields that are more than numbers: they own memory
  uint32_t size;                    // of the record in memory
  int32_t id;                       // in front of the message on the game server's wire; 0 for none
  Container container;
  bool hasChoice;
};

struct Enumeration {
  struct Member {
    std::string_view name;
    int32_t value;
  };
  std::string_view fullName;
  std::string_view name;
  std::span<const Member> members;
};

// What one heading of a .proto file covers, in the order of the file.
struct Section {
  std::string_view name;
  std::span<const Description* const> records;
  std::span<const Enumeration* const> enumerations;
};
struct File {
  std::span<const Section> sections;
};

// The members of the enumeration E, by name.
template <class E>
struct Members {
  static const Enumeration enumeration;
};

// "ErrCodeSuccess"; a value without a name is its number.
std::string NameOf(const Enumeration& enumeration, int32_t value);
template <class E>
std::string NameOf(E value) {
  return NameOf(Members<E>::enumeration, static_cast<int32_t>(value));
}

}  // namespace Schema
