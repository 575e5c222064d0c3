#pragma once

namespace HotFix_Project {

// Names the widgets and texts of the game for templates, and tells how screens that are made from a table
// show them. Start-up calls it.
void RegisterWidgetTypes();

}  // namespace HotFix_Project
