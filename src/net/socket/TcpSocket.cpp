/*
 * Wraps Asio into a loop, a socket and a listener whose callbacks run on the loop's thread or,
 * without one, inside Poll and Wait. The working parts of socket and listener are shared with
 * their pending operations, so the owner may go first; flags then keep late callbacks quiet. They
 * have no locks: once in use, they are to be touched on the loop's thread only, which Run and Post
 * provide for. Name lookups run on separate threads and are polled for.
 */
#include "net/socket/TcpSocket.h"

#include <netdb.h>

// The thread sanitizer does not know Asio's fences; it sees the locks that order the same things.
#pragma GCC diagnostic ignored "-Wtsan"
#include <asio.hpp>
#include <deque>
#include <stdexcept>
#include <thread>

#include "engine/base/Log.h"

namespace Net {

using asio::ip::tcp;

namespace {

asio::steady_timer::duration Duration(double seconds) {
  return std::chrono::duration_cast<asio::steady_timer::duration>(std::chrono::duration<double>(seconds));
}

}  // namespace

struct SocketLoop::Inside {
  asio::io_context context;
  // Keeps run and run_one waiting while nothing is pending; otherwise an idle loop would end its
  // thread.
  asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(context);
  std::thread thread;

  void RunUntilStopped() {
    // An exception from a callback leaves run but does not stop the context, so the loop enters it
    // again and the other connections go on.
    while (!context.stopped()) {
      try {
        context.run();
      } catch (...) {
        Engine::LogCaughtException("A callback of a connection");
      }
    }
  }
};

SocketLoop::SocketLoop(Runs runs) : inside(std::make_unique<Inside>()) {
  if (runs == Runs::OnOwnThread) inside->thread = std::thread([this] { inside->RunUntilStopped(); });
}

SocketLoop::~SocketLoop() {
  // Callbacks that have not run by now never will; they are destroyed with the context.
  inside->context.stop();
  if (inside->thread.joinable()) inside->thread.join();
}

void SocketLoop::Poll() { inside->context.poll(); }

void SocketLoop::Wait() { inside->context.run_one(); }

void SocketLoop::Post(std::function<void()> action) { asio::post(inside->context, std::move(action)); }

void SocketLoop::PostLater(double seconds, std::function<void()> action) {
  auto timer = std::make_shared<asio::steady_timer>(inside->context, Duration(seconds));
  // The callback holds the timer itself, since destroying a timer cancels its wait.
  timer->async_wait([timer, action = std::move(action)](std::error_code) { action(); });
}

void SocketLoop::Run(const std::function<void()>& action) {
  // On the loop's own thread, waiting for a posted action would wait for itself forever, so it is
  // called directly.
  if (!inside->thread.joinable() || inside->thread.get_id() == std::this_thread::get_id()) return action();
  // The future holds the caller until the action is done and rethrows its exception here.
  asio::post(inside->context, asio::use_future(action)).get();
}

namespace {

// On a thread that may outlive everything else of the program.
std::vector<std::string> LookUp(const std::string& host) {
  addrinfo wanted{}, *found = nullptr;
  // Without a socket type, the system may list an address once for each type.
  wanted.ai_socktype = SOCK_STREAM;
  std::vector<std::string> addresses;
  if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return addresses;
  for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
    char address[NI_MAXHOST];
    if (getnameinfo(entry->ai_addr, entry->ai_addrlen, address, sizeof address, nullptr, 0, NI_NUMERICHOST) ==
            0 &&
        std::ranges::count(addresses, std::string_view(address)) == 0)
      addresses.emplace_back(address);
  }
  freeaddrinfo(found);
  return addresses;
}

}  // namespace

Addresses ResolveHost(const std::string& host) {
  auto answer = std::make_shared<std::promise<std::vector<std::string>>>();
  Addresses addresses = answer->get_future().share();
  std::error_code isName;
  if (asio::ip::make_address(host, isName); !isName) {
    answer->set_value({host});
  } else {
    // getaddrinfo cannot be interrupted, so the thread is left to itself. It shares the promise
    // and can still answer when nobody waits any more.
    std::thread([host, answer] { answer->set_value(LookUp(host)); }).detach();
  }
  return addresses;
}

// Shared with the operations that are under way, which may end after the socket's owner has gone.
struct TcpSocket::Inside : std::enable_shared_from_this<Inside> {
  explicit Inside(asio::io_context& context) : socket(context), lookup(context), timeout(context) {}

  tcp::socket socket;
  asio::steady_timer lookup, timeout;
  bool closed = false;
  bool hasAnswer = false;  // to the attempt to connect
  std::deque<Bytes> waiting;
  std::error_code writeError;

  void AwaitAddresses(const Addresses& addresses, uint16_t port, Connected done) {
    if (closed) return;
    if (addresses.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
      // Polls every 20 ms instead of blocking the loop. Close cancels the timer, which ends the
      // polling.
      lookup.expires_after(std::chrono::milliseconds(20));
      return lookup.async_wait([=, self = shared_from_this()](std::error_code cancelled) {
        if (!cancelled) self->AwaitAddresses(addresses, port, done);
      });
    }
    std::vector<tcp::endpoint> endpoints;
    for (const std::string& address : addresses.get())
      endpoints.emplace_back(asio::ip::make_address(address), port);
    if (endpoints.empty()) return FinishConnect(asio::error::host_not_found, done);
    ConnectTo(endpoints, done);
  }

  void ConnectTo(const auto& endpoints, Connected done) {
    asio::async_connect(socket, endpoints,
                        [self = shared_from_this(), done](std::error_code error, const auto&) {
                          self->FinishConnect(error, done);
                        });
  }

