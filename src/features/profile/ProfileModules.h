// Who the player is to others: his card, what he may change of it, and the settings of his device.
#pragma once

#include <memory>

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class PlayerDetailModule : public Module {
  ProcessorList ListProcessors() override;
};
class PlayerSettingModule : public Module {
  ProcessorList ListProcessors() override;
};

// The small windows in which he changes his flag, portrait and name
std::unique_ptr<Processor> MakeLordChangesProcessor();

}  // namespace HotFix_Project
