#include "demo/ComponentTypes.h"

#include "demo/ListsPage.h"
#include "demo/MotionPage.h"

namespace HotFix_Project {

void RegisterDemoTypes() {
  Engine::RegisterComponent<ListsPage>("ListsPage");
  Engine::RegisterComponent<MotionPage>("MotionPage");
}

}  // namespace HotFix_Project