  void FinishConnect(std::error_code error, const Connected& done) {
    // Time-out, Close and connection can fall together; whichever comes first decides, and done is
    // called at most once.
    if (closed || std::exchange(hasAnswer, true)) return;
    timeout.cancel();
    if (!error) Prepare();
    done(error);
  }

  void Prepare() {
    // WriteWaiting relies on this: a full send buffer then gives would_block instead of holding up
    // the loop.
    socket.non_blocking(true);
    socket.set_option(tcp::no_delay(true));
  }

  // Hands the system as much as it takes now; the rest follows when it has room again.
  void WriteWaiting() {
    while (!waiting.empty()) {
      const Bytes& frame = waiting.front();
      size_t written = socket.write_some(asio::buffer(frame), writeError);
      if (writeError == asio::error::would_block) writeError.clear();
      if (writeError) return;
      // If the system takes 600 of 1000 bytes, the other 400 go to WriteRest. The frame stays at
      // the front until they are out, because the pending write points into it; appending to a
      // deque does not move its elements.
      if (written < frame.size()) return WriteRest(asio::buffer(frame) + written);
      waiting.pop_front();
    }
  }

  void WriteRest(asio::const_buffer rest) {
    asio::async_write(socket, rest, [self = shared_from_this()](std::error_code error, size_t) {
      if (self->closed) return;
      self->writeError = error;
      if (error) return;
      self->waiting.pop_front();
      self->WriteWaiting();
    });
  }
};

TcpSocket::TcpSocket(SocketLoop& loop) : inside(std::make_shared<Inside>(loop.inside->context)) {}
TcpSocket::TcpSocket(TcpSocket&&) noexcept = default;
TcpSocket::~TcpSocket() {
  // A moved-from socket has no inside.
  if (inside) Close();
}

void TcpSocket::Connect(const std::string& host, int32_t port, Connected done, double timeoutSeconds) {
  if (port < 0 || port > 0xFFFF) throw std::invalid_argument("There is no port " + std::to_string(port));
  // The time-out starts before the lookup and so covers both finding the address and connecting.
  if (timeoutSeconds > 0) {
    inside->timeout.expires_after(Duration(timeoutSeconds));
    inside->timeout.async_wait([self = inside, done](std::error_code cancelled) {
      // It may have been due already when the connection came.
      if (cancelled || self->closed || self->hasAnswer) return;
      self->closed = true;
      self->socket.close();
      done(asio::error::timed_out);
    });
  }
  inside->AwaitAddresses(ResolveHost(host), static_cast<uint16_t>(port), std::move(done));
}

void TcpSocket::Read(std::span<uint8_t> into, Received done) {
  inside->socket.async_read_some(
      asio::buffer(into.data(), into.size()),
      [self = inside, done = std::move(done)](std::error_code error, size_t count) {
        if (self->closed) return;
        // The peer's orderly end is reported as 0 bytes without an error. The memory behind into
        // must stay valid until the callback.
        if (error == asio::error::eof) error.clear();
        done(error, count);
      });
}

void TcpSocket::Write(Bytes frame) {
  if (!inside->writeError) {
    inside->waiting.push_back(std::move(frame));
    // More than one frame means that a write is under way, whose callback will go on to this one.
    // Writing now would put its bytes into the middle of the other.
    if (inside->waiting.size() == 1) inside->WriteWaiting();
  }
  // Also reports the failure of an earlier write that finished in the background.
  if (inside->writeError) throw std::system_error(inside->writeError);
}

void TcpSocket::Close() {
  if (inside->closed) return;
  // Set first, so that the operations aborted below find it and do not call back.
  inside->closed = true;
  inside->timeout.cancel();
  inside->lookup.cancel();
  std::error_code ignored;
  inside->socket.shutdown(tcp::socket::shutdown_both, ignored);
  inside->socket.close(ignored);
}

bool TcpSocket::PeerIsThere() const {
  if (!inside->socket.is_open()) return false;
  char next;
  // Peeks, so the byte stays for the next Read. A count of 0 means that the peer has hung up;
  // EAGAIN means that the connection stands but nothing has come.
  ssize_t count = ::recv(inside->socket.native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
  return count > 0 || (count < 0 && errno == EAGAIN);
}

struct TcpListener::Inside : std::enable_shared_from_this<Inside> {
  Inside(SocketLoop& loop, int32_t port, std::function<void(TcpSocket)> accepted)
      : loop(loop),
        acceptor(loop.inside->context, {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}),
        accepted(std::move(accepted)) {}

  void AcceptNext() {
    auto next = std::make_shared<TcpSocket>(loop);
    acceptor.async_accept(next->inside->socket, [self = shared_from_this(), next](std::error_code error) {
      // Closing the acceptor ends the pending accept with an error; this check stops the circle
      // there, while after other errors it goes on accepting.
      if (!self->acceptor.is_open()) return;
      if (!error) {
        next->inside->Prepare();
        self->accepted(std::move(*next));
      }
      self->AcceptNext();
    });
  }

  SocketLoop& loop;
  tcp::acceptor acceptor;
  std::function<void(TcpSocket)> accepted;
};

TcpListener::TcpListener(SocketLoop& loop, int32_t port, std::function<void(TcpSocket)> accepted) {
  // The constructor returns once the port is open, and a failure to open it is thrown to the
  // caller.
  loop.Run([&] {
    inside = std::make_shared<Inside>(loop, port, std::move(accepted));
    inside->AcceptNext();
  });
}

TcpListener::~TcpListener() {
  inside->loop.Run([this] { inside->acceptor.close(); });
}

int32_t TcpListener::Port() const { return inside->acceptor.local_endpoint().port(); }

}  // namespace Net
