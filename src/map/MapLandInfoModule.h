// What the player learns of a land on the map.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class MapLandInfoProcessor : public PendingProcessor {};

class MapLandInfoModule : public Module {
  ProcessorList ListProcessors() override { return New<MapLandInfoProcessor>(); }
};

}  // namespace HotFix_Project
