#include "map/flow/MapModule.h"

#include "boot/Pending.h"

namespace HotFix_Project {

class Map_Effect_Processor : public PendingProcessor {};
class Map_WorldMap_Processor : public PendingProcessor {};
class Map_Input_Processor : public PendingProcessor {};
class Map_BigWorldMap_Processor : public PendingProcessor {};

ProcessorList MapModule::ListProcessors() {
  return New<Map_Effect_Processor, Map_WorldMap_Processor, Map_Input_Processor, Map_BigWorldMap_Processor>();
}

}  // namespace HotFix_Project
