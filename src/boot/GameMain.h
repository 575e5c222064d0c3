// The game code as a whole: starts what every feature needs, in its order, and asks for the first screens.
#pragma once

namespace HotFix_Project {

struct Main {
  // Returns when the tables are loaded; preloading goes on over the coming frames. Throws when something that
  // the game cannot do without is missing. It may then be called again.
  static void Initialize();
  static void Update();
  static void LateUpdate();
  static void Destory();
};

}  // namespace HotFix_Project
