// Bytes with one position at which typed values are read and written. Integers lie with their lowest byte
// first; names that end in B mean the highest first. Reading past the end throws std::out_of_range and leaves
// the position there.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Frame::Localization {

class ByteArray {
 public:
  ByteArray() = default;
  explicit ByteArray(std::span<const uint8_t> bytes) : bytes(bytes.begin(), bytes.end()) {}

  bool ReadAvailable() const { return position < bytes.size(); }
  int32_t Position() const { return static_cast<int32_t>(position); }
  void SetPosition(int32_t position);  // beyond the end too: writing there fills the gap with zeros
  const std::vector<uint8_t>& Bytes() const { return bytes; }

  uint8_t ReadByte() { return Read<uint8_t>(); }
  bool ReadBool() { return ReadByte() != 0; }
  int8_t ReadSByte() { return Read<int8_t>(); }
  int16_t ReadShort() { return Read<int16_t>(); }
  uint16_t ReadUshort() { return Read<uint16_t>(); }
  int32_t ReadInt() { return Read<int32_t>(); }
  uint32_t ReadUint() { return Read<uint32_t>(); }
  int64_t ReadLong() { return Read<int64_t>(); }
  uint64_t ReadUlong() { return Read<uint64_t>(); }
  float ReadFloat() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  std::string ReadString();                       // after its length, seven bits to a byte
  std::string ReadUTF();                          // after its length in four bytes; may end early
  std::vector<uint8_t> ReadBytes(int32_t count);  // as many as there are

  uint8_t ReadByteB() { return ReadByte(); }
  int16_t ReadShortB() { return Read<int16_t>(true); }
  uint16_t ReadUShortB() { return Read<uint16_t>(true); }
  int32_t ReadIntB() { return Read<int32_t>(true); }
  uint32_t ReadUIntB() { return Read<uint32_t>(true); }
  int64_t ReadLongB() { return Read<int64_t>(true); }
  uint64_t ReadULongB() { return Read<uint64_t>(true); }

  void WriteByte(uint8_t value) { Write(value); }
  void WriteSByte(int8_t value) { Write(value); }
  void WriteShort(int16_t value) { Write(value); }
  void WriteUshort(uint16_t value) { Write(value); }
  void WriteInt(int32_t value) { Write(value); }
  void WriteUint(uint32_t value) { Write(value); }
  void WriteLong(int64_t value) { Write(value); }
  void WriteUlong(uint64_t value) { Write(value); }
  void WriteString(std::string_view value);
  void WriteBytes(std::span<const uint8_t> value);  // no length before them
  void WriteStream(const ByteArray& other) { WriteBytes(std::vector<uint8_t>(other.bytes)); }

  void WriteByteB(uint8_t value) { Write(value); }
  void WriteShortB(int16_t value) { Write(value, true); }
  void WriteUShortB(uint16_t value) { Write(value, true); }
  void WriteIntB(int32_t value) { Write(value, true); }
  void WriteUIntB(uint32_t value) { Write(value, true); }
  void WriteLongB(int64_t value) { Write(value, true); }
  void WriteULongB(uint64_t value) { Write(value, true); }

 private:
  template <class T>
  T Read(bool highestFirst = false) {
    T value;
    ReadInto(reinterpret_cast<uint8_t*>(&value), sizeof(T), highestFirst);
    return value;
  }
  template <class T>
  void Write(T value, bool highestFirst = false) {
    WriteFrom(reinterpret_cast<const uint8_t*>(&value), sizeof(T), highestFirst);
  }
  void ReadInto(uint8_t* value, size_t size, bool highestFirst);
  void WriteFrom(const uint8_t* value, size_t size, bool highestFirst);

  std::vector<uint8_t> bytes;
  size_t position = 0;
};

}  // namespace Frame::Localization

namespace Game::Extend {
using ::Frame::Localization::ByteArray;
}
namespace Game::Net::Extend {
using ::Frame::Localization::ByteArray;
}
