// The wire format's pieces, for the coded streams and the codec: bytes are written at a position that has
// room for them, and read from a position up to an end. Every reader throws InvalidProtocolBufferException on
// bytes that are none of its kind.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they stand");

class InvalidProtocolBufferException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A tag is a field's number and the form of its value.
struct WireFormat {
  enum WireType { Varint, Fixed64, LengthDelimited, StartGroup, EndGroup, Fixed32 };
  static constexpr int TagTypeBits = 3;
  static constexpr uint32_t TagTypeMask = 7;
  static constexpr WireType GetTagWireType(uint32_t tag) { return static_cast<WireType>(tag & TagTypeMask); }
  static constexpr int32_t GetTagFieldNumber(uint32_t tag) {
    return static_cast<int32_t>(tag) >> TagTypeBits;
  }
  static constexpr uint32_t MakeTag(int32_t fieldNumber, WireType type) {
    return static_cast<uint32_t>(fieldNumber) << TagTypeBits | type;
  }
};

namespace Schema::Wire {

enum class Error {
  InvalidTag,
  MalformedVarint,
  NegativeSize,
  Truncated,
  RecursionLimit,
  SizeLimit,
  MoreData,
  LoneEndGroup,
  SameKeyTwice,
};
[[noreturn]] void Fail(Error error);

// Writing

constexpr int longestVarint = 10;

inline uint8_t* WriteVarint(uint8_t* at, uint64_t value) {
  for (; value >= 0x80; value >>= 7) *at++ = static_cast<uint8_t>(value | 0x80);
  *at++ = static_cast<uint8_t>(value);
  return at;
}

template <class T>
uint8_t* WriteFixed(uint8_t* at, T value) {
  std::memcpy(at, &value, sizeof(value));
  return at + sizeof(value);
}

constexpr uint32_t ZigZag(int32_t value) {
  return static_cast<uint32_t>(value) << 1 ^ static_cast<uint32_t>(value >> 31);
}
constexpr uint64_t ZigZag(int64_t value) {
  return static_cast<uint64_t>(value) << 1 ^ static_cast<uint64_t>(value >> 63);
}

// Lengths of nested values always take five bytes, so that they can be filled in after the value.
constexpr int lengthSize = 5;

void WriteLongLength(uint8_t* at, uint64_t length);

inline void WriteLength(uint8_t* at, uint64_t length) {
  if (length >> 14) return WriteLongLength(at, length);
  WriteFixed(at, static_cast<uint32_t>(0x80808080 | (length & 0x7F) | (length << 1 & 0x7F00)));
  at[4] = 0;
}

// Reading

const uint8_t* ReadLongVarint(const uint8_t* at, const uint8_t* end, uint64_t& value);

[[gnu::always_inline]] inline const uint8_t* ReadVarint(const uint8_t* at, const uint8_t* end,
                                                        uint64_t& value) {
  if (at < end && *at < 0x80) {
    value = *at;
    return at + 1;
  }
  if (end - at > 1 && at[1] < 0x80) {
    value = (at[0] & 0x7F) | at[1] << 7;
    return at + 2;
  }
  if (end - at < longestVarint) return ReadLongVarint(at, end, value);
  value = *at++ & 0x7F;
  for (int shift = 7; shift < 7 * longestVarint; shift += 7) {
    uint64_t byte = *at++;
    value |= (byte & 0x7F) << shift;
    if (byte < 0x80) return at;
  }
  Fail(Error::MalformedVarint);
}

template <class T>
const uint8_t* ReadFixed(const uint8_t* at, const uint8_t* end, T& value) {
  if (end - at < static_cast<ptrdiff_t>(sizeof(value))) Fail(Error::Truncated);
  std::memcpy(&value, at, sizeof(value));
  return at + sizeof(value);
}

constexpr int32_t UnZigZag(uint32_t value) { return static_cast<int32_t>(value >> 1 ^ (0 - (value & 1))); }
constexpr int64_t UnZigZag(uint64_t value) { return static_cast<int64_t>(value >> 1 ^ (0 - (value & 1))); }

// The length of what follows, which lies before the end.
[[gnu::always_inline]] inline const uint8_t* ReadLength(const uint8_t* at, const uint8_t* end,
                                                        size_t& length) {
  uint64_t value;
  uint32_t rest;
  // Most nested values were written here or by a peer like us, and are short.
  if (end - at >= lengthSize && (std::memcpy(&rest, at + 1, 4), rest == 0x00808080) && *at >= 0x80) {
    value = *at & 0x7F;
    at += lengthSize;
  } else {
    at = ReadVarint(at, end, value);
    if (static_cast<int32_t>(value) < 0) Fail(Error::NegativeSize);
    value = static_cast<uint32_t>(value);
  }
  if (value > static_cast<size_t>(end - at)) Fail(Error::Truncated);
  length = value;
  return at;
}

// Bytes that are no UTF-8 read as replacement characters.
std::string ReadBrokenText(std::string_view bytes);
bool IsUtf8(const uint8_t* text, size_t size);

inline bool IsAscii(const uint8_t* text, size_t size) {
  uint64_t part, all = 0;
  if (size < 8) {
    for (; size > 0; --size) all |= *text++;
    return !(all & 0x80);
  }
  const uint8_t* last = text + size - 8;
  for (; text < last; text += 8) {
    std::memcpy(&part, text, 8);
    all |= part;
  }
  std::memcpy(&part, last, 8);
  return !((all | part) & 0x8080808080808080);
}

// Passes over the value behind the tag. `depth` says how many levels of groups may open.
const uint8_t* Skip(uint32_t tag, const uint8_t* at, const uint8_t* end, int depth);

}  // namespace Schema::Wire
