#pragma once

#include <atomic>
#include <optional>

#include "net/gateway/Transport.h"
#include "net/socket/TcpSocket.h"

namespace Net::Tcp::Common {

// An established connection to the gateway. Frames are packed and cut on the transport's thread, so that both
// cipher streams see their bytes in the order of the wire; Send and Close may be called from any thread.
class TCPConnection final : public Net::Common::IConnection,
                            public std::enable_shared_from_this<TCPConnection> {
 public:
  TCPConnection(SocketLoop& loop, TcpSocket socket, Net::Common::IHandlerMessage& handler,
                std::shared_ptr<Net::Common::IPack> pack, ByteView connectionKey, uint8_t flag);

  void Initialize() override;
  void Send(Bytes buffer) override;
  void Close() override;  // returns when the handler has been told

  bool Running() const { return running; }
  bool PeerIsThere();

 private:
  void Receive();
  void OnReceived(std::error_code error, size_t count);
  void CutFrames();

  SocketLoop& loop;  // not used once the connection has ended, which is before its client does
  std::optional<TcpSocket> socket;
  Net::Common::IHandlerMessage& handler;
  std::shared_ptr<Net::Common::IPack> pack;
  ::Crypto::AesEncryptor encryptor;
  ::Crypto::AesDecryptor decryptor;
  uint8_t flag;
  std::atomic<bool> running = false;
  int32_t sendIndex = 0, receiveIndex = 0;
  Bytes received;
  size_t receivedCount = 0;
};

}  // namespace Net::Tcp::Common
