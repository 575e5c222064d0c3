// The player's power. Still to be written.
#pragma once

namespace HotFix_Project {

class RoleGameData {};

}  // namespace HotFix_Project
