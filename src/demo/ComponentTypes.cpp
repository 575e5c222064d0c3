#include "demo/ComponentTypes.h"

#include "demo/ListsPage.h"
#include "demo/TextsPage.h"
#include "demo/WidgetsPage.h"

namespace HotFix_Project {

void RegisterDemoTypes() {
  Engine::RegisterComponent<ListsPage>("ListsPage");
  Engine::RegisterComponent<TextsPage>("TextsPage");
  Engine::RegisterComponent<WidgetsPage>("WidgetsPage");
}

}  // namespace HotFix_Project
