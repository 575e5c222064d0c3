/*
 * Frames gateway messages with a length, a flags byte and a checksum field, and undoes this on
 * receipt. The cipher streams move on only for frames flagged as encrypted, so the receiver must
 * decode the frames in the order in which they were encoded.
 */
#include "net/gateway/CPack.h"

#include <stdexcept>
#include <string>

namespace Net::Common {

namespace {

constexpr size_t lengthSize = 4, headSize = 5;
constexpr uint8_t numberMask = 0x1F, hasChecksum = 0x20, isEncrypted = 0x40, isCompressed = 0x80;

}  // namespace

Bytes CPack::Encode(ByteView message, ::Crypto::AesEncryptor& encryptor, int32_t sendIndex, uint8_t) {
  Bytes frame(lengthSize + headSize + message.size());
  // The length leaves out its own four bytes: a message of 10 bytes gives 15 here and a frame of
  // 19.
  WriteLittle32(frame.data(), static_cast<uint32_t>(headSize + message.size()));
  frame[lengthSize] = sendIndex & numberMask;
  uint8_t* payload = frame.data() + lengthSize + headSize;
  if (random() % 10 <= 2) {
    frame[lengthSize] |= isEncrypted;
    encryptor.Encrypt(message, payload);
  } else {
    std::copy(message.begin(), message.end(), payload);
  }
  return frame;
}

Bytes CPack::Decode(ByteView body, ::Crypto::AesDecryptor& decryptor, int32_t receiveIndex) {
  if (body.size() < headSize) throw std::runtime_error("Recv Decode data null");
  uint8_t flags = body[0];
  // This lies between 0 and 31, so the caller has to pass a receiveIndex that is already wrapped:
  // a sendIndex of 33 travels as 1.
  int32_t number = flags & numberMask;
  if (number != receiveIndex)
    throw std::runtime_error("Recv error idx " + std::to_string(number) + "   lidx" +
                             std::to_string(receiveIndex));
  ByteView payload = body.subspan(headSize);
  auto checksum = static_cast<int32_t>(ReadLittle32(body.data() + 1));
  int32_t expected = flags & hasChecksum ? ::Crypto::Crc::Crc32(payload) : 0;
  if (checksum != expected)
    throw std::runtime_error("Recv error crc32 " + std::to_string(checksum) + "   ncrc32" +
                             std::to_string(expected));
  // Number and checksum have been checked by now, so a frame refused for either does not move the
  // decryption stream.
  Bytes message = flags & isEncrypted ? decryptor.Decrypt(payload) : Bytes(payload.begin(), payload.end());
  return flags & isCompressed ? ::Crypto::ZLib::UnZip(message) : message;
}

}  // namespace Net::Common
