// What the game server's news sound like.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class WorldSoundModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
