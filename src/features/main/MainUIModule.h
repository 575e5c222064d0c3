// The screen around the map: the player, the queues, the way to everything else.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class MainUIProcessor : public PendingProcessor {};
class MainUI_PlayerInfoProcessor : public PendingProcessor {};
class MainUI_QueueProcessor : public PendingProcessor {};

class MainUIModule : public Module {
  ProcessorList ListProcessors() override {
    return New<MainUIProcessor, MainUI_PlayerInfoProcessor, MainUI_QueueProcessor>();
  }
};

}  // namespace HotFix_Project
