/*
 * Ties each component class that the map draws with, and the camera's vision, to the name it is
 * registered under.
 */
#include "map/draw/ComponentTypes.h"

#include "map/camera/GameCameraVision.h"
#include "map/draw/ActorAnimController.h"
#include "map/draw/AutoAnimator.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapNight.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResTypeCom.h"
#include "map/draw/ParabolaSimulation.h"
#include "map/draw/Scenery.h"

namespace HotFix_Project {

void RegisterMapDrawTypes() {
  // The strings are what templates and scenes refer to, so a renamed class must keep its string.
  // Each one is the class name without its namespace, as AutoAnimator shows below, and two classes
  // of the same name would need different strings.
  Engine::RegisterComponent<ActorAnimController>("ActorAnimController");
  Engine::RegisterComponent<AnimatorRandomPlayer>("AnimatorRandomPlayer");
  Engine::RegisterComponent<AnimEventController>("AnimEventController");
  Engine::RegisterComponent<Game::Sprite::AutoAnimator>("AutoAnimator");
  Engine::RegisterComponent<GameCameraVision>("GameCameraVision");
  Engine::RegisterComponent<LandBlock>("LandBlock");
  Engine::RegisterComponent<NightLight>("NightLight");
  Engine::RegisterComponent<NightMask>("NightMask");
  Engine::RegisterComponent<MapPiece>("MapPiece");
  Engine::RegisterComponent<MapResTypeCom>("MapResTypeCom");
  Engine::RegisterComponent<ParabolaSimulation>("ParabolaSimulation");
  Engine::RegisterComponent<Scenery>("Scenery");
}

}  // namespace HotFix_Project
