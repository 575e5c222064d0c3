/*
 * Leaves the checksum to libdeflate, which continues from `before`.
 */
#include "net/crypto/Crc32.h"

#include <libdeflate.h>

namespace Net {

uint32_t Crc32(ByteView bytes, uint32_t before) {
  return libdeflate_crc32(before, bytes.data(), bytes.size());
}

}  // namespace Net
