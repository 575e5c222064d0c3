#pragma once

#include <string>

#include "net/gateway/TCPConnection.h"

namespace Net::Tcp::Client {

// Connects to a gateway and agrees on a key with it: the client sends 16 random bytes under the gateway's
// public key, and the gateway answers with the connection's key, encrypted with those. One attempt or
// connection exists at a time. Used by the main thread; the handler is called on the transport's own.
class TCPClient {
 public:
  explicit TCPClient(Net::Common::IHandlerMessage& handler);
  ~TCPClient();  // afterwards the handler is not called any more

  void SetPack(std::shared_ptr<Net::Common::IPack> pack);

  // Ends what was there and starts an attempt. Throws when the key is no public key; the handler hears of
  // everything else. Without a key it is the one of the settings. The time-out is for the connection, where 0
  // leaves giving up to the system, and again for the gateway's part of the key, where 0 is ten seconds.
  void Connect(const std::string& address, int32_t port, const std::string& rsaPub = "",
               double timeoutSeconds = 0, uint8_t flag = 0xE0);
  // The same to the first numeric address that answers. They may still be on their way.
  void Connect(const Addresses& addresses, int32_t port, const std::string& rsaPub = "",
               double timeoutSeconds = 0, uint8_t flag = 0xE0);
  // An attempt under way ends in silence, a connection tells its handler.
  void Close();

  bool Running() const;       // an attempt or a connection exists
  bool IsConnecting() const;  // an attempt that has not ended yet

 private:
  struct SocketArgs;
  void Begin(const std::string& name, const Addresses& addresses, int32_t port, const std::string& rsaPub,
             double timeoutSeconds, uint8_t flag);

  Net::Common::IHandlerMessage& handler;
  std::shared_ptr<Net::Common::IPack> pack;
  std::shared_ptr<SocketArgs> attempt;
  std::unique_ptr<SocketLoop> loop;  // its thread lives as long as the attempt and its connection
};

}  // namespace Net::Tcp::Client
