// Who holds which post. Still to be written.
#pragma once

namespace HotFix_Project {

class OfficialGameData {};

}  // namespace HotFix_Project
