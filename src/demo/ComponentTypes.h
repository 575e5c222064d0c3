#pragma once

namespace HotFix_Project {

// Names what only the demonstration pages need.
void RegisterDemoTypes();

}  // namespace HotFix_Project
