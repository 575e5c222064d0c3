#include "map/draw/ComponentTypes.h"

#include "map/draw/LandBlock.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResTypeCom.h"
#include "map/draw/Scenery.h"

namespace HotFix_Project {

void RegisterMapDrawTypes() {
  Engine::RegisterComponent<LandBlock>("LandBlock");
  Engine::RegisterComponent<MapPiece>("MapPiece");
  Engine::RegisterComponent<MapResTypeCom>("MapResTypeCom");
  Engine::RegisterComponent<Scenery>("Scenery");
}

}  // namespace HotFix_Project
