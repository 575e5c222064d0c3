#pragma once

namespace HotFix_Project {

// Names what templates and scenes of the map use.
void RegisterMapDrawTypes();

}  // namespace HotFix_Project
