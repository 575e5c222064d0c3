// Stories that lead through the game without a server.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project::VQD {

class GuideStoryProcessor : public PendingProcessor {};

class GuideStoryModule : public Module {
  ProcessorList ListProcessors() override { return New<GuideStoryProcessor>(); }
};

}  // namespace HotFix_Project::VQD
