#pragma once

#include "net/Bytes.h"

namespace Net {

// The CRC-32 of zlib and PNG. `before` is the result over the bytes in front of these.
uint32_t Crc32(ByteView bytes, uint32_t before = 0);

}  // namespace Net
