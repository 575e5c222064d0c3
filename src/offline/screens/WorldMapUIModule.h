// The sea around the player's island, with its other islands, which can't be reached yet.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project::VQD {

class WorldMapUIModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project::VQD
