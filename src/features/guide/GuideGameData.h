// How far the player came in the tutorial. Still to be written.
#pragma once

namespace HotFix_Project {

class GuideGameData {};

}  // namespace HotFix_Project
