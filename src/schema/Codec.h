// Records as protocol messages: the protocol-buffers wire format, by description. Fields at their default are
// left out, but for packed lists, which always stand there; nested lengths take five bytes.
#pragma once

#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"
#include "schema/IMessage.h"

namespace Schema {

void Encode(const void* record, const Description& schema, CodedOutputStream& writer);
// Replaces all that the record held with what is left of the reader's current value.
void Decode(void* record, const Description& schema, CodedInputStream& reader);

template <Described T>
std::vector<uint8_t> ToBytes(const T& message) {
  CodedOutputStream writer;
  Encode(&message, T::schema, writer);
  return {writer.Bytes().begin(), writer.Bytes().end()};
}
template <Described T>
T FromBytes(std::span<const uint8_t> bytes) {
  T message;
  CodedInputStream reader(bytes);
  Decode(&message, T::schema, reader);
  return message;
}

}  // namespace Schema
