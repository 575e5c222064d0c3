// Lets the player raise the city hall. Its open data is the city's land, as an IMapTileData*.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class BuildingMoule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
