// Records as protocol messages: the protocol-buffers wire format, by description. Fields at their default are
// left out, but for packed lists, which always stand there; nested lengths take five bytes.
#pragma once

#include <vector>

#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"
#include "schema/IMessage.h"

namespace Schema {

void Encode(const void* record, const Description& schema, CodedOutputStream& writer);
// Replaces all that the record held with what is left of the reader's current value.
void Decode(void* record, const Description& schema, CodedInputStream& reader);

// The same into a new record.
std::shared_ptr<void> Read(const Description& schema, CodedInputStream& reader);

template <Described T>
std::vector<uint8_t> ToBytes(const T& message) {
  CodedOutputStream writer;
  Encode(&message, T::schema, writer);
  return {writer.Bytes().begin(), writer.Bytes().end()};
}
template <Described T>
std::shared_ptr<T> FromBytes(std::span<const uint8_t> bytes) {
  CodedInputStream reader(bytes);
  return std::static_pointer_cast<T>(Read(T::schema, reader));
}

}  // namespace Schema
