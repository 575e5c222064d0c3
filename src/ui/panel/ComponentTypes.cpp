#include "ui/panel/ComponentTypes.h"

#include "ui/panel/UIObject.h"

namespace HotFix_Project {

void RegisterPanelTypes() { Engine::RegisterComponent<UIObject>("UIObject"); }

}  // namespace HotFix_Project
