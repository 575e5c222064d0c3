// Messages with their class in front: one byte that counts the bytes of the class's full name, the name, and
// the message.
#pragma once

#include <span>
#include <vector>

#include "schema/IMessage.h"

namespace ProtoHelper {

std::vector<uint8_t> EncodeWithName(const IMessage& message);
// Also tells the short name of the class.
IMessage DecodeWithName(std::span<const uint8_t> bytes, std::string& name);

}  // namespace ProtoHelper
