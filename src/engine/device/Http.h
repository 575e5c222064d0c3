// Web requests that never hold up a frame. The answer arrives on the main thread, at the earliest in the
// frame after the call.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Engine {

struct HttpRequest {
  std::string method = "GET";
  std::string address;  // http, https or file
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  double timeout = 30;  // seconds
  size_t largestAnswer = 256 << 20;

  // Sent as a form.
  static HttpRequest Form(std::string address,
                          const std::vector<std::pair<std::string, std::string>>& fields);
};

struct HttpAnswer {
  bool done = false;
  float progress = 0;
  int32_t status = 0;  // 0 when no answer came
  std::string error;   // of the transport, or "404 Not Found"; empty when all went well
  std::vector<uint8_t> bytes;
  std::string Text() const { return {bytes.begin(), bytes.end()}; }
};

// Poll it, await it by WaitWhile, or give a callback.
std::shared_ptr<const HttpAnswer> Send(HttpRequest request,
                                       std::function<void(const HttpAnswer&)> then = nullptr);
std::string EscapeForAddress(std::string_view text);

}  // namespace Engine
