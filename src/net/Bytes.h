// Bytes as both links carry them, and the integers inside them. Reading and writing happen in place: a packet
// may be large, and is not copied to be looked at.
#pragma once

#include <cstring>

#include "engine/base/Files.h"

namespace Net {

using Engine::Bytes;
using ByteView = std::span<const uint8_t>;

inline uint32_t ReadLittle32(const uint8_t* from) {
  uint32_t value;
  std::memcpy(&value, from, sizeof value);
  return value;
}
inline void WriteLittle32(uint8_t* to, uint32_t value) { std::memcpy(to, &value, sizeof value); }
inline uint32_t ReadBig32(const uint8_t* from) { return __builtin_bswap32(ReadLittle32(from)); }
inline void WriteBig32(uint8_t* to, uint32_t value) { WriteLittle32(to, __builtin_bswap32(value)); }

// Reads what a peer wrote, most significant byte first. Reading past the end throws std::runtime_error.
class BigReader {
 public:
  explicit BigReader(ByteView bytes) : rest(bytes) {}

  uint8_t Byte() { return Take(1)[0]; }
  uint16_t Short() {
    ByteView two = Take(2);
    return static_cast<uint16_t>(two[0] << 8 | two[1]);
  }
  int32_t Int() { return static_cast<int32_t>(ReadBig32(Take(4).data())); }
  ByteView Take(size_t count);
  ByteView TakeShort() { return Take(Short()); }  // a 16-bit count, then the bytes
  ByteView Rest() const { return rest; }

 private:
  ByteView rest;
};

// Appends to the bytes it was given.
class BigWriter {
 public:
  explicit BigWriter(Bytes& bytes) : bytes(bytes) {}

  BigWriter& Byte(uint8_t value) {
    bytes.push_back(value);
    return *this;
  }
  BigWriter& Short(uint16_t value) { return Byte(value >> 8).Byte(value & 0xFF); }
  BigWriter& Int(uint32_t value) { return Short(value >> 16).Short(value & 0xFFFF); }
  BigWriter& Put(ByteView value) {
    bytes.insert(bytes.end(), value.begin(), value.end());
    return *this;
  }
  BigWriter& PutShort(ByteView value);  // a 16-bit count, then the bytes

 private:
  Bytes& bytes;
};

}  // namespace Net
