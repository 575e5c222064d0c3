// The interface with a layer for effects, and the client's own content.
#pragma once

#include "Code/Framework/scene/GameInstance.h"
#include "demo/ComponentTypes.h"
#include "demo/LocalResources.h"
#include "engine/assets/Resources.h"
#include "engine/kit/DrawPanel.h"
#include "tests/Content.h"
#include "tests/Screen.h"

namespace HotFix_Project {

using namespace Engine;

// The layer is a member with an initialiser, so it exists before the constructor's body hands its
// address to GameInstance.
class EffectScreen : public TestScreen {
 protected:
  EffectScreen() {
    Resources::SetFolder(CONTENT);
    RegisterDemoTypes();
    UseLocalResources();
    GameInstance::SetUIEffectLayer(&layer.object);
  }

  template <class T>
  T& AddHere(const char* name, Vector2 place = Vector2(0)) {
    return Add<T>(name, place, layer.object);
  }
  // Hands over the story and empties it, so each check sees what happened since the one before.
  std::string Told() { return std::exchange(story, ""); }

  DrawPanel& layer = Add<DrawPanel>("Effects");
  std::string story;
};

}  // namespace HotFix_Project
