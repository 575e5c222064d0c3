#include "offline/ComponentTypes.h"

#include "engine/scene/Object.h"
#include "map/draw/ActorAnimController.h"
#include "offline/island/LineManager.h"

namespace HotFix_Project {

void RegisterOfflineTypes() {
  Engine::RegisterComponent<ActorAnimController>("ActorAnimController");
  Engine::RegisterComponent<AnimEventController>("AnimEventController");
  Engine::RegisterComponent<AnimatorRandomPlayer>("AnimatorRandomPlayer");
  Engine::RegisterComponent<WorldMarchLine>("WorldMarchLine");
}

}  // namespace HotFix_Project
