// The top-up screen: diamonds on one tab, packs on the other. It only pretends to sell; purchases are LPay's.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class PayModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
