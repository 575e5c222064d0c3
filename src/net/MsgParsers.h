// Makes the game server's messages out of their id and bytes.
#pragma once

#include <span>

#include "schema/IMessage.h"

namespace Game::Protocols::MsgParsers {

// None for an id that no message has. Throws InvalidProtocolBufferException on bytes that are no message.
IMessage ParseMsg(int32_t type, std::span<const uint8_t> data);

}  // namespace Game::Protocols::MsgParsers
