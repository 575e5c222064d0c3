// The player's soldiers, and the wounded. Still to be written.
#pragma once

namespace HotFix_Project {

class SoldierGameData {};

}  // namespace HotFix_Project
