// A meeting on the map that leaves the player a choice: to fight, to trade, to take, or to go on. It is
// opened with the army that stands there (ArmyViewModelPtr). What a choice brings comes later, and is shown
// also after the screen has gone.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class EventSpecialModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
