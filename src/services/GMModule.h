// A console in which developers give commands.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class GMProcessor : public PendingProcessor {};

class GMModule : public Module {
  ProcessorList ListProcessors() override { return New<GMProcessor>(); }
};

}  // namespace HotFix_Project
