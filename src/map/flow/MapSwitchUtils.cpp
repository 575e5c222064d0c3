/*
 * Flips a flag, then has the controllers that draw this part of the map switch what they show.
 * Where there is no such controller, the flag changes all the same.
 */
#include "map/flow/MapSwitchUtils.h"

#include "map/data/MapManager.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneEventsController.h"
#include "map/draw/MapSceneLandController.h"

namespace HotFix_Project {

void MapSwitchUtils::SwitchTerritoryRender() {
  // SwitchShowState takes no argument, so a controller that reads the flag finds the new value
  // only if it changes first.
  switchTerritoryRender = !switchTerritoryRender;
  if (auto* lands = MapManager::Instance().sceneLandCtrl) lands->SwitchShowState();
}
void MapSwitchUtils::SwitchEventRender() {
  switchEventRender = !switchEventRender;
  if (auto* events = MapManager::Instance().sceneEventCtrl) events->SwitchShowState();
}
void MapSwitchUtils::SwitchCityRender() {
  switchCityRender = !switchCityRender;
  if (auto* cities = MapManager::Instance().sceneCityCtrl) cities->SwitchShowState();
  if (auto* houses = MapManager::Instance().sceneCityBuildingScopeCtrl) houses->SwitchShowState();
}

}  // namespace HotFix_Project
