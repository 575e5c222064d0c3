// The first merging of soldiers, in the game without a server.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project::VQD {

class FirstSynthesisProcessor : public PendingProcessor {};

class FirstSynthesisModule : public Module {
  ProcessorList ListProcessors() override { return New<FirstSynthesisProcessor>(); }
};

}  // namespace HotFix_Project::VQD
