// The way back to the game after the link was lost.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class ReconnectProcessor : public PendingProcessor {};

class ReconnectModule : public Module {
  ProcessorList ListProcessors() override { return New<ReconnectProcessor>(); }
};

}  // namespace HotFix_Project
