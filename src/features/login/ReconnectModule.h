// The dialog over a game whose link to the game server is gone: it waits, connects again a few times, and
// says why it gave up.
#pragma once

#include <functional>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

// With this it is opened. Opened with a reason, it has given up already.
struct ReconnectPanelOpenData {
  std::function<void(bool)> doneAction;  // told how it ended
  std::string failedTitle, failedDesc, lastDisconnectReason;
};

class ReconnectModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
