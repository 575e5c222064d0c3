// What the tests of both links share: frames on a clock that the test moves, while real sockets do their
// work.
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "net/Bytes.h"

// Kept from one run to the next, by each person for himself.
inline std::filesystem::path KeyFolder() {
  return std::filesystem::temp_directory_path() / ("test-gateway-" + std::to_string(getuid()));
}

class Links : public testing::Test {
 protected:
  Links() { Engine::Time().UseManual(); }
  ~Links() override { Engine::ResetGlobals(); }

  void Step(double seconds = 0.001) {
    Engine::Time().Advance(seconds);
    Engine::Loop().RunFrame();
  }
  // Frames until the condition holds. False when it does not within a real minute.
  bool Await(const std::function<bool()>& condition, double frameSeconds = 0.001) {
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      Step(frameSeconds);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
};

// A port where connecting never ends: its one place in the queue is taken, and nobody accepts.
class DeadEnd {
 public:
  explicit DeadEnd(uint32_t host = INADDR_LOOPBACK, int32_t wantedPort = 0) {
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(static_cast<uint16_t>(wantedPort)),
                        .sin_addr = {htonl(host)}};
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    bool worked = bind(listening, any, size) == 0 && listen(listening, 0) == 0 &&
                  getsockname(listening, any, &size) == 0 && connect(waiting, any, size) == 0;
    EXPECT_TRUE(worked);
    port = ntohs(address.sin_port);
  }
  ~DeadEnd() {
    close(waiting);
    close(listening);
  }
  int32_t port;

 private:
  int listening = socket(AF_INET, SOCK_STREAM, 0), waiting = socket(AF_INET, SOCK_STREAM, 0);
};

inline Net::Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

inline Net::Bytes Copy(Net::ByteView bytes) { return {bytes.begin(), bytes.end()}; }

inline Net::Bytes FromHex(std::string_view hex) {
  Net::Bytes bytes;
  for (size_t i = 0; i + 1 < hex.size(); i += 2)
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
  return bytes;
}
