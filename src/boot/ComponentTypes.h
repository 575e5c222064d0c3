#pragma once

namespace HotFix_Project {

// Names every component of the game for templates and scenes. The program calls it before the first scene;
// each room has a function of its own, which is called here.
void RegisterGameTypes();

}  // namespace HotFix_Project
