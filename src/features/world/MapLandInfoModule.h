// What the player learns of a tile on the map: what it yields, who holds and who defends it, and what taking
// it brings. Its open data is any IMapTileData*.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class MapLandInfoModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
