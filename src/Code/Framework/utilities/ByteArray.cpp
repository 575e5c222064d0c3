/*
 * Moves typed values in and out of a growing array of bytes at one shared position. Fixed-size
 * values pass through ReadInto and WriteFrom, which check or enlarge the array, turn the byte
 * order if asked and move the position on. Texts are built on these, with their length in front,
 * so reads must follow the order and types of the writes.
 */
#include "Code/Framework/utilities/ByteArray.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace Frame::Localization {

void ByteArray::SetPosition(int32_t newPosition) {
  if (newPosition < 0) throw std::invalid_argument("A position is not negative");
  position = static_cast<size_t>(newPosition);
}

void ByteArray::ReadInto(uint8_t* value, size_t size, bool highestFirst) {
  // The position may lie beyond the end, so that is tested first; otherwise the unsigned
  // subtraction would wrap.
  if (position > bytes.size() || bytes.size() - position < size) {
    position = std::max(position, bytes.size());
    throw std::out_of_range("The bytes end too early");
  }
  std::copy_n(bytes.begin() + static_cast<ptrdiff_t>(position), size, value);
  if (highestFirst) std::reverse(value, value + size);
  position += size;
}

void ByteArray::WriteFrom(const uint8_t* value, size_t size, bool highestFirst) {
  // Writing inside the array overwrites; only what reaches past the end makes it grow.
  if (bytes.size() < position + size) bytes.resize(position + size);
  auto start = std::copy_n(value, size, bytes.begin() + static_cast<ptrdiff_t>(position)) -
               static_cast<ptrdiff_t>(size);
  if (highestFirst) std::reverse(start, start + static_cast<ptrdiff_t>(size));
  position += size;
}

std::vector<uint8_t> ByteArray::ReadBytes(int32_t count) {
  if (count < 0) throw std::invalid_argument("A count of bytes is not negative");
  // Starting beyond the end gives no bytes and leaves the position where it is.
  size_t start = std::min(position, bytes.size());
  size_t end = start + std::min(static_cast<size_t>(count), bytes.size() - start);
  position = std::max(position, end);
  return {bytes.begin() + static_cast<ptrdiff_t>(start), bytes.begin() + static_cast<ptrdiff_t>(end)};
}

std::string ByteArray::ReadUTF() { return Engine::ToValidUtf8(Engine::AsText(ReadBytes(ReadInt()))); }

std::string ByteArray::ReadString() {
  uint32_t count = 0;
  // The lowest seven bits come first and a set top bit means more follow: 0xAC 0x02 is 44 + (2 <<
  // 7) = 300.
  for (int shift = 0;; shift += 7) {
    if (shift == 35) throw std::runtime_error("The length of a text takes more than five bytes");
    uint8_t byte = ReadByte();
    count |= static_cast<uint32_t>(byte & 0x7F) << shift;
    if (byte < 0x80) break;
  }
  if (count > INT32_MAX) throw std::runtime_error("The length of a text is negative");
  // ReadBytes would quietly return fewer bytes, so a text cut short must be caught here.
  if (count > bytes.size() - position) {
    position = bytes.size();
    throw std::out_of_range("The bytes end too early");
  }
  return Engine::ToValidUtf8(Engine::AsText(ReadBytes(static_cast<int32_t>(count))));
}

void ByteArray::WriteString(std::string_view value) {
  size_t count = value.size();
  // The cast keeps the low eight bits: 300 is written as 0xAC, then 0x02.
  for (; count >= 0x80; count >>= 7) WriteByte(static_cast<uint8_t>(count | 0x80));
  WriteByte(static_cast<uint8_t>(count));
  WriteBytes(Engine::AsBytes(value));
}

void ByteArray::WriteBytes(std::span<const uint8_t> value) { WriteFrom(value.data(), value.size(), false); }

}  // namespace Frame::Localization
