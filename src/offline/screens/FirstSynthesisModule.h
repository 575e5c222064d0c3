// A merge has made a soldier that the player sees for the first time. Opened with it, a Ref<PlayerSoldier>.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project::VQD {

class FirstSynthesisModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project::VQD
