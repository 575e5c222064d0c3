// The player's buildings. Still to be written.
#pragma once

namespace HotFix_Project {

class BuildingGameData {};

}  // namespace HotFix_Project
