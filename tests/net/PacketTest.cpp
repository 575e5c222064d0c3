/*
 * Checks the bytes of the game server's packets: the outer frame, the data message within it and
 * its encryption with a key record. Fixed bytes are compared in both directions, one response
 * having been sealed by OpenSSL, so that encoder and decoder can't agree on a common mistake.
 */
#include "net/gameserver/Packets.h"

#include "tests/net/Links.h"

using namespace Game::Net;
using namespace Game::Net::Codec;
using namespace Game::Net::Msg;

namespace {

std::shared_ptr<Crypto::AESKeyConfig> KnownKey() {
  // Encrypt type 0, key type 1 (16 bytes), two bytes that mean nothing, the key.
  return Crypto::AESKeyConfig::DecodeCryptoData(FromHex("00f89ffc631b146b7379ac8fa5ae0670579f7573"));
}

// A response, sealed with OpenSSL's command line.
const char* const sealedResponse =
    "00480000bc26802f00000022101112131415161718191a1b1c1d1e1fd8e3cba00f4073a21d2412918840eea4921b63ce5d244fbb"
    "9f74ea25e1"
    "ae8c10c32417d11808ff16e8acc8ebf9ab5bb9";

DataMsg Open(const Bytes& frame) {
  return DataMsgDecoder::Decode(*NetMsgDecoder::Decode(frame), KnownKey().get());
}

}  // namespace

TEST(Packets, FramesAreLaidOutAsTheServerReadsThem) {
  EXPECT_EQ(NetMsgEncoder::Encode({MsgType::HEARTBEAT, {}}), FromHex("000000bb"));
  // The header holds the lower 16 bits of the length, the high byte first, then bits 16 to 23,
  // then the type. 1'000'000 is 0x0f4240 and becomes 42 40 0f, followed by 00 for data.
  for (auto [length, header] :
       {std::pair(40'000, "9c400000"), {65'536, "00000100"}, {1'000'000, "42400f00"}}) {
    Bytes frame = NetMsgEncoder::Encode({MsgType::DATA, Bytes(length, 7)});
    EXPECT_EQ(Bytes(frame.begin(), frame.begin() + 4), FromHex(header));
    EXPECT_FALSE(NetMsgDecoder::Decode(ByteView(frame).first(length + 3)));
    EXPECT_EQ(NetMsgDecoder::Decode(frame)->Data.size(), length);
  }

  Bytes body = FromHex("000004b00801");
  DataMsg request{.PacketType = PacketType::REQUEST, .MessageId = 7, .OpCode = 1200, .Data = body};
  // 0x18 is 24, the bytes after the header: 2 + 4 + 4 + 4 + 4 and the 6 of the body.
  EXPECT_EQ(DataMsgEncoder::Encode(request, nullptr), FromHex("00180000"
                                                              "0100"
                                                              "00000007"
                                                              "00000007"
                                                              "000004b0"
                                                              "00000006"
                                                              "000004b00801"));
  request.PacketType = PacketType::SEND;
  EXPECT_THROW(DataMsgEncoder::Encode(request, nullptr), std::runtime_error);
}

TEST(Packets, SealedOnesOpenWithTheirKeyOnly) {
  DataMsg response = Open(FromHex(sealedResponse));
  EXPECT_EQ(response.PacketType, PacketType::RESPONSE);
  EXPECT_EQ(response.MessageId, 7);
  EXPECT_EQ(response.OpCode, 1);
  EXPECT_EQ(response.DataErrorType, -3);
  EXPECT_EQ(Copy(response.Data), FromHex("000004b10801"));

  // Flips one bit, cuts bytes off the end and writes the header anew. The outer frame stays valid,
  // so the error comes from the layer below.
  auto broken = [](size_t place, size_t missing = 0) {
    Bytes frame = FromHex(sealedResponse);
    frame[place] ^= 1;
    frame.resize(frame.size() - missing);
    NetMsgEncoder::WriteHeader(frame, MsgType::DATA);
    return frame;
  };
  EXPECT_THROW(Open(broken(4)), Error::CRCError);
  EXPECT_THROW(Open(broken(30)), Error::CRCError);
  // The cut leaves no whole number of blocks, and that is reported before the checksum, which is
  // compared after decryption.
  EXPECT_THROW(Open(broken(30, 1)), Error::DecryptError);
  EXPECT_THROW(Open(broken(8)), std::runtime_error);      // a length beyond the data
  // 16 of the 76 bytes are left: 4 of header, 8 of checksum and length, and 4 where the IV needs
  // 16.
  EXPECT_THROW(Open(broken(4, 60)), std::runtime_error);  // no room for the IV
  EXPECT_THROW(DataMsgDecoder::Decode(*NetMsgDecoder::Decode(FromHex(sealedResponse)), nullptr),
               std::runtime_error);
}

// 18 bytes before the body, then whole blocks only.
TEST(Packets, EverySealIsFresh) {
  auto key = KnownKey();
  // Header, checksum, length and IV take 28 bytes. A body of 14 makes 32 bytes with its 18 in
  // front, exactly two blocks, and gets no further one: 60. With 15 it is 33, hence three blocks:
  // 76.
  for (auto [size, frameSize] : {std::pair(10, 60), {14, 60}, {15, 76}}) {
    Bytes body(size, 7);
    DataMsg request{.PacketType = PacketType::REQUEST, .Data = body};
    Bytes first = DataMsgEncoder::Encode(request, key.get()),
          second = DataMsgEncoder::Encode(request, key.get());
    EXPECT_EQ(first.size(), frameSize);
    EXPECT_NE(first, second);
    ByteView plain = DataMsgDecoder::Decrypt(ByteView(first).subspan(4), second.data(), *key);
    EXPECT_EQ(Copy(plain.subspan(18, size)), body);
  }
}

TEST(Packets, AKeyRecordHoldsAsManyBytesAsItsTypeSays) {
  // An unknown type such as 7 is read as 16 bytes.
  for (auto [type, length] : {std::pair(1, 16), {2, 24}, {3, 32}, {7, 16}}) {
    Bytes record(4 + length, 9);
    record[1] = static_cast<uint8_t>(type);
    EXPECT_EQ(Crypto::AESKeyConfig::DecodeCryptoData(record)->Key.size(), length);
    record.pop_back();
    EXPECT_THROW(Crypto::AESKeyConfig::DecodeCryptoData(record), std::runtime_error);
  }
}
