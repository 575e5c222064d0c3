/*
 * Converts between bytes and Base64 text with OpenSSL's EVP encoder and decoder.
 */
#include "net/crypto/Base64.h"

#include "net/crypto/OpenSsl.h"

namespace Net {

std::string ToBase64(ByteView bytes) {
  // Four characters for each started group of three bytes, plus the NUL that OpenSSL writes: 4
  // bytes need 9, and the resize leaves 8.
  std::string text(4 * ((bytes.size() + 2) / 3) + 1, '\0');
  text.resize(
      EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(), static_cast<int>(bytes.size())));
  return text;
}

Bytes FromBase64(std::string_view text) {
  std::unique_ptr<EVP_ENCODE_CTX, FreeWith<EVP_ENCODE_CTX_free>> context(EVP_ENCODE_CTX_new());
  Bytes bytes(text.size() + 3);
  int length = 0, tail = 0;
  EVP_DecodeInit(context.get());
  // DecodeUpdate returns 0, not 1, once it has met the end of the data, so only negative results
  // are errors.
  bool valid =
      EVP_DecodeUpdate(context.get(), bytes.data(), &length, reinterpret_cast<const uint8_t*>(text.data()),
                       static_cast<int>(text.size())) >= 0 &&
      EVP_DecodeFinal(context.get(), bytes.data() + length, &tail) >= 0;
  if (!valid) throw std::runtime_error("Invalid Base64 text");
  bytes.resize(length + tail);
  return bytes;
}

}  // namespace Net
