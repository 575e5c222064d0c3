/*
 * Wraps OpenSSL and LZ4 for the gateway: a counter-mode stream, RSA encryption under a key given
 * as XML, a signed CRC and a compressed block with its length in front. The stream's constructor
 * sets key and counter once; after that the OpenSSL context holds the position, and each call
 * continues where the last one stopped. Rsa::Encrypt is the exception-free entry for callers, who
 * must check for an empty result.
 */
#include "net/gateway/Crypto.h"

#include <lz4.h>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/crypto/Crc32.h"
#include "net/crypto/OpenSsl.h"
#include "net/crypto/RsaKey.h"

namespace Crypto {

using Net::Bytes;
using Net::ByteView;
using Net::Require;

void CounterModeCryptoTransform::Free::operator()(evp_cipher_ctx_st* context) const {
  EVP_CIPHER_CTX_free(context);
}

CounterModeCryptoTransform::CounterModeCryptoTransform(ByteView key, ByteView counter)
    : context(EVP_CIPHER_CTX_new()) {
  constexpr size_t blockSize = 16;
  if (counter.size() != blockSize)
    throw std::invalid_argument(Engine::Format(
        "Counter size must be same as block size (actual: {0}, expected: {1})", {counter.size(), blockSize}));
  const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_ctr()
                             : key.size() == 24 ? EVP_aes_192_ctr()
                             : key.size() == 32 ? EVP_aes_256_ctr()
                                                : nullptr;
  if (!cipher) throw std::invalid_argument("An AES key has 16, 24 or 32 bytes");
  Require(EVP_EncryptInit_ex(context.get(), cipher, nullptr, key.data(), counter.data()), "AES");
}

CounterModeCryptoTransform::~CounterModeCryptoTransform() = default;

void CounterModeCryptoTransform::TransformBlock(ByteView input, uint8_t* output) {
  int length = 0;
  // Counter mode XORs the data with a key stream, so this encrypting call also decrypts, the
  // output is as long as the input and no final step is due. A call with 5 bytes and then one with
  // 11 use the same 16 stream bytes as a single call with 16.
  Require(EVP_EncryptUpdate(context.get(), output, &length, input.data(), static_cast<int>(input.size())),
          "AES");
}

Bytes CounterModeCryptoTransform::TransformFinalBlock(ByteView input) {
  Bytes output(input.size());
  TransformBlock(input, output.data());
  return output;
}

std::optional<Bytes> Rsa::Encrypt(std::string_view xmlPublicKey, ByteView data) {
  try {
    return Net::RsaKey::FromXml(xmlPublicKey).Encrypt(data);
  } catch (const std::exception& exception) {
    Engine::LogError(exception.what());
    return std::nullopt;
  }
}

bool Rsa::CheckIsPub(std::string_view xml) {
  return Net::RsaKey::KindOfXml(xml) == Net::RsaKey::XmlKind::PublicOnly;
}

// The cast keeps the bits, so a checksum of 0xFFFFFFFF becomes -1; the value to compare with has
// to be signed as well.
int32_t Crc::Crc32(ByteView bytes) { return static_cast<int32_t>(Net::Crc32(bytes)); }

Bytes ZLib::Zip(ByteView data) {
  constexpr size_t head = 4;
  // The bound is LZ4's worst case, so data that does not shrink still fits. For more than LZ4 can
  // take the bound is 0, which leaves no room, and the compression fails.
  Bytes container(head + LZ4_compressBound(static_cast<int>(data.size())));
  Net::WriteBig32(container.data(), static_cast<uint32_t>(data.size()));
  int length = LZ4_compress_default(reinterpret_cast<const char*>(data.data()),
                                    reinterpret_cast<char*>(container.data() + head),
                                    static_cast<int>(data.size()), static_cast<int>(container.size() - head));
  if (length <= 0) throw std::runtime_error("The data cannot be compressed");
  container.resize(head + length);
  return container;
}

Bytes ZLib::UnZip(ByteView container) {
  Net::BigReader reader(container);
  size_t length = static_cast<uint32_t>(reader.Int());
  ByteView block = reader.Rest();
  // A byte of a block stands for at most 255: a length beyond that is a lie, not to be allocated for.
  constexpr size_t mostPerByte = 255;
  Bytes data(length <= block.size() * mostPerByte ? length : 0);
  int unpacked = data.size() < length
                     ? -1
                     : LZ4_decompress_safe(reinterpret_cast<const char*>(block.data()),
                                           reinterpret_cast<char*>(data.data()),
                                           static_cast<int>(block.size()), static_cast<int>(length));
  // LZ4 returns the number of bytes it wrote, so a block that ends early is refused too: 90 bytes
  // where 100 were announced throw.
  if (unpacked != static_cast<int>(length)) throw std::runtime_error("The compressed data is damaged");
  return data;
}

}  // namespace Crypto
