// Draws notices above everything else. A new one drops in at the top, pushes the one before down and leaves
// after three seconds; there are never more than two. The panel is open for the life of the program.
#pragma once

#include "Code/Framework/core/Module.h"
#include "ui/dialogs/NoticeGameData.h"

namespace HotFix_Project {

// The data of a simple notice that is worth no look: a small one, which stands beside the player's energy.
struct SlightNotice {};

class NoticeModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
