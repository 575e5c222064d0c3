/*
 * Writes records as wire bytes by walking their descriptions. Encode starts WriteRecord at the
 * stream's end; it picks a writer for each field by its kind, and nested records come back to it.
 * The position travels as argument and result, while the stream's own end is set once, after
 * everything is written. Any call of Room may move the block, so a pointer from before it is good
 * only where enough room was made in advance; elsewhere offsets are kept.
 */
#include <algorithm>
#include <concepts>
#include <optional>

#include "schema/Choice.h"
#include "schema/Codec.h"
#include "schema/Visit.h"

namespace Schema {
namespace {

using Wire::lengthSize;
using Wire::longestVarint;
using Wire::WriteFixed;
using Wire::WriteVarint;

// What a tag, a length and any number take together, and the numbers of a wrapper's inner value with them.
constexpr size_t roomForNumber = 32;
// Most texts are ids, which are copied in two blocks of a fixed size.
constexpr size_t textBlock = 16;

using Texts = std::vector<std::string>;
using Records = std::vector<std::shared_ptr<void>>;

template <class T>
const T& As(const char* value) {
  return *reinterpret_cast<const T*>(value);
}

// A negative int32 is widened with its sign and so takes ten bytes. An unsigned 64-bit value
// passes through int64_t without losing a bit.
uint8_t* WriteInt(uint8_t* at, int64_t value) { return WriteVarint(at, static_cast<uint64_t>(value)); }

// Writes records onto a stream; every function takes the position to write at and returns the one behind.
struct Encoder {
  CodedOutputStream& out;

  // The tag, with room behind it for a number of any kind.
  uint8_t* WriteTag(uint8_t* at, const Field& field) {
    at = out.Room(at, roomForNumber);
    // Two bytes are written whatever the tag's size. Behind a tag of one byte the second is 0, and
    // the next write covers it.
    WriteFixed(at, field.tag);
    return at + field.tagSize;
  }

  uint8_t* WriteBytes(uint8_t* at, const uint8_t* bytes, size_t size) {
    // The room is for the length as well as the bytes, so nothing moves between the two.
    at = WriteVarint(out.Room(at, size + roomForNumber), size);
    return std::copy(bytes, bytes + size, at);
  }
  // Blocks of a fixed size are faster to copy, and every string has room for one.
  uint8_t* WriteText(uint8_t* at, const std::string& text) {
    constexpr size_t block = textBlock;
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const size_t size = text.size();
    // Up to 32 bytes two blocks cover the whole text, and its length fits into a single byte.
    if (size > 2 * block) return WriteBytes(at, bytes, size);
    // Room for both blocks, however short the text: the first copy always writes 16 bytes. What
    // lies behind the text is overwritten by the next value.
    at = out.Room(at, 2 * block + roomForNumber);
    *at++ = static_cast<uint8_t>(size);
    std::memcpy(at, bytes, block);
    // The second block ends with the text and may overlap the first: for 20 bytes the first copies
    // 0 to 15 and the second 4 to 19.
    if (size > block) std::memcpy(at + size - block, bytes + size - block, block);
    return at + size;
  }

  // A value whose length is known only behind it.
  template <class Body>
  uint8_t* WriteNested(uint8_t* at, const Field& field, Body&& body) {
    at = WriteTag(at, field) + lengthSize;
    // Kept as an offset, because the body may make the stream grow and move. The length has a
    // fixed size, so it can be filled in without shifting the body.
    size_t start = static_cast<size_t>(at - out.Begin());
    at = body(at);
    uint8_t* begin = out.Begin() + start;
    Wire::WriteLength(begin - lengthSize, static_cast<uint64_t>(at - begin));
    return at;
  }

  // A null element of a list is written as an empty value, so that the ones behind it keep their
  // places. It is read back as a record with defaults.
  uint8_t* WriteNestedRecord(uint8_t* at, const Field& field, const void* record) {
    return WriteNested(at, field, [&](uint8_t* inner) {
      return record ? WriteRecord(inner, record, *field.record) : inner;
    });
  }

  // A wrapper around a number: a nested value with one field, or none when the number is 0. It is short, so
  // that only the first byte of its length varies; all but the number stands there at once.
  template <class Write>
  uint8_t* WriteWrapped(uint8_t* at, const Field& field, uint64_t innerTag, bool isDefault, Write write) {
    uint8_t* length = WriteTag(at, field);
    // One write puts down the length's bytes and the inner tag behind them, which is why innerTag
    // has 64 bits: it is shifted past the length. With a default value the tag stays outside the
    // body and is overwritten by whatever follows.
    WriteFixed(length, 0x80808080 | innerTag << 8 * lengthSize);
    uint8_t* body = length + lengthSize;
    // WriteTag has made room for all of this, so length still points into the block afterwards.
    // For 150 the body is 0x08 0x96 0x01, and the first byte of the length becomes 0x83.
    at = isDefault ? body : write(body + 1);
    *length = static_cast<uint8_t>(0x80 | (at - body));
    return at;
  }

