#include "boot/ComponentTypes.h"

#include "Code/Framework/ComponentTypes.h"
#include "ui/widgets/ComponentTypes.h"

namespace HotFix_Project {

void RegisterGameTypes() {
  Frame::RegisterFrameworkTypes();
  RegisterWidgetTypes();
}

}  // namespace HotFix_Project
