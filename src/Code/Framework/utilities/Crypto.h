// The framework's names for what protects the gateway's traffic, with calls of their own form.
#pragma once

#include "net/crypto/RsaKey.h"
#include "net/gateway/Crypto.h"

namespace Frame::Crypto {

using ::Crypto::CounterModeCryptoTransform;

class AesEncryptor {
 public:
  AesEncryptor(Net::ByteView key, Net::ByteView counter) : stream(key, counter) {}
  // From the position to the end.
  Net::Bytes Encrypt(Net::ByteView data, size_t startPos = 0) {
    return stream.TransformFinalBlock(data.subspan(startPos));
  }

 private:
  CounterModeCryptoTransform stream;
};

class AesDecryptor {
 public:
  AesDecryptor(Net::ByteView key, Net::ByteView counter) : stream(key, counter) {}
  // A length of 0 means all of the data.
  Net::Bytes Decrypt(Net::ByteView data, size_t inputOffset = 0, size_t length = 0) {
    return stream.TransformFinalBlock(length == 0 ? data : data.subspan(inputOffset, length));
  }

 private:
  CounterModeCryptoTransform stream;
};

struct Crc {
  static int32_t Crc32(Net::ByteView bytes) { return ::Crypto::Crc::Crc32(bytes); }
};

struct ZLib {
  static Net::Bytes Zip(Net::ByteView unzip) { return ::Crypto::ZLib::Zip(unzip); }
  static Net::Bytes UnZip(Net::ByteView zip) { return ::Crypto::ZLib::UnZip(zip); }
};

struct RSAExtention {
  static Net::RsaKey FromXmlString(std::string_view xml) { return Net::RsaKey::FromXml(xml); }
  static std::string ToXmlString(const Net::RsaKey& rsa, bool includePrivateParameters) {
    return rsa.ToXml(includePrivateParameters);
  }
};

// Keys are XML. What fails is logged and gives none.
struct RSA {
  struct KeyPair {
    std::string privateXml, publicXml;
  };
  static KeyPair Key();
  static std::optional<Net::Bytes> Encrypt(std::string_view publicXml, Net::ByteView data);
  static std::optional<Net::Bytes> Decrypt(std::string_view privateXml, Net::ByteView data);
  // Texts pass as UTF-16, lowest byte first; sealed ones are Base64.
  static std::optional<std::string> EncryptText(std::string_view publicXml, std::string_view text);
  static std::optional<std::string> DecryptText(std::string_view privateXml, std::string_view sealed);

  static bool CheckIsPub(std::string_view xml) { return ::Crypto::Rsa::CheckIsPub(xml); }
  static bool CheckIsKey(std::string_view xml) {  // a key with all of its private part
    return Net::RsaKey::KindOfXml(xml) == Net::RsaKey::XmlKind::Complete;
  }
};

}  // namespace Frame::Crypto
