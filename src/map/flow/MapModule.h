// The world map's feature: it hears the touches on the map, moves the camera where others ask for it, and
// plays the clouds.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class MapModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
