// What the player learns of a city: of his own its armies at home, of others what his scouts found out. Its
// open data is the city's land, MapLandNodeData*, or a ReconViewModel.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class MapCityInfoModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
