#pragma once

namespace HotFix_Project {

// Tells how templates that are made from a table of parts show lists: as lines over the whole width of their
// column, which the scroll view around them moves.
void RegisterPlainLists();

}  // namespace HotFix_Project
