// The game code has a Frame of its own, HotFix_Project::Frame, which hides the framework's outer one. This
// makes Frame::Entrance and the like mean the same inside HotFix_Project as outside. (A file that says `using
// namespace HotFix_Project` sees both and must name the one it means: write inside the namespace instead.)
#pragma once

namespace Frame {}

namespace HotFix_Project::Frame {
using namespace ::Frame;
}
