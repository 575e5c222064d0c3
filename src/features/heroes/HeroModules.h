// The player's heroes: all of them, one of them, what raises his stars, and every figure that there is. The
// hero who is shown travels in HeroGameData::selectHeroID.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

// The screen of one hero has chosen another one.
struct ME_HeroSelected : ModuleEvent {};

class HeroListModule : public Module {
  ProcessorList ListProcessors() override;
};
class HeroDetailModule : public Module {
  ProcessorList ListProcessors() override;
};
class HeroStarUpModule : public Module {
  ProcessorList ListProcessors() override;
};
class HeroTestShowModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
