#include "offline/save/PlayerGameData.h"

namespace HotFix_Project::VQD {

PlayerGameData::~PlayerGameData() = default;

}  // namespace HotFix_Project::VQD
