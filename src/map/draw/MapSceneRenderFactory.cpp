/*
 * Chooses the class of a city's render by owner and that of a city part by its kind, and takes the
 * object from the matching pool.
 */
#include "map/draw/MapSceneRenderFactory.h"

#include "Code/Framework/log/Debug.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneCityTileRender.h"

namespace HotFix_Project {

MapSceneCityRender* MapSceneRenderFactory::GetMapCityRender(const MapCityData& data) {
  // An owner type of 0 gets the NPC class, any other value the player class.
  if (data.OwnerType == 0) return MapObjPool::GetMapObj<MapSceneNPCCityRender>(MapObjPoolType::NPCCityRender);
  return MapObjPool::GetMapObj<MapScenePlayerCityRender>(MapObjPoolType::PlayerCityRender);
}

MapSceneCityTileRender* MapSceneRenderFactory::GetMapCityResRender(MapCityResType resType) {
  switch (resType) {
    case MapCityResType::MainBuilding:
    case MapCityResType::Building:
    case MapCityResType::SpecialBuilding:
      return MapObjPool::GetMapObj<MapSceneCityBuildingRender>(MapObjPoolType::CityBuildingRender);
    case MapCityResType::Ground:
      return MapObjPool::GetMapObj<MapSceneCityGroundRender>(MapObjPoolType::CityGroundRender);
  }
  // Reached by a value that no case covers; the caller gets null.
  Debug::LogError("GetMapCityResRender error by resType={0}", static_cast<int32_t>(resType));
  return nullptr;
}

}  // namespace HotFix_Project
