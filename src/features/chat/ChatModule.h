// The chat rooms of the world and the alliance. Its processor is the one that takes in what the server tells
// of them (ChatGameData.h), whether the screen is open or not.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class ChatModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
