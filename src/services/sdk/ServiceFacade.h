// How the client reaches outside services of one kind. Game code calls a static facade and names the service
// by a mode; the proxy that is registered for the mode does the work. A call for a mode that nobody serves
// does nothing.
#pragma once

#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "services/sdk/SDKMgr.h"

namespace QVW {

// What the proxies of a kind share. `Proxy` is their base, whose operations do nothing.
template <class ModeType, class Proxy>
class ProxyBase {
 public:
  explicit ProxyBase(ModeType mode) : mode(mode) {}
  virtual ~ProxyBase() = default;
  const ModeType mode;

  virtual void Update() {}
  virtual void OnAppPauseChange(bool) {}

  using Table = std::vector<std::unique_ptr<Proxy>>;
  static Table& Proxies() { return *table; }
  static Proxy* P(ModeType mode) {
    for (const auto& proxy : Proxies())
      if (proxy->mode == mode) return proxy.get();
    return nullptr;
  }
  static void Register(std::unique_ptr<Proxy> proxy) {
    if (P(proxy->mode)) throw std::logic_error("Another proxy serves this mode");
    Proxies().push_back(std::move(proxy));
  }
  static void SDKUpdate() {
    for (const auto& proxy : Proxies()) proxy->Update();
  }
  static void SDKAppPauseChange(bool isPause) {
    for (const auto& proxy : Proxies()) proxy->OnAppPauseChange(isPause);
  }

 private:
  static constinit inline Engine::Global<Table> table;
};

// A device run reaches the services; developers' editors get fixed answers.
inline bool IsDeviceRun() { return !Engine::TheDevice().IsEditor(); }

}  // namespace QVW
