// What the parts of the gateway's transport are to each other: the owner of a connection hears of its life
// and its messages, and a pack turns messages into frames and back.
#pragma once

#include <memory>

#include "net/gateway/Crypto.h"

namespace Net::Common {

class IConnection {
 public:
  virtual ~IConnection() = default;
  virtual void Close() = 0;
  virtual void Initialize() = 0;  // once: tells the handler and begins to receive
  virtual void Send(Bytes buffer) = 0;
};

// Called on the transport's thread. Hands on to the main thread whatever touches the game.
class IHandlerMessage {
 public:
  virtual void HandleInitialize(std::shared_ptr<IConnection> conn) = 0;
  virtual void HandleConnected(bool success) = 0;
  virtual void Handle(Bytes message) = 0;
  virtual void HandleDisconnected() = 0;
  virtual void HandleClose() = 0;  // the last call for this attempt, however it ended

 protected:
  ~IHandlerMessage() = default;
};

// Frames are numbered 0 to 30 and round again, separately for each direction.
class IPack {
 public:
  virtual ~IPack() = default;
  // The whole frame, its length in front.
  virtual Bytes Encode(ByteView message, ::Crypto::AesEncryptor& encryptor, int32_t sendIndex,
                       uint8_t flag) = 0;
  // The message in a frame's body. Throws on one that is damaged, which ends the connection.
  virtual Bytes Decode(ByteView body, ::Crypto::AesDecryptor& decryptor, int32_t receiveIndex) = 0;
};

}  // namespace Net::Common
