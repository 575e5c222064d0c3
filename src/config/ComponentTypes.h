#pragma once

namespace HotFix_Project {

// Names the components that have to do with languages for templates. Start-up calls it.
void RegisterConfigTypes();

}  // namespace HotFix_Project
