// One accepted connection of a stand-in server. It can be told to spoil what it sends.
#pragma once

#include <deque>

#include "net/socket/TcpSocket.h"

namespace StandIns {

// Bytes are counted over all that the server sends on one connection.
struct Faults {
  double delay = 0;           // seconds that every frame waits before it leaves
  int64_t cutAfter = -1;      // hangs up after so many bytes
  int64_t spoilAt = -1;       // sends this byte wrongly
  bool isSilent = false;      // takes everything and sends nothing
  bool isGarbled = false;     // all frames are as long as they say, and make no sense
  double secondsPerByte = 0;  // above 0: one byte after the other
};

class Wire : public std::enable_shared_from_this<Wire> {
 public:
  Wire(Net::SocketLoop& loop, Net::TcpSocket socket, Faults faults)
      : faults(faults), loop(loop), socket(std::move(socket)) {}

  // `take` sees all that has come and not been taken, and says how many bytes it takes. When it throws, or
  // the client hangs up, the connection ends.
  void Receive(std::function<size_t(Net::ByteView)> take);
  void Send(Net::Bytes frame);
  void Cut();
  bool IsOpen() const { return !isCut; }

  Faults faults;

 private:
  void SendNow(Net::Bytes frame);
  void SendSlowly();

  Net::SocketLoop& loop;
  Net::TcpSocket socket;
  std::deque<Net::Bytes> delayed;
  std::deque<uint8_t> slow;
  Net::Bytes received;
  size_t receivedCount = 0;
  int64_t sentCount = 0;
  bool isCut = false;
};

}  // namespace StandIns
