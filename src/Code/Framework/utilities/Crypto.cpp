/*
 * Wraps RSA with XML keys so that failures while encrypting or decrypting are logged and come back
 * as none, while those of key generation reach the caller.
 */
#include "Code/Framework/utilities/Crypto.h"

#include "Code/Framework/log/Debug.h"
#include "net/crypto/Base64.h"

namespace Frame::Crypto {

using Net::Bytes;
using Net::ByteView;
using Net::RsaKey;

namespace {

template <class Action>
auto OrNone(Action action) -> std::optional<decltype(action())> {
  // Callers do all their work inside the action, reading the key included, so a malformed key also
  // ends as none.
  try {
    return action();
  } catch (const std::exception& exception) {
    Debug::LogError(exception.what());
    return std::nullopt;
  }
}

}  // namespace

RSA::KeyPair RSA::Key() {
  RsaKey key = RsaKey::Generate(1024);
  // The order follows the fields of KeyPair, private first; both are strings, so a swap would
  // compile and give out the private key as the public one.
  return {key.ToXml(true), key.ToXml(false)};
}

std::optional<Bytes> RSA::Encrypt(std::string_view publicXml, ByteView data) {
  return OrNone([&] { return RsaKey::FromXml(publicXml).Encrypt(data); });
}

std::optional<Bytes> RSA::Decrypt(std::string_view privateXml, ByteView data) {
  return OrNone([&] { return RsaKey::FromXml(privateXml).Decrypt(data); });
}

std::optional<std::string> RSA::EncryptText(std::string_view publicXml, std::string_view text) {
  return OrNone([&] {
    Bytes plain;
    // Splitting by shifts fixes the byte order on every machine: the unit 0x20AC becomes AC 20.
    for (char16_t unit : Engine::ToUtf16(text)) {
      plain.push_back(static_cast<uint8_t>(unit));
      plain.push_back(static_cast<uint8_t>(unit >> 8));
    }
    return Net::ToBase64(RsaKey::FromXml(publicXml).Encrypt(plain));
  });
}

std::optional<std::string> RSA::DecryptText(std::string_view privateXml, std::string_view sealed) {
  return OrNone([&] {
    Bytes plain = RsaKey::FromXml(privateXml).Decrypt(Net::FromBase64(sealed));
    std::u16string text;
    // Joins the pairs again, AC | 20 << 8 giving 0x20AC; an odd last byte is left out.
    for (size_t i = 0; i + 1 < plain.size(); i += 2)
      text += static_cast<char16_t>(plain[i] | plain[i + 1] << 8);
    return Engine::FromUtf16(text);
  });
}

}  // namespace Frame::Crypto
