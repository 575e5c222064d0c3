/*
 * Builds each outgoing request in one buffer and unpacks each incoming packet into another.
 * Encoding leaves room for header and seal, appends the request, encrypts it where it stands and
 * writes the header last, when the length is final. Decoding finds a complete frame in the
 * received bytes, opens or copies its body and reads the fields from the plain bytes. A received
 * packet's data is a view into that plain buffer, which the packet itself keeps alive.
 */
#include "net/gameserver/Packets.h"

#include "net/crypto/Crc32.h"

namespace Game::Net::Codec {

using Crypto::AESCrypto;
using Crypto::AESKeyConfig;
using Crypto::CryptoType;
using Msg::DataMsg;
using Msg::NetMsg;
using Msg::PacketType;
using ::Net::BigReader;
using ::Net::BigWriter;

namespace {

std::string NumberOf(auto type) { return std::to_string(static_cast<int>(type)); }

void PackRequest(const DataMsg& packet, Bytes& frame) {
  BigWriter(frame)
      .Byte(static_cast<uint8_t>(packet.PacketType))
      .Byte(static_cast<uint8_t>(packet.CompressType))
      .Int(packet.MessageId)
      .Int(packet.MessageId)
      .Int(packet.OpCode)
      .Int(static_cast<uint32_t>(packet.Data.size()))
      .Put(packet.Data);
}

DataMsg Depack(ByteView plain) {
  BigReader reader(plain);
  DataMsg packet;
  packet.PacketType = static_cast<PacketType>(reader.Byte());
  if (packet.PacketType != PacketType::RESPONSE && packet.PacketType != PacketType::SEND)
    throw std::runtime_error("invalid packet type:" + NumberOf(packet.PacketType));
  packet.CompressType = static_cast<Msg::CompressType>(reader.Byte());
  if (packet.PacketType == PacketType::RESPONSE) packet.MessageId = reader.Int();
  packet.OpCode = reader.Int();
  if (packet.PacketType == PacketType::RESPONSE) {
    reader.Take(12);
    packet.DataErrorType = static_cast<int16_t>(reader.Short());
  }
  int32_t length = reader.Int();
  if (length < 0) throw std::runtime_error("A packet has a negative length");
  // The stated length cuts off the zeros of the last block: a response with 1 byte of data has 29
  // plain bytes and arrives as 32, so 4 are left here, of which 1 is taken. A length beyond the
  // rest yields just the rest.
  packet.Data = reader.Rest().first(std::min<size_t>(length, reader.Rest().size()));
  return packet;
}

}  // namespace

Bytes NetMsgEncoder::Encode(const NetMsg& frame) {
  Bytes bytes(NetMsg::MIN_LENGTH);
  BigWriter(bytes).Put(frame.Data);
  WriteHeader(bytes, frame.Type);
  return bytes;
}

void NetMsgEncoder::WriteHeader(Bytes& frame, Msg::MsgType type) {
  size_t length = frame.size() - NetMsg::MIN_LENGTH;
  if (length >> 24) throw std::runtime_error("A frame cannot carry " + std::to_string(length) + " bytes");
  // The order is middle, low, high byte: 70000 is 0x011170 and is written as 0x11, 0x70, 0x01.
  frame[0] = static_cast<uint8_t>(length >> 8);
  frame[1] = static_cast<uint8_t>(length);
  frame[2] = static_cast<uint8_t>(length >> 16);
  frame[3] = static_cast<uint8_t>(type);
}

std::optional<NetMsg> NetMsgDecoder::Decode(ByteView received) {
  if (received.size() < NetMsg::MIN_LENGTH) return std::nullopt;
  size_t length = received[0] << 8 | received[1] | received[2] << 16;
  // The check above keeps this subtraction from wrapping around.
  if (received.size() - NetMsg::MIN_LENGTH < length) return std::nullopt;
  return NetMsg{static_cast<Msg::MsgType>(received[3]), received.subspan(NetMsg::MIN_LENGTH, length)};
}

Bytes DataMsgEncoder::Encode(const DataMsg& packet, Crypto::CryptoKeyConfig* dataKey) {
  if (packet.PacketType != PacketType::REQUEST)
    throw std::runtime_error("invalid packet type:" + NumberOf(packet.PacketType));
  auto* key = dataKey && dataKey->Type == CryptoType::AES ? static_cast<AESKeyConfig*>(dataKey) : nullptr;
  // A header of 4, a seal of 24, the request's own 18 bytes of fields and at most 15 of filling
  // make 61, so the frame need not be reallocated when Encrypt lengthens it.
  constexpr size_t mostAround = 64;
  Bytes frame;
  frame.reserve(packet.Data.size() + mostAround);
  frame.resize(NetMsg::MIN_LENGTH + (key ? SEAL_LENGTH : 0));
  PackRequest(packet, frame);
  if (key) Encrypt(frame, *key);
  NetMsgEncoder::WriteHeader(frame, Msg::MsgType::DATA);
  return frame;
}

void DataMsgEncoder::Encrypt(Bytes& frame, AESKeyConfig& key) {
  size_t start = NetMsg::MIN_LENGTH + SEAL_LENGTH, length = frame.size() - start;
  // Checksum and length describe the packet before it is filled up, which is what the receiver
  // checks. A packet of 28 bytes is then extended to 32. The views are made anew after that,
  // because resizing may move the buffer.
  uint32_t checksum = ::Net::Crc32(ByteView(frame).subspan(start));
  frame.resize(start + (length + AESCrypto::blockSize - 1) / AESCrypto::blockSize * AESCrypto::blockSize);
  AESCrypto::Encrypt(ByteView(frame).subspan(start), frame.data() + start, key);
  uint8_t* seal = frame.data() + NetMsg::MIN_LENGTH;
  ::Net::WriteBig32(seal, checksum);
  ::Net::WriteBig32(seal + 4, static_cast<uint32_t>(length));
  std::copy(key.IV.begin(), key.IV.end(), seal + 8);
}

ByteView DataMsgDecoder::Decrypt(ByteView sealed, uint8_t* to, AESKeyConfig& key) {
  BigReader reader(sealed);
  uint32_t checksum = reader.Int();
  int32_t length = reader.Int();
  ByteView iv = reader.Take(AESCrypto::blockSize);
  key.IV.assign(iv.begin(), iv.end());
  ByteView plain(to, reader.Rest().size());
  try {
    AESCrypto::Decrypt(reader.Rest(), to, key);
  } catch (const std::exception& exception) {
    throw Error::DecryptError(exception.what());
  }
  // The length must be checked first, as it bounds the view that is summed. The cipher runs
  // without padding and so does not notice a wrong key; that shows in the checksum.
  if (length < 0 || static_cast<size_t>(length) > plain.size())
    throw std::runtime_error("A packet is shorter than it says");
  if (::Net::Crc32(plain.first(length)) != checksum) throw Error::CRCError("crc check error");
  return plain;
}

DataMsg DataMsgDecoder::Decode(const NetMsg& frame, Crypto::CryptoKeyConfig* dataKey) {
  if (!dataKey) throw std::runtime_error("DataKeyConfig is Null!");
  auto held = std::make_shared_for_overwrite<uint8_t[]>(frame.Data.size());
  ByteView plain(held.get(), frame.Data.size());
  if (dataKey->Type == CryptoType::AES) {
    plain = Decrypt(frame.Data, held.get(), static_cast<AESKeyConfig&>(*dataKey));
  } else if (dataKey->Type == CryptoType::NONE) {
    std::copy(frame.Data.begin(), frame.Data.end(), held.get());
  } else {
    throw std::runtime_error("invalid crypto type:" + NumberOf(dataKey->Type));
  }
  DataMsg packet = Depack(plain);
  // Moving the owner leaves the bytes where they are, so packet.Data stays valid as long as Packet
  // is held.
  packet.Packet = std::move(held);
  return packet;
}

}  // namespace Game::Net::Codec
