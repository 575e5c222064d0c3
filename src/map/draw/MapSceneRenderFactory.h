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
  // Caves, villages and gold mines: only the island has them, so offline/island makes them.
  static MapSceneResPointRender* GetMapTileRender(MapResType type);
};

}  // namespace HotFix_Project
