// What the player owns. Still to be written.
#pragma once

namespace HotFix_Project {

class BagGameData {};

}  // namespace HotFix_Project
