// The player's heroes. Still to be written.
#pragma once

namespace HotFix_Project {

class HeroGameData {};

}  // namespace HotFix_Project
