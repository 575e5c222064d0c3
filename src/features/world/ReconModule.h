// Scouts on a map that a server feeds: the order (ME_StartRecon), and the report, which is opened with a
// ReconViewModelPtr.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class ReconModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
