// The names by which the map's scene has its camera's components.
#pragma once

namespace HotFix_Project {

void RegisterMapCameraTypes();

}  // namespace HotFix_Project
