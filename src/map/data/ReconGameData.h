// What scouts have told. Still to be written.
#pragma once

namespace HotFix_Project {

class ReconGameData {};

}  // namespace HotFix_Project
