/*
 * Ties the name "GameCameraVision" to its class in the engine's component registry.
 */
#include "map/camera/ComponentTypes.h"

#include "map/camera/GameCameraVision.h"

namespace HotFix_Project {

void RegisterMapCameraTypes() { Engine::RegisterComponent<Code::Map::GameCameraVision>("GameCameraVision"); }

}  // namespace HotFix_Project
