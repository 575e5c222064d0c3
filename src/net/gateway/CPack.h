#pragma once

#include <random>

#include "net/gateway/Transport.h"

namespace Net::Common {

// The pack that a client has until it is given another. Behind the length stand a flags byte, with the
// frame's number in its low five bits, and a checksum; three frames in ten are encrypted.
class CPack final : public IPack {
 public:
  Bytes Encode(ByteView message, ::Crypto::AesEncryptor& encryptor, int32_t sendIndex, uint8_t flag) override;
  Bytes Decode(ByteView body, ::Crypto::AesDecryptor& decryptor, int32_t receiveIndex) override;

 private:
  std::minstd_rand random{std::random_device{}()};
};

}  // namespace Net::Common
