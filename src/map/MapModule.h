// The world map.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class Map_Effect_Processor : public PendingProcessor {};
class Map_WorldMap_Processor : public PendingProcessor {};
class Map_Input_Processor : public PendingProcessor {};
class Map_BigWorldMap_Processor : public PendingProcessor {};

class MapModule : public Module {
  ProcessorList ListProcessors() override {
    return New<Map_Effect_Processor, Map_WorldMap_Processor, Map_Input_Processor,
               Map_BigWorldMap_Processor>();
  }
};

}  // namespace HotFix_Project
