// Tells the map's features what a person does on the map.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class InputProcessor : public PendingProcessor {};

class InputModule : public Module {
  ProcessorList ListProcessors() override { return New<InputProcessor>(); }
};

}  // namespace HotFix_Project
