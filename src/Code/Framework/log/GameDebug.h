// The overlay in the screen's corner: frames a second, the screen's size and the device's class.
#pragma once

#include <string>

#include "Code/Framework/core/Names.h"

namespace Engine {
class Object;
}

namespace HotFix_Project {

class GameDebug {
 public:
  // The layer holds the label, and shows only when it is wanted.
  static void Init(Engine::Object* fpsLayer, bool showDebugInfo, const std::string& deviceLevel);
  static void Update();  // in every frame while it shows
};

}  // namespace HotFix_Project
