// Makes the offline game's components known to templates and scenes.
#pragma once

namespace HotFix_Project {

void RegisterOfflineTypes();

}  // namespace HotFix_Project
