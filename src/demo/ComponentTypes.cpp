#include "demo/ComponentTypes.h"

#include "demo/ControlsPage.h"
#include "demo/DialogsPage.h"
#include "demo/ListsPage.h"
#include "demo/MapStage.h"
#include "demo/MotionStage.h"
#include "demo/PlainScreens.h"
#include "demo/TextsPage.h"
#include "demo/WidgetsPage.h"

namespace HotFix_Project {

void RegisterDemoTypes() {
  Engine::RegisterComponent<ControlsPage>("ControlsPage");
  Engine::RegisterComponent<DialogsPage>("DialogsPage");
  Engine::RegisterComponent<ListsPage>("ListsPage");
  Engine::RegisterComponent<MapStage>("MapStage");
  Engine::RegisterComponent<MotionStage>("MotionStage");
  Engine::RegisterComponent<TextsPage>("TextsPage");
  Engine::RegisterComponent<WidgetsPage>("WidgetsPage");
  ProvidePlainScreens();
}

}  // namespace HotFix_Project
