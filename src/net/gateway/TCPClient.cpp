/*
 * Opens a connection in steps on the transport's thread: wait for the addresses, connect, send
 * random bytes sealed with the public key, read the length and then the body of the reply, and
 * hand the socket to a TCPConnection. The steps follow one another through callbacks and run
 * inside Guard, which turns an exception into Fail. The main thread owns the attempt and its loop;
 * it looks at the atomic phase and enters the loop through Run. A new attempt closes the previous
 * one first.
 */
#include "net/gateway/TCPClient.h"

#include <openssl/rand.h>

#include <chrono>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/ServerConfig.h"
#include "net/crypto/OpenSsl.h"
#include "net/gateway/CPack.h"

namespace Net::Tcp::Client {

using Net::Common::IHandlerMessage;
using Net::Common::IPack;
using Net::Tcp::Common::TCPConnection;

namespace {

constexpr size_t keySize = 16;
constexpr double usualPatience = 10;  // seconds, for the gateway's key

}  // namespace

// One attempt, from the first packet to the connection that comes of it. Lives on the transport's thread.
struct TCPClient::SocketArgs : std::enable_shared_from_this<SocketArgs> {
  enum class Phase { Connecting, Connected, Ended };

  SocketArgs(SocketLoop& loop, IHandlerMessage& handler, std::shared_ptr<IPack> pack, std::string rsaPub,
             uint8_t flag, double keyPatience)
      : loop(loop),
        handler(handler),
        pack(std::move(pack)),
        rsaPub(std::move(rsaPub)),
        flag(flag),
        keyPatience(keyPatience) {}

  SocketLoop& loop;
  IHandlerMessage& handler;
  std::shared_ptr<IPack> pack;
  std::string rsaPub;
  uint8_t flag;
  double keyPatience;
  std::optional<TcpSocket> socket;  // until the connection takes it
  // Atomic because the main thread reads it in Running and IsConnecting while the transport's
  // thread moves it on.
  std::atomic<Phase> phase = Phase::Connecting;
  std::shared_ptr<TCPConnection> connection;
  // Serves as both key and initialization vector for the gateway's reply, and for nothing after
  // it.
  Bytes keyIV = Bytes(keySize);
  Bytes reply;

