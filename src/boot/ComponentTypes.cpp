#include "boot/ComponentTypes.h"

#include "Code/Framework/ComponentTypes.h"
#include "config/ComponentTypes.h"
#include "demo/ComponentTypes.h"
#include "ui/effects/ComponentTypes.h"
#include "ui/lists/ComponentTypes.h"
#include "ui/panel/ComponentTypes.h"
#include "ui/widgets/ComponentTypes.h"

namespace HotFix_Project {

void RegisterGameTypes() {
  Frame::RegisterFrameworkTypes();
  RegisterConfigTypes();
  RegisterDemoTypes();
  RegisterEffectTypes();
  RegisterListTypes();
  RegisterPanelTypes();
  RegisterWidgetTypes();
}

}  // namespace HotFix_Project
