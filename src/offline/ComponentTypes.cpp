#include "offline/ComponentTypes.h"

#include "engine/scene/Object.h"
#include "offline/actors/ActorAnimController.h"

namespace HotFix_Project {

void RegisterOfflineTypes() {
  Engine::RegisterComponent<ActorAnimController>("ActorAnimController");
  Engine::RegisterComponent<AnimEventController>("AnimEventController");
  Engine::RegisterComponent<AnimatorRandomPlayer>("AnimatorRandomPlayer");
}

}  // namespace HotFix_Project
