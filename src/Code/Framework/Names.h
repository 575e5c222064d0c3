// The game code has a Frame of its own, HotFix_Project::Frame, which hides the framework's outer one. This
// makes Frame::Debug and the like mean the same everywhere.
#pragma once

namespace Frame {}

namespace HotFix_Project::Frame {
using namespace ::Frame;
}
