#include "map/flow/MapSwitchUtils.h"

#include "engine/scene/Object.h"
#include "map/data/MapManager.h"
#include "map/draw/MapSceneLandController.h"

namespace HotFix_Project {

void MapSwitchUtils::SwitchTerritoryRender() {
  switchTerritoryRender = !switchTerritoryRender;
  if (MapManager::Instance().sceneLandCtrl) MapManager::Instance().sceneLandCtrl->SwitchShowState();
}
void MapSwitchUtils::SwitchEventRender() { switchEventRender = !switchEventRender; }
void MapSwitchUtils::SwitchCityRender() { switchCityRender = !switchCityRender; }

}  // namespace HotFix_Project