  template <class T>
  uint8_t* WriteWrappedInt(uint8_t* at, const Field& field, const char* value) {
    const auto& held = As<std::optional<T>>(value);
    // Absent writes nothing, while present with 0 writes an empty wrapper; ReadWrapped tells the
    // two apart again.
    if (!held) return at;
    return WriteWrapped(at, field, 8, *held == 0, [&](uint8_t* inner) { return WriteInt(inner, *held); });
  }
  template <class T>
  uint8_t* WriteWrappedFixed(uint8_t* at, const Field& field, const char* value, uint8_t innerTag) {
    const auto& held = As<std::optional<T>>(value);
    if (!held) return at;
    // Minus zero equals 0 and is written as the default, so its sign is lost.
    return WriteWrapped(at, field, innerTag, *held == 0,
                        [&](uint8_t* inner) { return WriteFixed(inner, *held); });
  }
  // Makes room for all of it first, so that the stream stays where it is until the length is known.
  uint8_t* WriteWrappedText(uint8_t* at, const Field& field, const std::string& text) {
    // WriteText asks for one roomForNumber beyond the text or its two blocks; the other one covers
    // the tag, the length and the inner tag before it.
    const size_t room = std::max(text.size(), 2 * textBlock) + 2 * roomForNumber;
    uint8_t* body = WriteTag(out.Room(at, room), field) + lengthSize;
    at = body;
    if (!text.empty()) {
      *at++ = 10;
      at = WriteText(at, text);
    }
    Wire::WriteLength(body - lengthSize, static_cast<uint64_t>(at - body));
    return at;
  }

  template <class T>
  uint8_t* WritePackedInts(uint8_t* at, const Field& field, const std::vector<T>& list) {
    // One tag and one length stand for the whole list. An empty list is written too, with a length
    // of 0, from which ReadPacked adds nothing.
    return WriteNested(at, field, [&](uint8_t* inner) {
      // The list may have any length, so room is made for each number by itself.
      for (T element : list) inner = WriteInt(out.Room(inner, longestVarint), element);
      return inner;
    });
  }

  // Plain values, which are left out at their default.
  uint8_t* Write(uint8_t* at, const Field& field, std::integral auto value) {
    // The reader starts from a constructed record, so a value at its default needs no bytes.
    return value ? WriteInt(WriteTag(at, field), value) : at;
  }
  uint8_t* Write(uint8_t* at, const Field& field, std::floating_point auto value) {
    return value != 0 ? WriteFixed(WriteTag(at, field), value) : at;
  }
  uint8_t* Write(uint8_t* at, const Field& field, const std::string& text) {
    return text.empty() ? at : WriteText(WriteTag(at, field), text);
  }
  uint8_t* Write(uint8_t* at, const Field& field, const std::shared_ptr<void>& record) {
    // Only null is left out. A record whose fields are all at their defaults is written with an
    // empty body and is still there after reading.
    return record ? WriteNestedRecord(at, field, record.get()) : at;
  }

  // A map's types are known here, so its entries need no walk over their fields.
  uint8_t* WriteMap(uint8_t* at, const Field& field, const char* value) {
    // An entry's description has the key first and the value second.
    const Field *key = &field.record->fields[0], *held = &field.record->fields[1];
    // VisitMap takes a pointer that isn't const; the map is only read here.
    VisitMap(const_cast<char*>(value), *field.record, [&](const auto& map) {
      for (const auto& entry : map)
        at = WriteNested(at, field, [&](uint8_t* inner) {
          return Write(Write(inner, *key, entry.key), *held, entry.value);
        });
    });
    return at;
  }

  // Called for each field of the choice in turn. One for which Get gives 0, an empty text or null
  // leaves no bytes.
  uint8_t* WriteChosen(uint8_t* at, const Field& field, const Choice& choice) {
    int32_t number = static_cast<int32_t>(field.Number());
    switch (field.Type()) {
      case Type::SInt32:
        return Write(at, field, Wire::ZigZag(choice.Get<int32_t>(number)));
      case Type::SInt64:
        return Write(at, field, Wire::ZigZag(choice.Get<int64_t>(number)));
      case Type::Float:
        return Write(at, field, choice.Get<float>(number));
      case Type::Text:
        return Write(at, field, choice.Get<std::string>(number));
      case Type::Record:
        return Write(at, field, choice.Get<std::shared_ptr<void>>(number));
      default:
        throw std::logic_error("No choice has such a field");
    }
  }

