// From an order to the march: who goes, who leads, and how many men. Each screen hands over to the next
// through ArmyManager, where the order waits until the army is ready.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class ArmyChooseModule : public Module {
  ProcessorList ListProcessors() override;
};
class ChooseArmyHeroModule : public Module {
  ProcessorList ListProcessors() override;
};
class ArmyCreateModule : public Module {
  ProcessorList ListProcessors() override;
};
// All soldiers that the player has, wherever they are.
class SoliderManageModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
