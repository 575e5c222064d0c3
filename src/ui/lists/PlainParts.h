#pragma once

namespace HotFix_Project {

// Tells how templates that are made from a window's parts show lists, tabs and lines of properties. Lists
// take the whole width of their column, and the scroll view around them moves them.
void RegisterPlainParts();

}  // namespace HotFix_Project
