// What happens on a tile of the map: who stands there, how strong he is, and what beating him brings. The
// open data of both screens is a MapEventNodeData*.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class EventModule : public Module {
  ProcessorList ListProcessors() override;
};

class MapNodeInfoModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
