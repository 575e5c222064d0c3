// The keys of the game-server link: the client's RSA key, which the handshake uses, and the data key that the
// server sends back for everything after it.
#pragma once

#include <memory>
#include <stdexcept>

#include "net/Bytes.h"
#include "net/crypto/RsaKey.h"

namespace Game::Net {

using ::Net::Bytes;
using ::Net::ByteView;

namespace Error {

struct CRCError : std::runtime_error {
  using runtime_error::runtime_error;
};
struct DecryptError : std::runtime_error {
  using runtime_error::runtime_error;
};

}  // namespace Error

namespace Crypto {

enum class CryptoType : uint8_t { NONE = 0, AES = 1 };

struct CryptoKeyConfig {
  explicit CryptoKeyConfig(CryptoType type) : Type(type) {}
  virtual ~CryptoKeyConfig() = default;
  virtual Bytes CreateCryptoData() const = 0;

  CryptoType Type;
  Bytes Key;
};

struct AESKeyConfig : CryptoKeyConfig {
  AESKeyConfig() : CryptoKeyConfig(CryptoType::AES) {}
  Bytes CreateCryptoData() const override;
  static std::shared_ptr<AESKeyConfig> DecodeCryptoData(ByteView record);

  uint8_t EncryptType = 0;  // carried, not interpreted
  uint8_t KeyType = 0;      // 3 for a key of 32 bytes, 2 for 24, anything else for 16
  Bytes IV;                 // of the last packet sealed or opened
};

struct KeyConfigFactory {
  // None for an algorithm that the link does not know.
  static std::shared_ptr<CryptoKeyConfig> Create(CryptoType algorithm, ByteView keyRecord);
};

// AES-CBC over whole blocks, to another place or the same. A configuration without key or IV uses those of
// the settings.
struct AESCrypto {
  static constexpr size_t blockSize = 16;
  // Under a fresh IV, which is left in the configuration.
  static void Encrypt(ByteView blocks, uint8_t* to, AESKeyConfig& config);
  static void Decrypt(ByteView blocks, uint8_t* to, const AESKeyConfig& config);
};

struct RSAKeyConfig {
  Bytes PublicKeyBytes() const { return key.PublicDer(); }
  Bytes PriviteKeyBytes() const { return key.PrivateDer(); }
  ::Net::RsaKey key;
};

struct RSACrypto {
  static constexpr int32_t KEY_SIZE = 1024;
  static RSAKeyConfig CreateRSAKey() { return {::Net::RsaKey::Generate(KEY_SIZE)}; }
  // With the private key: the server holds the public one and so knows who speaks. A copy under the public
  // key would prove nothing, since that key has crossed the wire in the clear.
  static Bytes Encrypt(ByteView data, const RSAKeyConfig& config) { return config.key.Sign(data); }
  static Bytes Decrypt(ByteView data, const RSAKeyConfig& config) { return config.key.Decrypt(data); }
};

}  // namespace Crypto
}  // namespace Game::Net
