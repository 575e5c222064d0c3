// The guide's screens: the dark around a button that is to be touched, and the talks.
#pragma once

#include "Code/Framework/core/Module.h"
#include "Code/Framework/core/ModuleEvent.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

struct ME_UpdateGuidePanelParam : ModuleEvent {
  Engine::Vector3 pointerPosition{0};  // in the world of the interface
};

class GuideModule : public Module {
 public:
  void OnInit() override;
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
