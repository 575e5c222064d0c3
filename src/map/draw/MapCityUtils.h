// Which buildings a city shows and where they stand, the rings of tiles around it, and which lands may be
// attacked from the player's own.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "map/draw/GenerateBlockTool.h"

namespace Engine {
class Object;
}
namespace Game::Meta {
struct MetaInitialState;
}

namespace HotFix_Project {

class IMapTileData;
class MapCityData;
class MapFakeNodeData;
class MapLandNodeData;

enum class MapCityResType : int32_t { MainBuilding, Building, Ground, SpecialBuilding };

struct MapCityUtils {
  static constexpr int32_t emptyCell = 100;  // in the lists of models

  struct CityModel {
    int32_t id = 0;             // of the table CityModel
    int32_t buildingCount = 0;  // of those that stand outside the core
  };
  // By its level and the block it stands in.
  static CityModel GetCityModel(int32_t cityX, int32_t cityY, int32_t cityLv);

  // Rings of tiles around one, clockwise, at the distance size - offset. With isProcess, and in the second,
  // they begin below the middle: a tile left of it, and right there.
  static std::vector<Engine::Vector2Int> GetRoundRangeOffset(int32_t x, int32_t y, int32_t size,
                                                             int32_t offset, bool isProcess);
  static std::vector<Engine::Vector2Int> GetRoundRangeOffset1(int32_t x, int32_t y, int32_t size,
                                                              int32_t offset);
  static std::vector<Engine::Vector2Int> GetFirstRound(int32_t x, int32_t y);

  // Calls for every building, ring by ring; the last list is that of the ring outside the core.
  using PlaceBuilding = std::function<void(int32_t modelId, int32_t x, int32_t y)>;
  static void CreateBuildingByRound(int32_t cityX, int32_t cityY, int32_t min, int32_t max, int32_t size,
                                    const std::vector<std::vector<int32_t>>& roundModelList,
                                    int32_t cityBuildingOutCount, const PlaceBuilding& callBack);
  // None when there is no such model. The path is where it came from.
  static Engine::Object* RenderBuilding(int32_t modelId, int32_t gridX, int32_t gridY,
                                        MapCityResType cityResType, std::string& tileResPath);

  // Attacks begin from the player's own or allied land.
  static bool CanAttackLand(int32_t x, int32_t z);
  static bool CanAttackCity(const MapCityData* city);
  static bool CheckAttackLand(const MapFakeNodeData& node, int32_t index);

  static int32_t GetStateKeyId(int32_t cityLv, const Game::Meta::MetaInitialState* stateMeta);
  // Marks the city without a player to which the land belonged.
  static void CheckCityIsLandDespoil(MapLandNodeData* land);

  static LandNeighbours GetLandDirByRelation(const MapLandNodeData& land);
};

}  // namespace HotFix_Project
