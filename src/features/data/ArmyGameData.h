// The player's armies. Still to be written.
#pragma once

namespace HotFix_Project {

class ArmyGameData {};

}  // namespace HotFix_Project
