// TCP for both links and for the servers that the tools hold. What completes is told to callbacks that run
// on the socket's loop: either inside Poll, for an owner who looks at its connection once a frame, or on a
// thread of the loop's own.
#pragma once

#include <functional>
#include <future>
#include <memory>
#include <string>
#include <system_error>
#include <vector>

#include "net/Bytes.h"

namespace Net {

class SocketLoop {
 public:
  enum class Runs { InPoll, OnOwnThread };
  explicit SocketLoop(Runs runs);
  ~SocketLoop();  // ends the thread; what has not run by then never does

  // Runs the callbacks that are due, on the calling thread.
  void Poll();
  void Wait();  // for a callback, and runs it

  // From any thread: runs the action on the loop, in the order of the calls.
  void Post(std::function<void()> action);
  void PostLater(double seconds, std::function<void()> action);
  // The same, and returns when it is done; what it throws reaches the caller.
  void Run(const std::function<void()>& action);

 private:
  struct Inside;
  friend class TcpSocket;
  friend class TcpListener;
  std::unique_ptr<Inside> inside;
};

// The numeric addresses of a name, none when it leads nowhere; a numeric address is its own. A name server
// may take long to answer, or never do: nobody waits for it, least of all the end of the program.
using Addresses = std::shared_future<std::vector<std::string>>;
Addresses ResolveHost(const std::string& host);

// One connection. Belongs to its loop: only callbacks and actions that run there touch it.
class TcpSocket {
 public:
  using Connected = std::function<void(std::error_code)>;
  using Received = std::function<void(std::error_code, size_t count)>;

  explicit TcpSocket(SocketLoop& loop);
  ~TcpSocket();  // closes
  TcpSocket(TcpSocket&&) noexcept;

  // The host is a numeric address or a name. Gives up after the time-out; 0 leaves that to the system.
  void Connect(const std::string& host, int32_t port, Connected done, double timeoutSeconds = 0);
  // Reads once, what there is. A count of 0 without an error: the peer has ended its side.
  void Read(std::span<uint8_t> into, Received done);
  // Sends the whole frame behind those before it, and never waits: what the system does not take at once
  // goes out later. Throws std::system_error when the connection has failed.
  void Write(Bytes frame);
  // No callback runs after this.
  void Close();

  // Whether the peer still holds its side open, asked now.
  bool PeerIsThere() const;

 private:
  struct Inside;
  friend class TcpListener;
  std::shared_ptr<Inside> inside;
};

// Accepts connections on this machine's loopback address.
class TcpListener {
 public:
  // Port 0 takes a free one.
  TcpListener(SocketLoop& loop, int32_t port, std::function<void(TcpSocket)> accepted);
  ~TcpListener();
  int32_t Port() const;

 private:
  struct Inside;
  std::shared_ptr<Inside> inside;
};

}  // namespace Net
