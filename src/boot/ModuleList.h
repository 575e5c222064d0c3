// Every module of the game, in the order in which they are made, and in which they hear events.
#pragma once

#include "Code/Framework/core/GameFrame.h"

namespace HotFix_Project {

class ModuleList : public GameFrame {
 public:
  Modules ListModules() override;
};

}  // namespace HotFix_Project
