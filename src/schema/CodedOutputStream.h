// Writes protocol messages and their parts. The stream grows as needed and keeps what was written; one over
// an array of the caller's ends with it.
//
//   CodedOutputStream writer;      message.Encode(writer);      Send(writer.Bytes());
#pragma once

#include <span>
#include <string_view>

#include "schema/Wire.h"

class OutOfSpaceException : public std::runtime_error {
 public:
  OutOfSpaceException()
      : runtime_error("CodedOutputStream was writing to a flat byte array and ran out of space.") {}
};

class CodedOutputStream {
 public:
  CodedOutputStream() = default;
  explicit CodedOutputStream(std::span<uint8_t> flat)
      : begin(flat.data()), at(begin), limit(begin + flat.size()), isFlat(true) {}
  ~CodedOutputStream();
  CodedOutputStream(const CodedOutputStream&) = delete;

  std::span<const uint8_t> Bytes() const { return {begin, at}; }
  size_t Position() const { return static_cast<size_t>(at - begin); }
  // Begins again and keeps the room.
  void Clear() { at = begin; }
  size_t SpaceLeft() const;
  void CheckNoSpaceLeft() const;

  // Each writes the value only; its tag comes first.
  void WriteTag(uint32_t tag) { WriteUInt64(tag); }
  void WriteTag(int32_t fieldNumber, WireFormat::WireType type) {
    WriteTag(WireFormat::MakeTag(fieldNumber, type));
  }
  void WriteInt32(int32_t value) { WriteInt64(value); }  // ten bytes when negative
  void WriteEnum(int32_t value) { WriteInt64(value); }
  void WriteInt64(int64_t value) { WriteUInt64(static_cast<uint64_t>(value)); }
  void WriteUInt32(uint32_t value) { WriteUInt64(value); }
  void WriteUInt64(uint64_t value);
  void WriteSInt32(int32_t value) { WriteUInt64(Schema::Wire::ZigZag(value)); }
  void WriteSInt64(int64_t value) { WriteUInt64(Schema::Wire::ZigZag(value)); }
  void WriteBool(bool value) { WriteUInt64(value); }
  void WriteFixed32(uint32_t value) { WriteFixed(value); }
  void WriteSFixed32(int32_t value) { WriteFixed(value); }
  void WriteFixed64(uint64_t value) { WriteFixed(value); }
  void WriteSFixed64(int64_t value) { WriteFixed(value); }
  void WriteFloat(float value) { WriteFixed(value); }
  void WriteDouble(double value) { WriteFixed(value); }
  void WriteLength(int32_t length) { WriteInt32(length); }
  void WriteString(
      std::string_view value);  // without any text, not even an empty one: logged, written as empty
  void WriteBytes(std::span<const uint8_t> value);
  void WriteRawByte(uint8_t value) { WriteFixed(value); }
  void WriteRawBytes(std::span<const uint8_t> value);

  // A nested value: `encode` writes its body onto this stream.
  template <class Encoder>
  void WriteMessage(Encoder&& encode) {
    size_t start = BeginNested();
    encode(*this);
    EndNested(start);
  }
  template <class Encoder>
  void WriteRepeated(Encoder&& encode) {
    WriteMessage(encode);
  }
  template <class Encoder>
  void WriteMapItor(Encoder&& encode) {
    WriteMessage(encode);
  }

  // For the codec, which writes through a position of its own: room for `size` bytes from there on.
  uint8_t* Room(uint8_t* position, size_t size) {
    return static_cast<size_t>(limit - position) < size ? Grow(position, size) : position;
  }
  uint8_t* Begin() const { return begin; }
  uint8_t* End() const { return at; }
  uint8_t* Limit() const { return limit; }
  void SetEnd(uint8_t* position) { at = position; }

 private:
  uint8_t* Grow(uint8_t* position, size_t size);
  size_t BeginNested();
  void EndNested(size_t start);
  template <class T>
  void WriteFixed(T value) {
    at = Schema::Wire::WriteFixed(Room(at, sizeof(value)), value);
  }

  uint8_t* begin = nullptr;
  uint8_t* at = nullptr;
  uint8_t* limit = nullptr;
  bool isFlat = false;
};
