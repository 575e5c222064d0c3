/*
 * Holds the length checks for reading and writing message bytes.
 */
#include "net/Bytes.h"

#include <stdexcept>

namespace Net {

ByteView BigReader::Take(size_t count) {
  if (count > rest.size()) throw std::runtime_error("The data ends too early");
  // A view into the reader's bytes, valid only as long as they are.
  ByteView taken = rest.first(count);
  rest = rest.subspan(count);
  return taken;
}

BigWriter& BigWriter::PutShort(ByteView value) {
  // The longest value is 32767 bytes.
  if (value.size() >= 0x8000) throw std::runtime_error("A value is too long for its place in the message");
  return Short(static_cast<uint16_t>(value.size())).Put(value);
}

}  // namespace Net
