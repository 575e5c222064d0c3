// The small screens of one hero: a skill to learn, something to put on, chronicles to buy, and his farewell.
#pragma once

#include <memory>

#include "Code/Framework/core/Processor.h"

namespace HotFix_Project {

std::unique_ptr<Processor> MakeHeroSkillPop();
std::unique_ptr<Processor> MakeHeroEquipPop();
std::unique_ptr<Processor> MakeResolve();
std::unique_ptr<Processor> MakeBuyExpBook();

}  // namespace HotFix_Project
