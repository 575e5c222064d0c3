// What raises the player's numbers. Still to be written.
#pragma once

namespace HotFix_Project {

class PropertyGameData {};

}  // namespace HotFix_Project
