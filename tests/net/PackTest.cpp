/*
 * Checks how CPack writes frames, reads them and refuses damaged ones. Bodies are also built by
 * hand, with each combination of flags. Sender and receiver are cipher streams that must advance
 * together, so a refused frame may not move the receiver.
 */
#include "net/gateway/CPack.h"
#include "tests/net/Links.h"

using namespace Net;

namespace {

class Pack : public testing::Test {
 protected:
  // A frame's body as another peer may write it.
  Bytes Body(uint8_t flags, Bytes payload, uint32_t checksumError = 0) {
    // Packing comes first, then encryption, and the checksum covers the result. A reader can
    // therefore check a frame before decrypting it.
    if (flags & 0x80) payload = Crypto::ZLib::Zip(payload);
    if (flags & 0x40) payload = sender.Encrypt(payload);
    Bytes body(5);
    body[0] = flags;
    WriteLittle32(&body[1], (flags & 0x20 ? Crypto::Crc::Crc32(payload) : 0) ^ checksumError);
    body.insert(body.end(), payload.begin(), payload.end());
    return body;
  }
  std::string ErrorOf(const Bytes& body, int32_t index) {
    try {
      pack.Decode(body, receiver, index);
      return "";
    } catch (const std::exception& exception) {
      return exception.what();
    }
  }

  Common::CPack pack;
  Bytes key = Bytes(16, 5);
  Crypto::AesEncryptor sender{key, key};
  Crypto::AesDecryptor receiver{key, key};
};

}  // namespace

TEST_F(Pack, PlainAndEncryptedFramesKeepTheStreamInStep) {
  int encrypted = 0;
  for (int i = 0; i < 500; i++) {
    Bytes message(10, static_cast<uint8_t>(i)), frame = pack.Encode(message, sender, i % 31, 0xE0);
    // 4 bytes of length, 5 of flags and checksum, 10 of message; the length counts the last 15.
    ASSERT_EQ(frame.size(), 19u);
    ASSERT_EQ(ReadLittle32(frame.data()), 15u);
    encrypted += frame[4] >> 6;
    ASSERT_EQ(pack.Decode(ByteView(frame).subspan(4), receiver, i % 31), message) << i;
  }
  EXPECT_NEAR(encrypted, 150, 50);
}

TEST_F(Pack, ReadsEveryKindOfFrame) {
  // The upper three bits run through their 8 combinations, the lower five hold index 30.
  for (int kinds = 0; kinds < 8; kinds++)
    EXPECT_EQ(pack.Decode(Body(static_cast<uint8_t>(kinds << 5 | 30), Bytes(1000, 7)), receiver, 30),
              Bytes(1000, 7));
}

TEST_F(Pack, RefusesDamageBeforeItTouchesTheStream) {
  EXPECT_EQ(ErrorOf(Body(3, {1}), 4), "Recv error idx 3   lidx4");
  EXPECT_EQ(ErrorOf(Body(0x60, {}, 1), 0), "Recv error crc32 1   ncrc320");
  EXPECT_EQ(ErrorOf(Body(0, {1}, 7), 0), "Recv error crc32 7   ncrc320");
  EXPECT_NE(ErrorOf({0, 0}, 0), "");
  EXPECT_EQ(pack.Decode(Body(0x60, {1, 2, 3}), receiver, 0), (Bytes{1, 2, 3}));
}
