// Reads protocol messages and their parts out of bytes that the caller keeps. Inside a nested value the
// reader ends with that value.
//
//   CodedInputStream reader(frame.body);      message.Decode(reader);
#pragma once

#include <span>

#include "schema/Wire.h"

class CodedInputStream {
 public:
  static constexpr int DefaultRecursionLimit = 64;
  static constexpr int32_t DefaultSizeLimit = 64 << 20;

  explicit CodedInputStream(std::span<const uint8_t> bytes)
      : begin(bytes.data()), at(begin), end(begin + bytes.size()) {}
  static CodedInputStream CreateWithLimits(std::span<const uint8_t> bytes, int32_t sizeLimit,
                                           int recursionLimit);

  // The next tag, or 0 at the end of the current value.
  uint32_t ReadTag();
  uint32_t PeekTag();
  bool MaybeConsumeTag(uint32_t tag);
  uint32_t LastTag() const { return lastTag; }
  // Passes over the value of the tag that was read last.
  void SkipLastField();

  int32_t ReadInt32() { return static_cast<int32_t>(ReadUInt64()); }
  int32_t ReadEnum() { return ReadInt32(); }
  int64_t ReadInt64() { return static_cast<int64_t>(ReadUInt64()); }
  uint32_t ReadUInt32() { return static_cast<uint32_t>(ReadUInt64()); }
  uint64_t ReadUInt64();
  int32_t ReadSInt32() { return Schema::Wire::UnZigZag(ReadUInt32()); }
  int64_t ReadSInt64() { return Schema::Wire::UnZigZag(ReadUInt64()); }
  bool ReadBool() { return ReadUInt32() != 0; }
  uint32_t ReadFixed32() { return ReadFixed<uint32_t>(); }
  int32_t ReadSFixed32() { return ReadFixed<int32_t>(); }
  uint64_t ReadFixed64() { return ReadFixed<uint64_t>(); }
  int64_t ReadSFixed64() { return ReadFixed<int64_t>(); }
  float ReadFloat() { return ReadFixed<float>(); }
  double ReadDouble() { return ReadFixed<double>(); }
  int32_t ReadLength() { return ReadInt32(); }
  std::string ReadString();
  std::span<const uint8_t> ReadBytes();  // of the reader's own bytes
  std::span<const uint8_t> ReadRawBytes(int32_t size);
  void SkipRawBytes(int32_t size) { ReadRawBytes(size); }

  // A nested value: `decode` reads its body from this stream, up to the end of the value. An empty value is
  // passed over without a call.
  template <class Decoder>
  void ReadMessage(Decoder&& decode) {
    ReadNested([&] {
      decode(*this);
      if (lastTag) Schema::Wire::Fail(Schema::Wire::Error::MoreData);
      if (at != end) Schema::Wire::Fail(Schema::Wire::Error::Truncated);
    });
  }
  // Called for one element after the other.
  template <class Decoder>
  void ReadRepeated(Decoder&& decode) {
    ReadNested([&] {
      while (at != end) decode(*this);
    });
  }
  template <class Decoder>
  void ReadMapItor(Decoder&& decode) {
    ReadNested([&] { decode(*this); });
  }

  // Ends the reader `size` bytes from here. PopLimit gives it the end back that PushLimit returned.
  const uint8_t* PushLimit(int32_t size);
  void PopLimit(const uint8_t* oldEnd) { end = oldEnd; }
  bool IsAtEnd() const { return at == end; }
  size_t Position() const { return static_cast<size_t>(at - begin); }

  // For the codec: all that is left of the current value, and how much deeper it may nest.
  std::span<const uint8_t> Rest() const { return {at, end}; }
  int DepthLeft() const { return depthLeft; }
  void FinishRest();

 private:
  template <class Read>
  void ReadNested(Read&& read) {
    int32_t length = ReadLength();
    if (length == 0) return;
    if (depthLeft <= 0) Schema::Wire::Fail(Schema::Wire::Error::RecursionLimit);
    const uint8_t* oldEnd = PushLimit(length);
    --depthLeft;
    read();
    ++depthLeft;
    PopLimit(oldEnd);
  }
  template <class T>
  T ReadFixed() {
    T value;
    at = Schema::Wire::ReadFixed(at, end, value);
    return value;
  }

  const uint8_t* begin;
  const uint8_t* at;
  const uint8_t* end;
  uint32_t lastTag = 0;
  int depthLeft = DefaultRecursionLimit;
};
