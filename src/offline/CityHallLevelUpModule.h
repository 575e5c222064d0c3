// The city hall's next level, in the game without a server.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project::VQD {

class CityHallLevelUpProcessor : public PendingProcessor {};

class CityHallLevelUpModule : public Module {
  ProcessorList ListProcessors() override { return New<CityHallLevelUpProcessor>(); }
};

}  // namespace HotFix_Project::VQD
