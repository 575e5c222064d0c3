// What protects the gateway's traffic: a running AES stream for each direction, RSA for the first key, and
// the checksum and the compression that frames may carry.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "net/Bytes.h"

struct evp_cipher_ctx_st;

namespace Crypto {

// AES in counter mode. The stream runs on from call to call, so both ends must pass the same bytes in the
// same order. Encrypting and decrypting are the same operation.
class CounterModeCryptoTransform {
 public:
  // A key of 16, 24 or 32 bytes; the counter is one 16-byte number, most significant byte first.
  CounterModeCryptoTransform(Net::ByteView key, Net::ByteView counter);
  ~CounterModeCryptoTransform();
  CounterModeCryptoTransform(CounterModeCryptoTransform&&) noexcept = default;

  void TransformBlock(Net::ByteView input, uint8_t* output);  // the output may be the input
  Net::Bytes TransformFinalBlock(Net::ByteView input);

 private:
  struct Free {
    void operator()(evp_cipher_ctx_st* context) const;
  };
  std::unique_ptr<evp_cipher_ctx_st, Free> context;
};

class AesEncryptor {
 public:
  AesEncryptor(Net::ByteView key, Net::ByteView counter) : stream(key, counter) {}
  Net::Bytes Encrypt(Net::ByteView data) { return stream.TransformFinalBlock(data); }
  void Encrypt(Net::ByteView data, uint8_t* output) { stream.TransformBlock(data, output); }

 private:
  CounterModeCryptoTransform stream;
};

class AesDecryptor {
 public:
  AesDecryptor(Net::ByteView key, Net::ByteView counter) : stream(key, counter) {}
  Net::Bytes Decrypt(Net::ByteView data) { return stream.TransformFinalBlock(data); }

 private:
  CounterModeCryptoTransform stream;
};

struct Rsa {
  // None when it fails, which is logged.
  static std::optional<Net::Bytes> Encrypt(std::string_view xmlPublicKey, Net::ByteView data);
  // Throws when the text is no XML.
  static bool CheckIsPub(std::string_view xml);
};

struct Crc {
  static int32_t Crc32(Net::ByteView bytes);
};

// One LZ4 block behind its unpacked length.
struct ZLib {
  static Net::Bytes Zip(Net::ByteView data);
  static Net::Bytes UnZip(Net::ByteView container);
};

}  // namespace Crypto
