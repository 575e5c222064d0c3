// The city hall has a new level: what the city looks like now, and which soldiers it trains from now on.
// Opened with the level's row, a const MetaDemo_Building*.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project::VQD {

class CityHallLevelUpModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project::VQD
