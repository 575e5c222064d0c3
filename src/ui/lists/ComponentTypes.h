#pragma once

namespace HotFix_Project {

// Names the lists, tabs and layouts for templates. Start-up calls it.
void RegisterListTypes();

}  // namespace HotFix_Project
