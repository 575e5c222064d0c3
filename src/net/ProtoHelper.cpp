/*
 * Writes and reads messages that carry their class name, using PType to get from a message to its
 * name and from a name to a new message. Decoding needs the type registered under its full name.
 */
#include "net/ProtoHelper.h"

#include <stdexcept>

#include "net/PType.h"
#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"

namespace ProtoHelper {

std::vector<uint8_t> EncodeWithName(const IMessage& message) {
  std::string name = PType::GetPType(message).fullName;
  // The length has to fit in one byte.
  if (name.size() > 255) {
    throw std::runtime_error("PB:name->" + name + " is To Long " + std::to_string(name.size()) + " > 255");
  }
  CodedOutputStream writer;
  writer.WriteRawByte(static_cast<uint8_t>(name.size()));
  writer.WriteRawBytes({reinterpret_cast<const uint8_t*>(name.data()), name.size()});
  message.Encode(writer);
  return {writer.Bytes().begin(), writer.Bytes().end()};
}

IMessage DecodeWithName(std::span<const uint8_t> bytes, std::string& name) {
  // With a count of 3 at least 4 bytes are needed; exactly 4 leave an empty message body.
  if (bytes.empty() || bytes.size() <= bytes[0]) throw std::runtime_error("A message ends within its name");
  std::string metaName(bytes.begin() + 1, bytes.begin() + 1 + bytes[0]);
  IMessage message = PType::CreateInstance(PType::FindType(metaName));
  name = metaName.substr(metaName.rfind('.') + 1);
  CodedInputStream reader(bytes.subspan(1 + metaName.size()));
  message.Decode(reader);
  return message;
}

}  // namespace ProtoHelper
