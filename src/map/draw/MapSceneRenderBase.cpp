/*
 * Toggles the object of a tile's render between shown and hidden, if there is one.
 */
#include "map/draw/MapSceneRenderBase.h"

#include "engine/scene/Object.h"

namespace HotFix_Project {

void MapSceneTileRender::SwitchShowState() {
  if (Engine::Object* shown = TileRenderGo()) shown->SetActive(!shown->IsActive());
}

}  // namespace HotFix_Project
