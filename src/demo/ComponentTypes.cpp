#include "demo/ComponentTypes.h"

#include "demo/ListsPage.h"

namespace HotFix_Project {

void RegisterDemoTypes() { Engine::RegisterComponent<ListsPage>("ListsPage"); }

}  // namespace HotFix_Project
