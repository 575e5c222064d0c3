// Tells the map's features what fingers do on the map, as module events: ME_InputSimpleTap, ME_InputDrag and
// their like. Nothing is told until ME_SetInputInteractive has switched it on.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class InputModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
