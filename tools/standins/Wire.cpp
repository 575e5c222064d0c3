#include "tools/standins/Wire.h"

#include "engine/base/Log.h"

namespace StandIns {

void Wire::Receive(std::function<size_t(Net::ByteView)> take) {
  constexpr size_t step = 64 * 1024;
  if (isCut) return;
  // Bytes not yet taken stay in front and the room lies behind them: with 100 left over, the next
  // read begins at offset 100.
  received.resize(receivedCount + step);
  auto came = [self = shared_from_this(), take = std::move(take)](std::error_code error, size_t count) {
    if (error || count == 0) return self->Cut();
    self->receivedCount += count;
    try {
      size_t taken = take(Net::ByteView(self->received).first(self->receivedCount));
      self->received.erase(self->received.begin(), self->received.begin() + taken);
      self->receivedCount -= taken;
    } catch (...) {
      Engine::LogCaughtException("A client sent what the server does not understand");
      return self->Cut();
    }
    self->Receive(take);
  };
  socket.Read(std::span(received).subspan(receivedCount), came);
}

void Wire::Send(Net::Bytes frame) {
  constexpr size_t lengthSize = 4;
  if (faults.isSilent) return;
  if (faults.isGarbled)
    for (size_t i = lengthSize; i < frame.size(); i++) frame[i] ^= 0x5A;
  if (faults.secondsPerByte > 0) {
    // Bytes still waiting mean that a timer is running, and a second chain would double the pace.
    const bool isUnderWay = !slow.empty();
    slow.insert(slow.end(), frame.begin(), frame.end());
    if (!isUnderWay) SendSlowly();
    return;
  }
  // While older frames wait, a new one queues even without a delay, or it would overtake them.
  if (faults.delay <= 0 && delayed.empty()) return SendNow(std::move(frame));
  delayed.push_back(std::move(frame));
  loop.PostLater(faults.delay, [self = shared_from_this()] {
    Net::Bytes first = std::move(self->delayed.front());
    self->delayed.pop_front();
    self->SendNow(std::move(first));
  });
}

void Wire::SendSlowly() {
  if (slow.empty() || isCut) return;
  loop.PostLater(faults.secondsPerByte, [self = shared_from_this()] {
    self->SendNow({self->slow.front()});
    self->slow.pop_front();
    self->SendSlowly();
  });
}

void Wire::SendNow(Net::Bytes frame) {
  if (isCut) return;
  // With spoilAt 10 and 8 bytes sent, a frame of 5 is spoiled at its index 2.
  if (int64_t place = faults.spoilAt - sentCount;
      faults.spoilAt >= 0 && place >= 0 && place < std::ssize(frame))
    frame[place] ^= 0x10;
  // With cutAfter 10 and 8 bytes sent, a frame of 5 shrinks to 2, and then the wire closes.
  bool isLast = faults.cutAfter >= 0 && sentCount + std::ssize(frame) >= faults.cutAfter;
  if (isLast) frame.resize(faults.cutAfter - sentCount);
  sentCount += std::ssize(frame);
  try {
    socket.Write(std::move(frame));
  } catch (const std::system_error&) {
    isLast = true;  // the client has gone
  }
  if (isLast) Cut();
}

void Wire::Cut() {
  isCut = true;
  socket.Close();
}

}  // namespace StandIns
