// What the game server's connection carries: frames, and in their data frames packets, sealed once the
// server has given a key.
//
//   frame     length (2 bytes, then its highest byte), type, body
//   sealed    checksum and length of the plain packet, IV, the packet in AES-CBC
//   packet    a request, or what the server answers or sends by itself
#pragma once

#include <optional>

#include "net/gameserver/Crypto.h"

namespace Game::Net {

namespace Msg {

enum class MsgType : uint8_t {
  DATA = 0,
  CONNECT = 1,
  RECONNECT = 2,
  ESTABLISH = 3,
  DISCONNECT = 4,
  HEARTBEAT = 187,
  ERROR = 255
};

// One frame. Its body lies in the buffer it was decoded from.
struct NetMsg {
  static constexpr size_t MIN_LENGTH = 4;
  size_t TotalSize() const { return Data.size() + MIN_LENGTH; }

  MsgType Type{};
  ByteView Data;
};

enum class PacketType : uint8_t { REQUEST = 1, RESPONSE = 2, SEND = 3, LACKREQ = 4, LACKRES = 5 };
enum class CompressType : uint8_t { NONE = 0, SNAPPY = 1 };

struct DataMsg {
  Msg::PacketType PacketType{};
  Msg::CompressType CompressType{};  // carried, never acted on
  int32_t MessageId = 0;             // of a request its number; of a response whatever the server counts
  int32_t OpCode = 0;                // the game message's id
  int16_t DataErrorType = 0;
  ByteView Data;
  std::shared_ptr<const uint8_t[]> Packet;  // what the data of a received packet lies in
};

}  // namespace Msg

namespace Codec {

struct NetMsgEncoder {
  static Bytes Encode(const Msg::NetMsg& frame);
  // Completes a frame that was built behind MIN_LENGTH free bytes.
  static void WriteHeader(Bytes& frame, Msg::MsgType type);
};

struct NetMsgDecoder {
  // The frame at the start of the bytes, or none while a part of it is missing.
  static std::optional<Msg::NetMsg> Decode(ByteView received);
};

struct DataMsgEncoder {
  // A whole frame with the request in it, sealed when there is an AES key.
  static Bytes Encode(const Msg::DataMsg& packet, Crypto::CryptoKeyConfig* dataKey);
  // Seals the plain packet that stands behind MIN_LENGTH + SEAL_LENGTH free bytes.
  static constexpr size_t SEAL_LENGTH = 24;
  static void Encrypt(Bytes& frame, Crypto::AESKeyConfig& key);
};

struct DataMsgDecoder {
  static Msg::DataMsg Decode(const Msg::NetMsg& frame, Crypto::CryptoKeyConfig* dataKey);
  // The plain packet, with the zeros that filled its last block. It takes less room than the sealed one.
  static ByteView Decrypt(ByteView sealed, uint8_t* to, Crypto::AESKeyConfig& key);
};

}  // namespace Codec
}  // namespace Game::Net
