#include "offline/SimulationDataCenter.h"

namespace HotFix_Project::VQD {

void SimulationDataCenter::ApplicationPause(bool) { SaveSer().Save(); }

}  // namespace HotFix_Project::VQD
