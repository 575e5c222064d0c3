/*
 * Picks an address that can be connected to by really connecting to the candidates in turn; a lone
 * address is returned untested. Reachable blocks its caller, driving a socket loop of its own
 * until the attempt has succeeded, failed or timed out.
 */
#include "net/gateway/NetHelper.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/socket/TcpSocket.h"

namespace Helper {

std::optional<std::string> NetHelper::ParseIpAddressV6(const std::string& address, int32_t port) {
  std::vector<std::string> found = Net::ResolveHost(address);
  if (found.size() <= 1) return found.empty() ? std::nullopt : std::optional(found.front());
  for (int32_t timeout : {500, 2000, 30000})
    for (const std::string& candidate : found)
      if (Reachable(candidate, port, timeout)) return candidate;
  return std::nullopt;
}

bool NetHelper::Reachable(const std::string& address, int32_t port, int32_t timeoutMilliseconds) {
  // Without a thread of its own, the loop calls back inside Wait, on this thread, so reached needs
  // no lock.
  Net::SocketLoop loop(Net::SocketLoop::Runs::InPoll);
  Net::TcpSocket socket(loop);
  std::optional<bool> reached;
  socket.Connect(
      address, port, [&](std::error_code error) { reached = !error; }, timeoutMilliseconds / 1000.0);
  double start = Engine::Time().RealTime();
  while (!reached) loop.Wait();
  Engine::Log(Engine::Format("Reachable : {0}:{1} {2} in {3}ms timeout {4}ms",
                             {address, port, *reached,
                              std::lround((Engine::Time().RealTime() - start) * 1000), timeoutMilliseconds}));
  return *reached;
}

}  // namespace Helper
