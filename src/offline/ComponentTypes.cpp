/*
 * Registers WorldMarchLine as a component under its own class name.
 */
#include "offline/ComponentTypes.h"

#include "offline/island/LineManager.h"

namespace HotFix_Project {

void RegisterOfflineTypes() { Engine::RegisterComponent<WorldMarchLine>("WorldMarchLine"); }

}  // namespace HotFix_Project
