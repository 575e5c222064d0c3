/*
 * Registers four component classes with the engine, each under a string equal to its class name,
 * by which templates find them.
 */
#include "ui/panel/ComponentTypes.h"

#include "ui/panel/UICommonBgComponent.h"
#include "ui/panel/UIManager.h"
#include "ui/panel/UIObject.h"

namespace HotFix_Project {

void RegisterPanelTypes() {
  Engine::RegisterComponent<PopupMask>("PopupMask");
  Engine::RegisterComponent<UICommonBgComponent>("UICommonBgComponent");
  Engine::RegisterComponent<UIManager>("UIManager");
  Engine::RegisterComponent<UIObject>("UIObject");
}

}  // namespace HotFix_Project
