// The main screen over the map: the player, the ways to other screens, and the arrow back to his city.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class MainUIModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
