// Web requests that never hold up a frame. The answer arrives on the main thread, at the earliest in the
// frame after the call. Certificates are checked; redirects are followed within the web only, and never from
// https to http.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

struct HttpRequest {
  std::string method = "GET";
  std::string address;  // http, https or file, or a plain path
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  // Seconds for all of it; 0 for a long download, which then fails after 30 seconds with hardly a byte.
  double timeout = 30;
  size_t largestAnswer = 256 << 20;
  // By which a cloud's service knows who asks. The secret signs the request and never travels.
  struct Signer {
    std::string key, secret, region, service;
  };
  std::optional<Signer> signer;

  // Sent as a form.
  static HttpRequest Form(std::string address,
                          const std::vector<std::pair<std::string, std::string>>& fields);
};

struct HttpAnswer {
  bool done = false;
  float progress = 0;  // of the download; 1 only when it is done
  int32_t status = 0;  // 0 when no answer came
  std::string error;   // of the transport, or "404 Not Found"; empty when all went well
  std::vector<uint8_t> bytes;
  std::string Text() const { return {bytes.begin(), bytes.end()}; }
};

// Poll it, await it by WaitWhile, or give a callback.
std::shared_ptr<const HttpAnswer> Send(HttpRequest request,
                                       std::function<void(const HttpAnswer&)> then = nullptr);
// For whoever cannot wait for frames: returns when the answer is there and its callback was called.
void WaitFor(const HttpAnswer& answer);
std::string EscapeForAddress(std::string_view text);
std::string UnescapeFromAddress(std::string_view text);  // what is no escape stays

}  // namespace Engine
