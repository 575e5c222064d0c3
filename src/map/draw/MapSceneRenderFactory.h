// Picks the render for a record that may be shown by several classes. None is no error but for an unknown
// kind of resource.
#pragma once

#include <cstdint>

namespace HotFix_Project {

class IMapTileData;
class MapCityData;
class MapSceneCityRender;
class MapSceneCityTileRender;
class MapSceneResPointRender;
enum class MapCityResType : int32_t;
enum class MapResType : int32_t;

struct MapSceneRenderFactory {
  static MapSceneCityRender* GetMapCityRender(const MapCityData& data);  // a player's or another one
  static MapSceneCityTileRender* GetMapCityResRender(MapCityResType resType);
  static MapSceneResPointRender* GetMapTileRender(MapResType type);  // caves, villages and gold mines
};

}  // namespace HotFix_Project
