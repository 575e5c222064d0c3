#pragma once

#include <optional>
#include <string>

namespace Helper {

struct NetHelper {
  // The numeric address to connect to. Of a name with several addresses it is the first that answers, each
  // given half a second, then two, then thirty; the caller waits for that. None when there is none.
  static std::optional<std::string> ParseIpAddressV6(const std::string& address, int32_t port);
  static bool Reachable(const std::string& address, int32_t port, int32_t timeoutMilliseconds);
};

}  // namespace Helper
