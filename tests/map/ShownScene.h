// The map with the client's own content, for what is to be seen on it.
#pragma once

#include "demo/ComponentTypes.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "tests/Content.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

class ShownMapScene : public MapScene {
 protected:
  ShownMapScene() {
    Engine::Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    UseLocalResources();
  }
};

}  // namespace HotFix_Project
