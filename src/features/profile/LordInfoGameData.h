// The player's profile. Still to be written.
#pragma once

namespace HotFix_Project {

class LordInfoGameData {};

}  // namespace HotFix_Project
