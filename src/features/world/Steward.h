// The steward tells a new lord of the server's world what to do next, and a finger leads there until it is done. At
// first come lessons, one after the other; what he has found out by himself is left out. Then she looks at what he has,
// and names what brings him on most. A restart goes on where he was.
#pragma once

namespace HotFix_Project {

struct Steward {
  static void Begin();  // silent for whoever knows the game, unless he asks
};

}  // namespace HotFix_Project
