// Puts one scene in the place of another, behind the loading screen.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class Scene_SwitchScene_Processor : public PendingProcessor {};

class SceneModule : public Module {
  ProcessorList ListProcessors() override { return New<Scene_SwitchScene_Processor>(); }
};

}  // namespace HotFix_Project
