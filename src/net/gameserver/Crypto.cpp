/*
 * Converts the link's data key to and from its byte record and runs AES-CBC under it. A record
 * read by the factory becomes a configuration, which Encrypt and Decrypt hand to one shared cipher
 * routine. The configuration also carries the IV between calls: Encrypt leaves a new one there for
 * the caller to send, and Decrypt uses the one that the caller has put there.
 */
#include "net/gameserver/Crypto.h"

#include <openssl/rand.h>

#include "net/ServerConfig.h"
#include "net/crypto/OpenSsl.h"

namespace Game::Net::Crypto {

using ::Net::Require;

namespace {

size_t KeyLength(uint8_t keyType) { return keyType == 3 ? 32 : keyType == 2 ? 24 : 16; }

void RunCipher(ByteView blocks, uint8_t* to, const AESKeyConfig& config, bool encrypt) {
  if (blocks.size() % AESCrypto::blockSize != 0)
    throw std::runtime_error("The length is not a whole number of blocks");
  const HotFix_Project::ServerConfig& settings = HotFix_Project::TheServerConfig();
  auto otherwise = [](const Bytes& bytes, const std::string& text) {
    return bytes.empty() ? Engine::AsBytes(text) : ByteView(bytes);
  };
  ByteView key = otherwise(config.Key, settings.ENCRYPTION_KEY);
  ByteView iv = otherwise(config.IV, settings.DEFAULT_IV);
  const EVP_CIPHER* cipher = key.size() == 32   ? EVP_aes_256_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 16 ? EVP_aes_128_cbc()
                                                : nullptr;
  if (!cipher || iv.size() != AESCrypto::blockSize)
    throw std::runtime_error("The AES key or IV has a wrong length");
  ::Net::CipherContext context(EVP_CIPHER_CTX_new());
  int length = 0;
  // With padding off, whole blocks give exactly as many bytes, so one update writes everything and
  // no final step is needed. With it on, decryption would hold back the last block.
  Require(EVP_CipherInit_ex(context.get(), cipher, nullptr, key.data(), iv.data(), encrypt) &&
              EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
              EVP_CipherUpdate(context.get(), to, &length, blocks.data(), static_cast<int>(blocks.size())),
          "AES");
}

}  // namespace

Bytes AESKeyConfig::CreateCryptoData() const {
  Bytes record;
  ::Net::BigWriter(record).Byte(EncryptType).Byte(KeyType).Short(0).Put(Key);
  return record;
}

std::shared_ptr<AESKeyConfig> AESKeyConfig::DecodeCryptoData(ByteView record) {
  ::Net::BigReader reader(record);
  auto config = std::make_shared<AESKeyConfig>();
  config->EncryptType = reader.Byte();
  config->KeyType = reader.Byte();
  reader.Short();
  // KeyType alone decides how much is read: a 3 takes 32 bytes after the four bytes of head. The
  // key is then copied, since this view points into the record.
  ByteView key = reader.Take(KeyLength(config->KeyType));
  config->Key.assign(key.begin(), key.end());
  return config;
}

std::shared_ptr<CryptoKeyConfig> KeyConfigFactory::Create(CryptoType algorithm, ByteView keyRecord) {
  if (algorithm != CryptoType::AES) return nullptr;
  return AESKeyConfig::DecodeCryptoData(keyRecord);
}

void AESCrypto::Encrypt(ByteView blocks, uint8_t* to, AESKeyConfig& config) {
  config.IV.resize(blockSize);
  // The IV must be in place before the cipher runs, because RunCipher reads it from the
  // configuration.
  Require(RAND_bytes(config.IV.data(), static_cast<int>(blockSize)) == 1, "Random numbers");
  RunCipher(blocks, to, config, true);
}

void AESCrypto::Decrypt(ByteView blocks, uint8_t* to, const AESKeyConfig& config) {
  RunCipher(blocks, to, config, false);
}

}  // namespace Game::Net::Crypto
