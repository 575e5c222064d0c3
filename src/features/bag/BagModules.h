// What the player owns, what the shop sells, and where gold comes from.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

// Opened with a const MetaItem*, it shows that: in the bag, or in the shop when the player has none.
class BagUIModule : public Module {
  ProcessorList ListProcessors() override;
};
// Opened with a GameCurrencyEnum, of which it shows what gives more.
class ResourceModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
