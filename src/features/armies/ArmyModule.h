// Keeps the player's armies up to date with his state, and sends one out when it is ready for a waiting
// order.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class ArmyModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
