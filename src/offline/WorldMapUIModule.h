// What stands around the map, in the game without a server.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project::VQD {

class WorldMapUIProcessor : public PendingProcessor {};

class WorldMapUIModule : public Module {
  ProcessorList ListProcessors() override { return New<WorldMapUIProcessor>(); }
};

}  // namespace HotFix_Project::VQD
