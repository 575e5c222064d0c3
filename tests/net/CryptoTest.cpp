/*
 * Checks the checksum, the ciphers and the packing of data, against published results where there
 * are any and otherwise by going there and back. Each test makes its own keys and shares nothing
 * with the others. Bad input has to end in an exception, a plain no or an empty result.
 */
#include <gtest/gtest.h>

#include "Code/Framework/utilities/Crypto.h"
#include "net/crypto/Crc32.h"
#include "net/crypto/RsaKey.h"
#include "net/gateway/Crypto.h"
#include "tests/net/Links.h"

using namespace Net;

TEST(Crypto, TheChecksumIsTheStandardOne) {
  EXPECT_EQ(Crc32(BytesOf("123456789")), 0xCBF43926u);
  // The second argument is the checksum so far, so a text may be summed in parts.
  EXPECT_EQ(Crc32(BytesOf("6789"), Crc32(BytesOf("12345"))), 0xCBF43926u);
  EXPECT_EQ(Crypto::Crc::Crc32({}), 0);
}

// The counter-mode vectors of NIST SP 800-38A, F.5.1, taken in uneven pieces.
TEST(Crypto, TheStreamRunsOnFromCallToCall) {
  Bytes key = FromHex("2b7e151628aed2a6abf7158809cf4f3c"),
        counter = FromHex("f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff");
  Bytes plain = FromHex("6bc1bee22e409f96e93d7e117393172aae2d8a571e03ac9c9eb76fac45af8e51");
  Bytes sealed = FromHex("874d6191b620e3261bef6864990db6ce9806f66b7970fdff8617187bb9fffdff");
  Crypto::AesEncryptor encryptor(key, counter);
  // Ten bytes end in the middle of a 16-byte block, so the rest of that block's key stream has to
  // wait for the next call.
  Bytes result = encryptor.Encrypt(ByteView(plain).first(10));
  Bytes rest = encryptor.Encrypt(ByteView(plain).subspan(10));
  result.insert(result.end(), rest.begin(), rest.end());
  EXPECT_EQ(result, sealed);
  EXPECT_EQ(Crypto::AesDecryptor(key, counter).Decrypt(sealed), plain);

  // All ones wraps to all zeros.
  Crypto::AesEncryptor wrapping(key, Bytes(16, 0xFF)), zero(key, Bytes(16));
  // The first block uses up the counter of all ones, so byte 16 is the first one made from the
  // counter zero.
  EXPECT_EQ(ByteView(wrapping.Encrypt(Bytes(32))).subspan(16)[0], zero.Encrypt(Bytes(16))[0]);
  EXPECT_THROW(Crypto::AesEncryptor(key, Bytes(15)), std::invalid_argument);
}

TEST(Crypto, KeysTravelAsXml) {
  RsaKey key = RsaKey::Generate(1024);
  std::string publicXml = key.ToXml(false);
  // These are 172 characters of Base64 for the 128 bytes of the modulus, 4 for the exponent and 67
  // for the tags.
  EXPECT_EQ(publicXml.size(), 243u);
  EXPECT_TRUE(Crypto::Rsa::CheckIsPub(publicXml));
  EXPECT_FALSE(Crypto::Rsa::CheckIsPub(key.ToXml(true)));
  EXPECT_FALSE(Crypto::Rsa::CheckIsPub("<RSAKeyValue></RSAKeyValue>"));
  EXPECT_FALSE(Crypto::Rsa::CheckIsPub("<Key><Modulus>AQAB</Modulus><Exponent>AQAB</Exponent></Key>"));
  EXPECT_THROW(Crypto::Rsa::CheckIsPub("no key"), std::runtime_error);

  auto sealed = Crypto::Rsa::Encrypt(publicXml, BytesOf("sixteen bytes ok"));
  ASSERT_TRUE(sealed);
  EXPECT_EQ(sealed->size(), 128u);
  Bytes opened = RsaKey::FromXml(key.ToXml(true)).Decrypt(*sealed);
  EXPECT_EQ(opened, BytesOf("sixteen bytes ok"));
}

TEST(Crypto, TextsPassUnderAKeyPair) {
  auto [privateXml, publicXml] = Frame::Crypto::RSA::Key();
  EXPECT_TRUE(Frame::Crypto::RSA::CheckIsKey(privateXml));
  EXPECT_FALSE(Frame::Crypto::RSA::CheckIsKey(publicXml));
  std::string text = "中 a 😀";
  auto sealed = Frame::Crypto::RSA::EncryptText(publicXml, text);
  EXPECT_EQ(Frame::Crypto::RSA::DecryptText(privateXml, sealed.value()), text);
  Engine::LogCapture log;
  EXPECT_FALSE(Frame::Crypto::RSA::DecryptText(publicXml, *sealed));
  // A public key can't decrypt: that gives no text and one logged error, but no exception.
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 1);
}

TEST(Crypto, CompressedDataIsCheckedBeforeItIsBelieved) {
  for (const Bytes& data : {Bytes(), Bytes(1, 7), Bytes(100'000, 7)})
    EXPECT_EQ(Crypto::ZLib::UnZip(Crypto::ZLib::Zip(data)), data);
  Bytes lying = Crypto::ZLib::Zip(Bytes(1000, 7));
  // The packed data begins with its full length, highest byte first, so 1000 turns into
  // 2130707432.
  lying[0] = 0x7F;  // says two thousand million bytes
  EXPECT_THROW(Crypto::ZLib::UnZip(lying), std::runtime_error);
  Bytes cut = Crypto::ZLib::Zip(Bytes(1000, 7));
  // The length at the front stays true, but the data ends too soon.
  cut.resize(cut.size() / 2);
  EXPECT_THROW(Crypto::ZLib::UnZip(cut), std::runtime_error);
}
