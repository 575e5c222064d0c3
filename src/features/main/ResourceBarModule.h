// The player's resources, along the top of the screen.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class ResourceBarProcessor : public PendingProcessor {};

class ResourceBarModule : public Module {
  ProcessorList ListProcessors() override { return New<ResourceBarProcessor>(); }
};

}  // namespace HotFix_Project
