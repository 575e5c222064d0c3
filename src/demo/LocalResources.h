#pragma once

namespace HotFix_Project {

// For pages that show parts of the game without its launcher: the framework runs, and whatever the client's
// content has counts as part of the program.
void UseLocalResources();

}  // namespace HotFix_Project
