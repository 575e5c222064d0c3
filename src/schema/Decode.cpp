/*
 * Fills records from wire bytes by walking their descriptions. ReadAll takes what is left in the
 * reader and starts ReadRecord, which finds the field for each tag and gives its value to
 * ReadField; lists of texts and records, maps and choices go on to ReadMany. Nested records and
 * map entries lead back to ReadRecord. The position travels as argument and result, and the reader
 * itself moves on only at the end. Room is handed down by value, so the depth needs no restoring
 * after a nested value.
 */
#include <optional>

#include "schema/Choice.h"
#include "schema/Codec.h"
#include "schema/Record.h"
#include "schema/Visit.h"

namespace Schema {
namespace {

using Wire::ReadFixed;
using Wire::ReadLength;
using Wire::ReadVarint;

template <class T>
T& As(char* value) {
  return *reinterpret_cast<T*>(value);
}

// What a value may use: levels of nested values below it, and memory for their records.
struct Room {
  ptrdiff_t depth;  // an int would cost more: both travel in registers
  RecordPool* pool;

  // The room for a value one level further down. With a depth of 64, the 64th level still gets a
  // room of depth 0, and the 65th fails. Some callers want nothing but this check.
  Room Below() const {
    if (depth <= 0) Wire::Fail(Wire::Error::RecursionLimit);
    return {depth - 1, pool};
  }
  // Without a pool the record is allocated on its own.
  std::shared_ptr<void> New(const Description& schema) const {
    return pool ? pool->New(schema) : Schema::New(schema);
  }
};

// Tags are compared as fields have them: by the bytes of their shortest form.
struct Tag {
  const uint8_t* behind;
  uint32_t bytes;
};

// The slow way for tags that are long, written with needless bytes, or 0. The tag is read as a
// number and packed again like Field::tag: 130 becomes 0x182, for the bytes 0x82 0x01. From 0x4000
// on the result is 0, which fits no field, so the value is passed over as an unknown one.
Tag ReadLongTag(const uint8_t* at, const uint8_t* end) {
  uint64_t value;
  at = ReadVarint(at, end, value);
  uint32_t number = static_cast<uint32_t>(value);
  if (!number) Wire::Fail(Wire::Error::InvalidTag);
  return {at, number < 0x80 ? number : number < 0x4000 ? (number & 0x7F) | 0x80 | number >> 7 << 8 : 0};
}

// Needs at least one byte before end. The subtraction wraps for 0, so one comparison covers 1 to
// 127.
[[gnu::always_inline]] inline Tag ReadTag(const uint8_t* at, const uint8_t* end) {
  uint32_t first = *at;
  if (first - 1 < 0x7F) return {at + 1, first};
  // A second byte of 0 is a longer form than needed, as in 0x8A 0x00 for 10; compared as it
  // stands, it would miss the field whose tag is 0x0A. A second byte from 0x80 on means that a
  // third one follows.
  if (!first || end - at < 2 || at[1] - 1u >= 0x7F) return ReadLongTag(at, end);
  return {at + 2, first | static_cast<uint32_t>(at[1]) << 8};
}

// Passes over a tag and its value.
const uint8_t* SkipField(const uint8_t* at, const uint8_t* end, ptrdiff_t depth) {
  // Begins at the tag, not behind it: Tag holds only the packed bytes, and Skip needs the real
  // number for its wire type.
  uint64_t tag;
  at = ReadVarint(at, end, tag);
  return Wire::Skip(static_cast<uint32_t>(tag), at, end, static_cast<int>(depth));
}

// About how many values with the field's tag follow one another, beginning behind the first tag: the first
// ones are counted, and the bytes behind them taken for more of their size, or a little less.
size_t EstimateRun(const Field& field, const uint8_t* at, const uint8_t* end) {
  constexpr size_t counted = 32;
  const uint8_t* begin = at;
  size_t length;
  // Works only for values that begin with their length. A run that ends within the first 32 values
  // gives its exact count.
  for (size_t count = 1; count <= counted; ++count) {
    at = ReadLength(at, end, length) + length;
    if (at == end) return count;
    Tag tag = ReadTag(at, end);
    if (tag.bytes != field.tag) return count;
    at = tag.behind;
  }
  // If 32 values with their tags took 320 bytes of 3200, 320 are expected, and 360 with the eighth
  // on top. Callers give back what was too much.
  size_t expected = static_cast<size_t>(end - begin) * counted / static_cast<size_t>(at - begin);
  return expected + expected / 8;
}

// Reads records; every function takes the position to read from and returns the one behind.
const uint8_t* ReadRecord(void* record, const Description& schema, const uint8_t* at, const uint8_t* end,
                          Room room);

const uint8_t* ReadText(std::string& text, const uint8_t* at, const uint8_t* end) {
  size_t length;
  at = ReadLength(at, end, length);
  const char* bytes = reinterpret_cast<const char*>(at);
  // The check for plain ASCII comes first; only texts with other characters need the one for
  // UTF-8.
  if (!Wire::IsAscii(at, length) && !Wire::IsUtf8(at, length)) {
    text = Wire::ReadBrokenText({bytes, length});
  } else if (length <= text.capacity()) {
    // Short texts stay in the string's own buffer, and a string that already has the memory keeps
    // it.
    text.assign(bytes, length);
  } else {
    text = std::string(bytes, length);  // which takes no more memory than it needs
  }
  return at + length;
}

template <class T>
[[gnu::always_inline]] inline const uint8_t* ReadInt(T& number, const uint8_t* at, const uint8_t* end) {
  uint64_t value;
  at = ReadVarint(at, end, value);
  // A bool looks at the low 32 bits only, as CodedInputStream::ReadBool does. Other types keep
  // their low bits, which turns the ten bytes of a negative int32 back into the same number.
  if constexpr (std::is_same_v<T, bool>) {
    number = static_cast<uint32_t>(value) != 0;
  } else {
    number = static_cast<T>(value);
  }
  return at;
}

template <class T>
const uint8_t* ReadZigZag(T& number, const uint8_t* at, const uint8_t* end) {
  // The number is read unsigned in the same width, then unfolded: 3 becomes -2, and 4 becomes 2.
  std::make_unsigned_t<T> value;
  at = ReadInt(value, at, end);
  number = Wire::UnZigZag(value);
  return at;
}

// A wrapper: present, with its default unless the body says otherwise. Nearly every body is the one value.
template <class T, class Read>
[[gnu::always_inline]] inline const uint8_t* ReadWrapped(char* value, uint32_t innerTag, const uint8_t* at,
                                                         const uint8_t* end, Room room, Read read) {
  // This drops an earlier value, so a wrapper that comes twice starts from the default again and
  // the later one counts.
  T& held = As<std::optional<T>>(value).emplace();
  size_t length;
  at = ReadLength(at, end, length);
  if (!length) return at;
  // Even a wrapper takes a level; unknown fields inside it are skipped with the depth that is
  // left.
  ptrdiff_t depth = room.Below().depth;
  end = at + length;
  // The inner tags are single bytes, so one comparison is enough here. The body isn't empty, so
  // there is a byte to look at.
  if (*at == innerTag) at = read(held, at + 1, end);
  while (at < end) {
    Tag tag = ReadTag(at, end);
    at = tag.bytes == innerTag ? read(held, tag.behind, end) : SkipField(at, end, depth);
  }
  return at;
}
template <class T>
const uint8_t* ReadWrappedInt(char* value, const uint8_t* at, const uint8_t* end, Room room) {
  // 8 is field 1 as a varint: 1 << 3 | 0.
  return ReadWrapped<T>(value, 8, at, end, room, ReadInt<T>);
}

[[gnu::always_inline]] inline const uint8_t* ReadNested(void* record, const Description& schema,
                                                        const uint8_t* at, const uint8_t* end, Room room) {
  size_t length;
  at = ReadLength(at, end, length);
  // An empty body takes no level and leaves the record as it was constructed; ResetChoices doesn't
  // run for it either.
  if (!length) return at;
  return ReadRecord(record, schema, at, at + length, room.Below());
}

// Appends, so a list that is sent in several pieces comes together in one.
template <class T>
const uint8_t* ReadPacked(std::vector<T>& list, const uint8_t* at, const uint8_t* end, Room room) {
  size_t length;
  at = ReadLength(at, end, length);
  if (length) room.Below();
  // From here on end is that of the list, so that a number cut short cannot go on into the next
  // field.
  end = at + length;
  while (at < end) at = ReadInt(list.emplace_back(), at, end);
  return at;
}

// Calls `read` for a value and for those that follow it with the same tag.
template <class Read>
const uint8_t* ReadRun(const Field& field, const uint8_t* at, const uint8_t* end, Read read) {
  while (true) {
    at = read(at);
    // ReadTag needs a byte to read, so the end is checked first. A tag of another field is left
    // unread: the position returned is in front of it, where ReadRecord goes on.
    if (at == end) return at;
    Tag next = ReadTag(at, end);
    if (next.bytes != field.tag) return at;
    at = next.behind;
  }
}

template <class Key, class Value>
const uint8_t* ReadMap(Engine::OrderedMap<Key, Value>& map, const Field& field, const uint8_t* at,
                       const uint8_t* end, Room room) {
  // Entries may come in several runs. Only the first one reserves by estimate and gives back the
  // rest; later ones just add to the map.
  const bool isFirstRun = !map.HasMemory();
  if (isFirstRun) map.Reserve(EstimateRun(field, at, end));
  at = ReadRun(field, at, end, [&](const uint8_t* entry) {
    size_t length;
    entry = ReadLength(entry, end, length);
    if (!length) return entry;  // an entry without anything is none
    // The entry is read straight into its place in the map. Its key is known only afterwards, so
    // the check for a key that is already there has to follow the reading.
    entry = ReadRecord(&map.AddUnchecked(), *field.record, entry, entry + length, room.Below());
    if (!map.CheckLast()) Wire::Fail(Wire::Error::SameKeyTwice);
    return entry;
  });
  if (isFirstRun) map.GiveBackRest();
  return at;
}

const uint8_t* ReadChosen(Choice& choice, const Field& field, const uint8_t* at, const uint8_t* end,
                          Room room) {
  int32_t number = static_cast<int32_t>(field.Number());
  switch (field.Type()) {
    case Type::SInt32: {
      int32_t value;
      at = ReadZigZag(value, at, end);
      choice.Set(number, value);
      return at;
    }
    case Type::SInt64: {
      int64_t value;
      at = ReadZigZag(value, at, end);
      choice.Set(number, value);
      return at;
    }
    case Type::Float: {
      float value;
      at = ReadFixed(at, end, value);
      choice.Set(number, value);
      return at;
    }
    case Type::Text: {
      std::string value;
      at = ReadText(value, at, end);
      choice.Set(number, std::move(value));
      return at;
    }
    default: {
      auto record = room.New(*field.record);
      // The choice gets the record before it is read; both pointers share it, so what is read
      // below shows in the choice.
      choice.Set(number, record);
      return ReadNested(record.get(), *field.record, at, end, room);
    }
  }
}

// Reading sets each field of a choice to its default first. Setting makes current: where all fields are
// records the last one then is, without a record; elsewhere none.
void ResetChoices(char* record, const Description& schema) {
  bool onlyRecords = true;
  for (const Field& field : schema.fields) {
    if (field.Shape() == Shape::OneOf) onlyRecords &= field.Type() == Type::Record;
  }
  // The Choice is found through the offset of the last field, so that field must belong to the
  // choice wherever all fields of choices are records.
  const Field& last = schema.fields.back();
  if (onlyRecords)
    As<Choice>(record + last.offset).Set(static_cast<int32_t>(last.Number()), std::shared_ptr<void>());
}

// Apart from the numbers, texts and records of ReadField, which are nearly all there is: it stays quick
// because nothing in it needs the position in memory.
[[gnu::noinline]] const uint8_t* ReadMany(char* value, const Field& field, const uint8_t* at,
                                          const uint8_t* end, Room room) {
  using enum Type;
  using enum Shape;
  // Shape and type are compared in one step: a list of texts is 2 << 4 | 9, which is 41.
  switch (field.kind) {
    case KindOf(List, Text): {
      auto& list = As<std::vector<std::string>>(value);
      const bool isFirstRun = list.empty();
      if (isFirstRun) list.reserve(EstimateRun(field, at, end));
      at = ReadRun(field, at, end,
                   [&](const uint8_t* text) { return ReadText(list.emplace_back(), text, end); });
      if (isFirstRun) Engine::GiveBackRest(list);
      return at;
    }
    case KindOf(List, Record): {
      auto& list = As<std::vector<std::shared_ptr<void>>>(value);
      const bool isFirstRun = list.empty();
      if (isFirstRun) list.reserve(EstimateRun(field, at, end));
      at = ReadRun(field, at, end, [&](const uint8_t* element) {
        // The element is added before its body is read, so an empty body still gives a record with
        // its defaults and the places of the others stay right.
        list.push_back(room.New(*field.record));
        return ReadNested(list.back().get(), *field.record, element, end, room);
      });
      if (isFirstRun) Engine::GiveBackRest(list);
      return at;
    }
    default:
      if (field.Shape() == Shape::Map) {
        // VisitMap calls back with the map in its real type, for which ReadMap is then
        // instantiated.
        return VisitMap(value, *field.record, [&](auto& map) { return ReadMap(map, field, at, end, room); });
      }
      if (field.Shape() == Shape::OneOf) return ReadChosen(As<Choice>(value), field, at, end, room);
      throw std::logic_error("Rows of tables have no form on the wire");
  }
}

const uint8_t* ReadField(char* value, const Field& field, const uint8_t* at, const uint8_t* end, Room room) {
  using enum Type;
  using enum Shape;
  switch (field.kind) {
    case KindOf(Plain, Int32):
    case KindOf(Plain, UInt32):
    case KindOf(Plain, Enum):
      // All three take 32 bits in the record, and cutting the varint to its low 32 bits gives the
      // same pattern for signed and unsigned.
      return ReadInt(As<int32_t>(value), at, end);
    case KindOf(Plain, Int64):
      return ReadInt(As<int64_t>(value), at, end);
    case KindOf(Plain, SInt32):
      return ReadZigZag(As<int32_t>(value), at, end);
    case KindOf(Plain, SInt64):
      return ReadZigZag(As<int64_t>(value), at, end);
    case KindOf(Plain, Bool):
      return ReadInt(As<bool>(value), at, end);
    case KindOf(Plain, Float):
      return ReadFixed(at, end, As<float>(value));
    case KindOf(Plain, Double):
      return ReadFixed(at, end, As<double>(value));
    case KindOf(Plain, Text):
      return ReadText(As<std::string>(value), at, end);
    case KindOf(Plain, Bytes): {
      size_t length;
      at = ReadLength(at, end, length);
      // Bytes of length 0 are present but empty, which differs from an absent field.
      As<std::optional<std::vector<uint8_t>>>(value).emplace(at, at + length);
      return at + length;
    }
    case KindOf(Plain, Record): {
      auto& held = As<std::shared_ptr<void>>(value);
      // A record that comes twice is replaced, not merged: the second starts from its defaults. An
      // empty body gives a record too, not null.
      held = room.New(*field.record);
      return ReadNested(held.get(), *field.record, at, end, room);
    }
    case KindOf(Wrapped, Int32):
      return ReadWrappedInt<int32_t>(value, at, end, room);
    case KindOf(Wrapped, Int64):
      return ReadWrappedInt<int64_t>(value, at, end, room);
    case KindOf(Wrapped, Bool):
      return ReadWrappedInt<bool>(value, at, end, room);
    case KindOf(Wrapped, Float):
      // The inner tags are field 1 with its wire type: 13 is 1 << 3 | 5 for four bytes, 9 below is
      // 1 << 3 | 1 for eight, and 10 is 1 << 3 | 2 for a text with its length.
      return ReadWrapped<float>(value, 13, at, end, room,
                                [](float& to, auto from, auto last) { return ReadFixed(from, last, to); });
    case KindOf(Wrapped, Double):
      return ReadWrapped<double>(value, 9, at, end, room,
                                 [](double& to, auto from, auto last) { return ReadFixed(from, last, to); });
    case KindOf(Wrapped, Text):
      return ReadWrapped<std::string>(value, 10, at, end, room, [](std::string& to, auto from, auto last) {
        return ReadText(to, from, last);
      });
    case KindOf(List, Int32):
      return ReadPacked(As<std::vector<int32_t>>(value), at, end, room);
    case KindOf(List, Int64):
      return ReadPacked(As<std::vector<int64_t>>(value), at, end, room);
    default:
      return ReadMany(value, field, at, end, room);
  }
}

const uint8_t* ReadRecord(void* record, const Description& schema, const uint8_t* at, const uint8_t* end,
                          Room room) {
  // This must come before the fields are read, or it would overwrite a choice that the bytes have
  // set.
  if (schema.hasChoice) ResetChoices(static_cast<char*>(record), schema);
  const Field* first = schema.fields.data();
  const Field* last = first + schema.fields.size();
  const Field* next = first;
  while (at < end) {
    Tag tag = ReadTag(at, end);
    // Fields mostly come in their order: look from the last one on.
    const Field* field = next;
    while (field != last && field->tag != tag.bytes) ++field;
    // Not found from next on, so the fields before it are tried. With fields A, B, C and D, after
    // B the search looks at C and D, then at A and B. After the last field next equals last, and
    // the search begins at the front at once.
    if (field == last) {
      field = first;
      while (field != next && field->tag != tag.bytes) ++field;
      if (field == next) {
        // The position is still in front of the tag, as SkipField needs it.
        at = SkipField(at, end, room.depth);
        continue;
      }
    }
    at = ReadField(static_cast<char*>(record) + field->offset, *field, tag.behind, end, room);
    next = field + 1;
  }
  return at;
}

// Few messages are as large as a player's state. Of a smaller one somebody may keep a single record for long,
// and with it a block.
constexpr size_t leastForPool = 64 << 10;

void ReadAll(void* record, const Description& schema, CodedInputStream& reader) {
  // Rest doesn't move the reader. If an exception ends the reading, FinishRest isn't reached and
  // the reader stays where it was.
  std::span<const uint8_t> bytes = reader.Rest();
  RecordPool pool;
  Room room{reader.DepthLeft(), bytes.size() >= leastForPool ? &pool : nullptr};
  ReadRecord(record, schema, bytes.data(), bytes.data() + bytes.size(), room);
  reader.FinishRest();
}

}  // namespace

// The record is destroyed and built anew in the same memory, so nothing of its old content is
// mixed with the new, and pointers to the record stay valid. After a failure it holds whatever was
// read until then.
void Decode(void* record, const Description& schema, CodedInputStream& reader) {
  Destroy(record, schema);
  Construct(record, schema);
  ReadAll(record, schema, reader);
}

std::shared_ptr<void> Read(const Description& schema, CodedInputStream& reader) {
  auto record = New(schema);
  ReadAll(record.get(), schema, reader);
  return record;
}

}  // namespace Schema

void IMessage::Decode(CodedInputStream& reader) {
  // A message without a record reads nothing and leaves the reader where it is.
  if (record) Schema::Decode(record.get(), *schema, reader);
}
