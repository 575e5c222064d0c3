#include "offline/save/SaveServices.h"

namespace HotFix_Project::VQD {

void SaveServices::Save() {}

}  // namespace HotFix_Project::VQD
