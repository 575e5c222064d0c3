// The modules of the game that a game server leads. The start leaves them out, unless the settings say
// "screens: All".
#pragma once

#include "Code/Framework/core/GameFrame.h"

namespace HotFix_Project {

Modules ServerModules();

}  // namespace HotFix_Project
