/*
 * Turns messages into numbered, encrypted frames on a socket and cuts incoming bytes back into
 * messages. Initialize tells the handler and starts a circle of Receive, OnReceived and CutFrames
 * that goes on until Close; errors in sending or receiving lead there too. Work on the socket
 * happens on the loop's thread, where running is checked again because it may have changed in the
 * meantime.
 */
#include "net/gateway/TCPConnection.h"

#include <bit>

#include "engine/base/Log.h"

namespace Net::Tcp::Common {

namespace {

constexpr size_t lengthSize = 4;
constexpr int32_t longestBody = 16 * 1024 * 1024;
constexpr int32_t frameNumbers = 31;

}  // namespace

TCPConnection::TCPConnection(SocketLoop& loop, TcpSocket socket, Net::Common::IHandlerMessage& handler,
                             std::shared_ptr<Net::Common::IPack> pack, ByteView connectionKey, uint8_t flag)
    : loop(loop),
      socket(std::move(socket)),
      handler(handler),
      pack(std::move(pack)),
      encryptor(connectionKey, connectionKey),
      decryptor(connectionKey, connectionKey),
      flag(flag),
      received(4096) {}

void TCPConnection::Initialize() {
  // Set before the handler is told, so that it can already send or close from these calls. After a
  // close, Receive does nothing.
  running = true;
  handler.HandleInitialize(shared_from_this());
  handler.HandleConnected(true);
  Receive();
}

void TCPConnection::Send(Bytes buffer) {
  if (!running) return;
  loop.Post([self = shared_from_this(), buffer = std::move(buffer)] {
    if (!self->running) return;
    try {
      self->socket->Write(self->pack->Encode(buffer, self->encryptor, self->sendIndex, self->flag));
      // Counts on only after a successful write; 30 is followed by (30 + 1) % 31 = 0.
      self->sendIndex = (self->sendIndex + 1) % frameNumbers;
    } catch (...) {
      Engine::LogCaughtException("Sending to the gateway");
      self->Close();
    }
  });
}

void TCPConnection::Close() {
  if (!running) return;
  loop.Run([this] {
    // The exchange lets one caller through, so the handler is told once even if several close
    // together.
    if (!running.exchange(false)) return;
    socket.reset();
    handler.HandleDisconnected();
    handler.HandleClose();
  });
}

bool TCPConnection::PeerIsThere() {
  bool isThere = false;
  if (running) loop.Run([&] { isThere = running && socket->PeerIsThere(); });
  return isThere;
}

void TCPConnection::Receive() {
  if (!running) return;
  socket->Read(
      std::span(received).subspan(receivedCount),
      [self = shared_from_this()](std::error_code error, size_t count) { self->OnReceived(error, count); });
}

void TCPConnection::OnReceived(std::error_code error, size_t count) {
  if (error) Engine::LogError("Receiving from the gateway: " + error.message());
  if (error || count == 0) return Close();
  receivedCount += count;
  try {
    CutFrames();
  } catch (...) {
    Engine::LogCaughtException("Receiving from the gateway");
    return Close();
  }
  Receive();
}

void TCPConnection::CutFrames() {
  size_t start = 0, needed = 0;
  // A length alone waits for more, even when it is 0.
  while (running && receivedCount - start > lengthSize) {
    auto length = static_cast<int32_t>(ReadLittle32(received.data() + start));
    if (length < 0 || length > longestBody)
      throw std::runtime_error("A frame of " + std::to_string(length) + " bytes");
    needed = lengthSize + length;
    // Leaves the loop with needed at the size of the unfinished frame, for which room is made
    // below.
    if (receivedCount - start < needed) break;
    Bytes message =
        pack->Decode(ByteView(received).subspan(start + lengthSize, length), decryptor, receiveIndex);
    receiveIndex = (receiveIndex + 1) % frameNumbers;
    start += needed;
    handler.Handle(std::move(message));
  }
  // Moves the unfinished rest to the front. Of 10 bytes with a frame of 4 + 3, the last 3 move and
  // the next read appends to them.
  std::copy(received.begin() + start, received.begin() + receivedCount, received.begin());
  receivedCount -= start;
  // Without room for the whole frame, reading would stall on an empty span. A frame of 5000 bytes
  // makes the buffer 8192.
  if (needed > received.size()) received.resize(std::bit_ceil(needed + 1));
}

}  // namespace Net::Tcp::Common
