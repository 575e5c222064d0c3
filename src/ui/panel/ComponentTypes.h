#pragma once

namespace HotFix_Project {

// Names the components of panels and windows for templates. Start-up calls it.
void RegisterPanelTypes();

}  // namespace HotFix_Project
