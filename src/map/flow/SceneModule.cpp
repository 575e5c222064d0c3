#include "map/flow/SceneModule.h"

#include "boot/Pending.h"

namespace HotFix_Project {

class Scene_SwitchScene_Processor : public PendingProcessor {};

ProcessorList SceneModule::ListProcessors() { return New<Scene_SwitchScene_Processor>(); }

}  // namespace HotFix_Project
