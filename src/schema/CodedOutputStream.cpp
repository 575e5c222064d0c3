/*
 * Appends values to one block of bytes, which is either the stream's own and grows, or an array of
 * the caller's that cannot. Writes go through Room, which calls Grow when too little is left, so a
 * write may move the block and leave older pointers into it dangling.
 */
#include "schema/CodedOutputStream.h"

#include <algorithm>
#include <cstdlib>
#include <new>

#include "engine/base/Log.h"

using namespace Schema;

CodedOutputStream::~CodedOutputStream() {
  if (!isFlat) std::free(begin);
}

uint8_t* CodedOutputStream::Grow(uint8_t* position, size_t size) {
  if (isFlat) throw OutOfSpaceException();
  constexpr size_t firstRoom = 4096;
  // While a record is being encoded, position is ahead of at. realloc copies the whole old block,
  // so the bytes between the two survive as well.
  size_t used = static_cast<size_t>(position - begin);
  size_t room = std::max({firstRoom, 2 * static_cast<size_t>(limit - begin), used + size});
  auto* grown = static_cast<uint8_t*>(std::realloc(begin, room));
  // begin still holds the old block here, and the destructor frees it.
  if (!grown) throw std::bad_alloc();
  at = grown + (at - begin);
  begin = grown;
  limit = grown + room;
  return begin + used;
}

size_t CodedOutputStream::SpaceLeft() const {
  if (!isFlat) {
    throw std::logic_error(
        "SpaceLeft can only be called on CodedOutputStreams that are writing to a flat array.");
  }
  return static_cast<size_t>(limit - at);
}

void CodedOutputStream::CheckNoSpaceLeft() const {
  if (SpaceLeft()) throw std::logic_error("Did not write as much data as expected.");
}

void CodedOutputStream::WriteUInt64(uint64_t value) {
  uint8_t bytes[Wire::longestVarint];
  WriteRawBytes({bytes, Wire::WriteVarint(bytes, value)});
}

void CodedOutputStream::WriteRawBytes(std::span<const uint8_t> value) {
  at = Room(at, value.size());
  at = std::copy(value.begin(), value.end(), at);
}

void CodedOutputStream::WriteBytes(std::span<const uint8_t> value) {
  WriteUInt64(value.size());
  WriteRawBytes(value);
}

void CodedOutputStream::WriteString(std::string_view value) {
  if (!value.data()) Engine::LogError("CodedOutputStream.WriteString, meet a null value!");
  WriteBytes({reinterpret_cast<const uint8_t*>(value.data()), value.size()});
}

size_t CodedOutputStream::BeginNested() {
  // A flat array was never meant to take nested values: their length is filled in later.
  if (isFlat) throw OutOfSpaceException();
  at = Room(at, Wire::lengthSize) + Wire::lengthSize;
  return Position();
}

void CodedOutputStream::EndNested(size_t start) {
  // The start is kept as an offset because the body may have moved the block since BeginNested.
  Wire::WriteLength(begin + start - Wire::lengthSize, Position() - start);
}
