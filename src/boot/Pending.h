// For what the start already names and nobody has written yet. It does nothing, and says so in the log.
#pragma once

#include "Code/Framework/core/Module.h"
#include "engine/base/Log.h"

namespace HotFix_Project {

inline void LogPending(const std::string& what) {
  Engine::Log(what + " is still to be written and does nothing");
}

// The controller of a feature: it registers like any other.
class PendingProcessor : public Processor {
 public:
  void OnRegister() override { LogPending(OwnerKey()); }
};

}  // namespace HotFix_Project