  uint8_t* WriteRecord(uint8_t* at, const void* record, const Description& schema) {
    using enum Type;
    using enum Shape;
    // The order of declaration is also the one in which ReadRecord finds fields fastest.
    for (const Field& field : schema.fields) {
      const char* value = static_cast<const char*>(record) + field.offset;
      switch (field.kind) {
        case KindOf(Plain, Int32):
        case KindOf(Plain, Enum):
          at = Write(at, field, As<int32_t>(value));
          break;
        case KindOf(Plain, Int64):
          at = Write(at, field, As<int64_t>(value));
          break;
        case KindOf(Plain, UInt32):
          // Read as unsigned, so that widening adds zeros: 0xFFFFFFFF takes five bytes, where a
          // signed -1 takes ten.
          at = Write(at, field, As<uint32_t>(value));
          break;
        case KindOf(Plain, SInt32):
          // ZigZag keeps small negative numbers short: -1 becomes 1 and takes one byte.
          at = Write(at, field, Wire::ZigZag(As<int32_t>(value)));
          break;
        case KindOf(Plain, SInt64):
          at = Write(at, field, Wire::ZigZag(As<int64_t>(value)));
          break;
        case KindOf(Plain, Bool):
          at = Write(at, field, As<bool>(value));
          break;
        case KindOf(Plain, Float):
          at = Write(at, field, As<float>(value));
          break;
        case KindOf(Plain, Double):
          at = Write(at, field, As<double>(value));
          break;
        case KindOf(Plain, Text):
          at = Write(at, field, As<std::string>(value));
          break;
        case KindOf(Plain, Bytes):
          if (const auto& bytes = As<std::optional<std::vector<uint8_t>>>(value)) {
            // Bytes that are present but empty are written with a length of 0, so that they don't
            // come back as absent.
            at = WriteBytes(WriteTag(at, field), bytes->data(), bytes->size());
          }
          break;
        case KindOf(Plain, Record):
          at = Write(at, field, As<std::shared_ptr<void>>(value));
          break;
        case KindOf(Wrapped, Int32):
          at = WriteWrappedInt<int32_t>(at, field, value);
          break;
        case KindOf(Wrapped, Int64):
          at = WriteWrappedInt<int64_t>(at, field, value);
          break;
        case KindOf(Wrapped, Bool):
          at = WriteWrappedInt<bool>(at, field, value);
          break;
        case KindOf(Wrapped, Float):
          at = WriteWrappedFixed<float>(at, field, value, 13);
          break;
        case KindOf(Wrapped, Double):
          at = WriteWrappedFixed<double>(at, field, value, 9);
          break;
        case KindOf(Wrapped, Text):
          if (const auto& text = As<std::optional<std::string>>(value))
            at = WriteWrappedText(at, field, *text);
          break;
        case KindOf(List, Int32):
          at = WritePackedInts(at, field, As<std::vector<int32_t>>(value));
          break;
        case KindOf(List, Int64):
          at = WritePackedInts(at, field, As<std::vector<int64_t>>(value));
          break;
        case KindOf(List, Text):
          // Goes past the Write for texts, which would leave out empty ones and move the rest
          // forward.
          for (const auto& text : As<Texts>(value)) at = WriteText(WriteTag(at, field), text);
          break;
        case KindOf(List, Record):
          for (const auto& element : As<Records>(value)) at = WriteNestedRecord(at, field, element.get());
          break;
        default:
          if (field.Shape() == Shape::Map) {
            at = WriteMap(at, field, value);
          } else if (field.Shape() == Shape::OneOf) {
            at = WriteChosen(at, field, As<Choice>(value));
          } else {
            throw std::logic_error("Rows of tables have no form on the wire");
          }
      }
    }
    return at;
  }
};

}  // namespace

void Encode(const void* record, const Description& schema, CodedOutputStream& writer) {
  Encoder encoder{writer};
  // Appends to what the stream already holds. If an exception comes first, the end stays where it
  // was. Over a flat array this needs spare room: WriteTag asks for 32 bytes, even where the field
  // itself takes fewer.
  writer.SetEnd(encoder.WriteRecord(writer.End(), record, schema));
}

}  // namespace Schema

void IMessage::Encode(CodedOutputStream& writer) const {
  // A message without a record writes nothing.
  if (record) Schema::Encode(record.get(), *schema, writer);
}
