#include "demo/ComponentTypes.h"

#include "demo/DialogsPage.h"
#include "demo/ListsPage.h"
#include "demo/PlainScreens.h"

namespace HotFix_Project {

void RegisterDemoTypes() {
  Engine::RegisterComponent<DialogsPage>("DialogsPage");
  Engine::RegisterComponent<ListsPage>("ListsPage");
  ProvidePlainScreens();
}

}  // namespace HotFix_Project
