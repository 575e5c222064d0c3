// An outside service whose library exists on phones only. A build for phones installs its port; on any other
// machine the port's own functions stand in, which do nothing, and the log says so once.
//
//   struct AttributionPort { virtual ~AttributionPort() = default;  virtual void TrackEvent(...) {} };
//   PhoneService<AttributionPort>::Get().TrackEvent(...);
#pragma once

#include <memory>

#include "engine/base/Global.h"
#include "engine/base/Log.h"

namespace QVW {

template <class Port>
struct PhoneService {
  static void Install(std::shared_ptr<Port> installed) { *slot = {std::move(installed), true}; }
  static bool IsInstalled() { return slot->isInstalled; }
  static Port& Get() {
    if (!slot->port) {
      Engine::Log(std::string("There is no ") + Port::name + " on this machine; its calls do nothing");
      slot->port = std::make_shared<Port>();
    }
    return *slot->port;
  }

 private:
  struct Slot {
    std::shared_ptr<Port> port;
    bool isInstalled = false;
  };
  static constinit inline Engine::Global<Slot> slot;
};

}  // namespace QVW
