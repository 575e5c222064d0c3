// The player's diamonds and coins, along the top of the main screen.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class ResourceBarModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
