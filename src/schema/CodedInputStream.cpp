/*
 * Reads protocol-buffers data from bytes that belong to the caller, between the pointers `at` and
 * `end`. The reads move `at` on, and PushLimit draws `end` in for a nested value. Malformed data
 * goes to Wire::Fail, while wrong arguments or calls out of order throw standard exceptions.
 */
#include "schema/CodedInputStream.h"

using namespace Schema;

CodedInputStream CodedInputStream::CreateWithLimits(std::span<const uint8_t> bytes, int32_t sizeLimit,
                                                    int recursionLimit) {
  if (sizeLimit < 1) throw std::invalid_argument("Size limit must be positive");
  if (recursionLimit < 1) throw std::invalid_argument("Recursion limit must be positive");
  if (bytes.size() > static_cast<size_t>(sizeLimit)) Wire::Fail(Wire::Error::SizeLimit);
  CodedInputStream reader(bytes);
  reader.depthLeft = recursionLimit;
  return reader;
}

uint32_t CodedInputStream::ReadTag() {
  // 0 means that the current limit is reached. No field can have that tag, so a 0 found in the
  // data itself is an error.
  if (at == end) return lastTag = 0;
  lastTag = ReadUInt32();
  if (!lastTag) Wire::Fail(Wire::Error::InvalidTag);
  return lastTag;
}

uint32_t CodedInputStream::PeekTag() {
  // Reading from a copy leaves this reader's position and `lastTag` alone.
  CodedInputStream ahead = *this;
  return ahead.ReadTag();
}

bool CodedInputStream::MaybeConsumeTag(uint32_t tag) {
  if (PeekTag() != tag) return false;
  ReadTag();
  return true;
}

void CodedInputStream::SkipLastField() {
  if (!lastTag) throw std::logic_error("SkipLastField cannot be called at the end of a stream");
  // The tag says what kind of value follows, so this has to come after ReadTag and before the
  // value is read.
  at = Wire::Skip(lastTag, at, end, depthLeft);
}

uint64_t CodedInputStream::ReadUInt64() {
  uint64_t value;
  at = Wire::ReadVarint(at, end, value);
  return value;
}

std::span<const uint8_t> CodedInputStream::ReadRawBytes(int32_t size) {
  if (size < 0) Wire::Fail(Wire::Error::NegativeSize);
  // Compared with the bytes that are left before `at` moves, so a huge size can't carry the
  // pointer past the end. The span returned is a view into the input and not a copy.
  if (size > end - at) Wire::Fail(Wire::Error::Truncated);
  at += size;
  return {at - size, at};
}

std::span<const uint8_t> CodedInputStream::ReadBytes() { return ReadRawBytes(ReadLength()); }

std::string CodedInputStream::ReadString() {
  std::span<const uint8_t> bytes = ReadBytes();
  std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  return Wire::IsUtf8(bytes.data(), bytes.size()) ? std::string(text) : Wire::ReadBrokenText(text);
}

// The caller must keep the returned end and put it back after the nested value. With 10 bytes left
// and a size of 4, ReadTag gives 0 after those 4, and the other 6 are out of reach until then.
const uint8_t* CodedInputStream::PushLimit(int32_t size) {
  const uint8_t* oldEnd = end;
  if (size < 0) Wire::Fail(Wire::Error::NegativeSize);
  if (size > end - at) Wire::Fail(Wire::Error::Truncated);
  end = at + size;
  return oldEnd;
}

void CodedInputStream::FinishRest() {
  at = end;
  lastTag = 0;
}
