// Shows the soldiers that a reward brings, over everything else. ME_GetSoldierAnimEffect asks for it
// (RewardUtils::PlayRewardAnimPanel raises that); its action is called once the player has closed the screen.
// What comes meanwhile waits for its turn.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class RewardModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
