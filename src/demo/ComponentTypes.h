#pragma once

namespace HotFix_Project {

// Names every component for the pages to look around: those of the game, and those that only pages need.
void RegisterDemoTypes();

}  // namespace HotFix_Project
