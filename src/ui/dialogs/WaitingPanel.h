// Covers the screen while something is under way. It may have to stay for a while, so that a quick answer
// doesn't make it flash, and may go by itself.
#pragma once

#include "Code/Framework/core/Module.h"
#include "ui/dialogs/ShowDialog.h"

namespace HotFix_Project {

struct WaitingPanelOpenData {
  float forceShowTime = 0;  // seconds that it stays at least
  float autoHideTime = 0;   // seconds after which it goes; 0: never
  bool clickMask = false;   // a tap closes it
};

struct ME_WaitingPopup : ModuleEvent {
  std::shared_ptr<WaitingPanelOpenData> openData;
};

class WaitingModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