  void AwaitAddresses(const std::string& name, const Addresses& addresses, int32_t port,
                      double timeoutSeconds) {
    if (phase == Phase::Ended) return;
    // Asks without blocking and comes back in 50 ms, so that the loop stays free for the Release
    // that Close runs on it. That sets the phase to Ended, and the next round stops.
    if (addresses.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
      return loop.PostLater(0.05, [=, self = shared_from_this()] {
        self->AwaitAddresses(name, addresses, port, timeoutSeconds);
      });
    Guard([&] {
      if (addresses.get().empty()) throw std::runtime_error("Unknown addr = " + name);
      Connect(addresses.get(), port, timeoutSeconds);
    });
  }

  // One address has the caller's time-out. Of several the first that answers is taken: each is given half a
  // second, then two, then thirty.
  void Connect(const std::vector<std::string>& addresses, int32_t port, double timeoutSeconds,
               size_t tried = 0) {
    constexpr double patience[] = {0.5, 2, 30};
    size_t count = addresses.size();
    // tried counts through all rounds. With three addresses, 0 to 2 have half a second, 3 to 5 two
    // seconds and 6 to 8 thirty; tried = 4 is the second address in the second round. The attempt
    // fails after 8, since 8 + 1 == 3 * 3.
    if (count > 1) timeoutSeconds = patience[tried / count];
    std::string address = addresses[tried % count];
    const double start = Engine::MachineSeconds();
    auto connected = [=, self = shared_from_this()](std::error_code error) {
      const double passed = (Engine::MachineSeconds() - start) * 1000;
      if (count > 1)
        Engine::Log(
            Engine::Format("Reachable : {0}:{1} {2} in {3}ms timeout {4}ms",
                           {address, port, !error, std::lround(passed), std::lround(timeoutSeconds * 1000)}));
      if (!error) return self->Guard([&] { self->SendAesKeyIVRsa(); });
      bool wasLast = count == 1 || tried + 1 == count * std::size(patience);
      if (wasLast) return self->Fail(error.message());
      self->Guard([&] { self->Connect(addresses, port, timeoutSeconds, tried + 1); });
    };
    // Replaces the socket of the try before, whose destructor closes it.
    socket.emplace(loop).Connect(address, port, connected, timeoutSeconds);
  }

  void SendAesKeyIVRsa() {
    Require(RAND_bytes(keyIV.data(), static_cast<int>(keySize)) == 1, "Random numbers");
    auto sealed = ::Crypto::Rsa::Encrypt(rsaPub, keyIV);
    if (!sealed) throw std::runtime_error("Rsa Encrypt error");
    // The sealed bytes go out behind their own length, little end first. A 2048-bit key seals to
    // 256 bytes, which makes a message of 260.
    Bytes message(4);
    WriteLittle32(message.data(), static_cast<uint32_t>(sealed->size()));
    message.insert(message.end(), sealed->begin(), sealed->end());
    socket->Write(std::move(message));
    ReadReply(4, &SocketArgs::CheckReplyLength);
    // The weak pointer keeps this timer from prolonging the attempt's life. By the time it fires
    // the key may have come or the attempt may have failed, and then the phase is no longer
    // Connecting.
    loop.PostLater(keyPatience, [waiting = weak_from_this()] {
      auto self = waiting.lock();
      if (self && self->phase == Phase::Connecting) self->Fail("The gateway gives no key");
    });
  }

  // Exactly so many bytes: the gateway's first frames may come right behind its reply.
  void ReadReply(size_t size, void (SocketArgs::*next)(), size_t filled = 0) {
    reply.resize(size);
    auto received = [self = shared_from_this(), size, next, filled](std::error_code error, size_t count) {
      if (error || count == 0) return self->Fail(error ? error.message() : "The gateway hung up");
      // A short read goes on where it stopped: if 1 of 4 bytes has come, the next read has room
      // for 3. The resize to the same size leaves the bytes already received in place.
      if (filled + count < size) return self->ReadReply(size, next, filled + count);
      self->Guard([&] { (self.get()->*next)(); });
    };
    socket->Read(std::span(reply).subspan(filled), received);
  }

  void CheckReplyLength() {
    auto length = static_cast<int32_t>(ReadLittle32(reply.data()));
    // Checked before the body is read, so a wrong or negative length never decides how much to
    // wait for.
    if (length != static_cast<int32_t>(keySize))
      throw std::runtime_error(Engine::Format("Aes Key IV len error {0}", {length}));
    ReadReply(keySize, &SocketArgs::TakeKey);
  }

  void TakeKey() {
    Bytes connectionKey = ::Crypto::AesDecryptor(keyIV, keyIV).Decrypt(reply);
    // Takes over the socket. What is left in the optional is a moved-from socket, which its
    // destructor leaves alone.
    connection =
        std::make_shared<TCPConnection>(loop, std::move(*socket), handler, pack, connectionKey, flag);
    // Set after connection, because Running follows that pointer from another thread as soon as it
    // sees Connected. Initialize comes last, so the handler already finds the client connected.
    phase = Phase::Connected;
    connection->Initialize();
  }

  void Guard(const std::function<void()>& step) {
    try {
      step();
    } catch (const std::exception& exception) {
      Fail(exception.what());
    }
  }

  void Fail(const std::string& reason) {
    Engine::LogError("Connecting to the gateway: " + reason);
    // Once there is a connection, its Close does the telling, with HandleDisconnected and
    // HandleClose. Before that, the handler hears of a failed attempt instead.
    if (connection) return connection->Close();
    phase = Phase::Ended;
    // Closing the socket silences its pending callbacks, so none of them can fail the attempt a
    // second time.
    socket.reset();
    handler.HandleConnected(false);
    handler.HandleClose();
  }

  // Ends like Fail but says nothing to the handler itself; only an existing connection reports its
  // end.
  void Release() {
    if (connection) return connection->Close();
    phase = Phase::Ended;
    socket.reset();
  }
};

TCPClient::TCPClient(IHandlerMessage& handler)
    : handler(handler), pack(std::make_shared<Net::Common::CPack>()) {}

TCPClient::~TCPClient() { Close(); }

void TCPClient::SetPack(std::shared_ptr<IPack> newPack) {
  if (Running()) return Engine::LogError("Please set before connect.");
  pack = std::move(newPack);
}

void TCPClient::Connect(const std::string& address, int32_t port, const std::string& rsaPub,
                        double timeoutSeconds, uint8_t flag) {
  Engine::Log(Engine::Format("NetClient Connect {0}:{1}", {address, port}));
  Begin(address, ResolveHost(address), port, rsaPub, timeoutSeconds, flag);
}

void TCPClient::Connect(const Addresses& addresses, int32_t port, const std::string& rsaPub,
                        double timeoutSeconds, uint8_t flag) {
  Begin("", addresses, port, rsaPub, timeoutSeconds, flag);
}

void TCPClient::Begin(const std::string& name, const Addresses& addresses, int32_t port,
                      const std::string& rsaPub, double timeoutSeconds, uint8_t flag) {
  // Comes before the key is checked, so a refused key still costs the old connection.
  Close();
  const std::string& key = rsaPub.empty() ? HotFix_Project::TheServerConfig().gatewayPublicKey : rsaPub;
  if (!::Crypto::Rsa::CheckIsPub(key)) throw std::runtime_error(Engine::Format("RsaPub error {0}", {key}));
  loop = std::make_unique<SocketLoop>(SocketLoop::Runs::OnOwnThread);
  auto started = std::make_shared<SocketArgs>(*loop, handler, pack, key, flag,
                                              timeoutSeconds > 0 ? timeoutSeconds : usualPatience);
  // Waits for the first step, which is why the lambda may capture by reference. With the addresses
  // already known to be none, the handler hears of the failure before this returns.
  loop->Run([&] { started->AwaitAddresses(name, addresses, port, timeoutSeconds); });
  attempt = started;
}

void TCPClient::Close() {
  if (!attempt) return;
  // Release must run on the loop's thread, where the callbacks use the socket. It goes before the
  // loop, whose context the socket needs. Destroying the loop joins its thread, so Close must not
  // be called from within a handler's call.
  loop->Run([this] { attempt->Release(); });
  loop = nullptr;
  attempt = nullptr;
}

bool TCPClient::Running() const {
  return IsConnecting() ||
         (attempt && attempt->phase == SocketArgs::Phase::Connected && attempt->connection->Running());
}

bool TCPClient::IsConnecting() const { return attempt && attempt->phase == SocketArgs::Phase::Connecting; }

}  // namespace Net::Tcp::Client
