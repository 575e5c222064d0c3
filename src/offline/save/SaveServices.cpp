#include "offline/save/SaveServices.h"

namespace HotFix_Project::VQD {

void SaveServices::Save() {}
void SaveServices::Dispose() {}

}  // namespace HotFix_Project::VQD
