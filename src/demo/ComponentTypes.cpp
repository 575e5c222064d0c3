/*
 * Registers with the engine, by name, the components that the demo pages can contain. The game's
 * own come first through RegisterGameTypes, then those of the demo, each under a string that
 * equals its class name. RegisterComponent takes the class as a template argument, so each class
 * must be declared by the headers included here.
 */
#include "demo/ComponentTypes.h"

#include "boot/ComponentTypes.h"
#include "demo/ControlsPage.h"
#include "demo/DialogsPage.h"
#include "demo/DropEffect.h"
#include "demo/ListsPage.h"
#include "demo/MapStage.h"
#include "demo/MapTrials.h"
#include "demo/MapWorldPage.h"
#include "demo/MotionStage.h"
#include "demo/OlderPage.h"
#include "demo/PanelPage.h"
#include "demo/PlayPage.h"
#include "demo/ServicesPage.h"
#include "demo/StyledParts.h"
#include "demo/TextsPage.h"
#include "demo/WidgetsPage.h"

namespace HotFix_Project {

void RegisterDemoTypes() {
  RegisterGameTypes();
  // The string and the class are given separately, so renaming a class leaves the registered name
  // as it was until the string is changed too.
  Engine::RegisterComponent<ControlsPage>("ControlsPage");
  Engine::RegisterComponent<ColliderTest>("ColliderTest");
  Engine::RegisterComponent<DialogsPage>("DialogsPage");
  Engine::RegisterComponent<DropEffect>("DropEffect");
  Engine::RegisterComponent<ListsPage>("ListsPage");
  Engine::RegisterComponent<MapStage>("MapStage");
  Engine::RegisterComponent<MapWorldPage>("MapWorldPage");
  Engine::RegisterComponent<MotionStage>("MotionStage");
  Engine::RegisterComponent<OlderPage>("OlderPage");
  Engine::RegisterComponent<PlayPage>("PlayPage");
  Engine::RegisterComponent<SoldierDirTest>("SoldierDirTest");
  Engine::RegisterComponent<SortTest>("SortTest");
  Engine::RegisterComponent<TestOp>("TestOp");
  Engine::RegisterComponent<ServicesPage>("ServicesPage");
  Engine::RegisterComponent<PanelPage>("PanelPage");
  Engine::RegisterComponent<StyledPart>("StyledPart");
  Engine::RegisterComponent<TextsPage>("TextsPage");
  Engine::RegisterComponent<WidgetsPage>("WidgetsPage");
}

}  // namespace HotFix_Project
