// What is known of the world map: its terrain, two bytes for each tile, loaded once; and the cities, lands
// and events that the server, or the game on the device, has told of.
//
//   if (MapLandNodeData* land = Scene().GetMapLandTileDataByPos(x, z)) ...
//
// The records come from the map's pool and go back to it: hold them as Ref. A lookup that finds nothing gives
// none.
#pragma once

#include <functional>
#include <optional>
#include <unordered_set>
#include <vector>

#include "Code/Framework/core/ModuleEvents.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Routine.h"
#include "map/data/MapCityData.h"
#include "map/data/MapNodeData.h"
#include "map/grid/MapUtils.h"

namespace Game::Meta {
struct MetaResource;
}
namespace Game::Protocols {
struct GcLeaveEyeshot;
struct GcSceneCityUpdate;
struct MSceneLandData;
}  // namespace Game::Protocols

namespace HotFix_Project {

class MapSceneGameData {
 public:
  template <class Key, class Record>
  using Table = Engine::OrderedMap<Key, Engine::Ref<Record>>;

  int32_t MaxCityLevel = 0;
  // The player's tile: where the map opens.
  int32_t curPlayerX = 724, curPlayerZ = 1424;
  Engine::Ref<MapCityData> MainCityData;

  // A land has come, changed or is about to go: the controller of the map's picture listens.
  Engine::Event<MapLandNodeData*, MapSceneDataChangeType> OnLandDataChange;

  // Terrain. A tile outside it throws std::out_of_range.

  void UpdateMapData(std::vector<uint8_t> map);
  // Begins with empty tables; without terrain there are none, and nothing can be added.
  void InitMapData();
  void FindHome();  // the player's tile, once a server has told of his cities
  uint8_t GetMapTileResType(int32_t index) const { return GetTerrain(index) & 0xF; }  // MAP_TILE_RES_TYPE_
  int16_t GetMapTileResId(int32_t index) const { return static_cast<int16_t>(GetTerrain(index) >> 4); }
  uint8_t GetMapTileLevel(int32_t index) const;  // 0 for what is neither city nor land
  const Game::Meta::MetaResource* GetMetaResourceByPos(int32_t gridX, int32_t gridZ) const;
  // Tiles that can't be held. The terrain knows none; whoever does marks them.
  bool IsInMapBlock(int32_t index) const { return index >= 0 && mapBlocks.contains(index); }
  std::unordered_set<int32_t> mapBlocks;

  // Cities

  MapCityData* AddSceneCity(const Game::Protocols::MSceneCityData& cityData);
  void UpdateOrAddSceneCityData(const Game::Protocols::MSceneCityData& sceneCityData);
  MapCityData* UpdateSceneCity(const Game::Protocols::GcSceneCityUpdate& sceneCity);
  // Gives the owner's id, or none when there is no such city. Its lands stay.
  std::optional<int64_t> DoDeleteCity(const std::string& cityId);
  MapCityData* GetCityDataById(const std::string& cityId) const { return _cityDic.Get(cityId); }
  MapCityData* GetCityDataByIndex(int32_t index) const { return _cityIndexDic.Get(index); }
  MapCityData* GetCityData(int32_t centerGridX, int32_t centerGridZ) const;
  const Table<std::string, MapCityData>& GetAllCityData() const { return _cityDic; }
  bool CheckIsSelfCityByCenterPos(int32_t gridX, int32_t gridZ) const;
  void AddCitLandDespoilState(const std::string& cityId) { _cityHaveLandDespoilTable.insert(cityId); }
  bool GetCitLandDespoilState(const std::string& cityId) const {
    return _cityHaveLandDespoilTable.contains(cityId);
  }

  // Lands and events

  // One whose city nobody has told of yet is kept aside, as it came.
  void UpdateLandNode(const Game::Protocols::MSceneLandData& node);
  using ToldLand = std::shared_ptr<Game::Protocols::MSceneLandData>;
  Engine::OrderedMap<std::string, ToldLand> landsWithoutCity;    // by id
  std::vector<ToldLand> TakeLandsOf(const std::string& cityId);  // now that there is one
  MapLandNodeData* UpdateSceneLand(const Game::Protocols::GcSceneLandUpdate& sceneLand);
  bool UpdateOrAddSceneEvent(const Game::Protocols::MSceneEventData& node);  // true for a new one
  // A tile has room for one land and one event: another one only gets its id known.
  void AddMapTileData(IMapTileData* data, int32_t index);
  void DoRemoveTileData(IMapTileData* data);
  void OnLeaveEyeshot(const Game::Protocols::GcLeaveEyeshot& leaveEyeshot);

  IMapTileData* GetMapTileData(const std::string& id) const { return _tileIdKeyTable.Get(id); }
  MapLandNodeData* GetMapLandTileDataById(const std::string& id) const;
  MapLandNodeData* GetMapLandDataByIndex(int32_t index) const { return _mapLandIndexDic.Get(index); }
  MapLandNodeData* GetMapLandTileDataByPos(int32_t x, int32_t y) const;
  MapEventNodeData* GetMapEventTileDataById(const std::string& id) const;
  MapEventNodeData* GetMapEventTileDataByIndex(int32_t index) const { return _eventDataDic.Get(index); }
  MapEventNodeData* GetMapEventTileDataByPos(int32_t x, int32_t y) const;

  // Around a tile

  // Lands on its four sides.
  std::vector<MapLandNodeData*> GetAroundLandNodes(int32_t checkX, int32_t checkZ) const;
  std::vector<MapLandNodeData*> GetMainCityAroundLandNodes() const;
  MapLandNodeData* RandomMainCityAroundLandNode() const;
  Engine::Vector2Int RandomMainCityAroundLandNodesPos() const;  // of the eight tiles; (0, 0) without a city
  // All eight: the tile's index (-1 outside), its land or none, and the land in the middle or none. Ends
  // early, with true, when the callback says so; also at once for a middle outside the map.
  using AroundCallback =
      std::function<bool(int32_t index, MapLandNodeData* neighbour, MapLandNodeData* center)>;
  bool GetSelfAllTileData(int32_t x, int32_t y, const AroundCallback& callback) const;
  // The same way around, step by step:
  //
  //   for (auto around = scene.VisitAround(x, z); around.MoveNext();)
  //     if (MapLandNodeData* land = around.Current()) ...
  class AroundTileEnumerator {
   public:
    AroundTileEnumerator(int32_t row, int32_t col) : centerIndex(MapUtils::GetIndexFromGrid(row, col)) {}
    bool MoveNext() { return centerIndex >= 0 && ++loopIndex < 8; }  // nothing is around a tile outside
    int32_t currentIndex() const;                                    // -1 outside the map
    MapLandNodeData* Current() const;                                // or none
    void Reset() { loopIndex = -1; }

   private:
    int32_t centerIndex, loopIndex = -1;
  };
  AroundTileEnumerator VisitAround(int32_t x, int32_t y) const { return {x, y}; }

  // Forgets what lies outside, in tiles, but for the player's own. A city stays while one of its lands is
  // inside.
  void ClearSceneNodes(const Engine::Rect& curSceneRect);
  Engine::Routine FrameClearSceneNodes(Engine::Rect curSceneRect);  // one step in a frame

  // Of MapSelfGameData.
  int32_t HonorPoint() const;
  void Dispose();  // the terrain, too

 private:
  uint16_t GetTerrain(int32_t index) const {
    return static_cast<uint16_t>(_mapData.at(2 * static_cast<size_t>(index)) |
                                 _mapData.at(2 * static_cast<size_t>(index) + 1) << 8);
  }
  void InternalDeleteCityData(MapCityData& city);
  bool IsToForget(const MapCityData& city, const Engine::Rect& tiles) const;
  bool IsToForget(const IMapTileData& tile, const Engine::Rect& tiles) const;
  void RecycleAll();

  std::vector<uint8_t> _mapData;
  bool hasTables = false;
  Table<std::string, IMapTileData> _tileIdKeyTable;  // lands and events
  Table<int32_t, MapLandNodeData> _mapLandIndexDic;
  Table<int32_t, MapEventNodeData> _eventDataDic;
  Table<std::string, MapCityData> _cityDic;
  Table<int32_t, MapCityData> _cityIndexDic;  // by the middle tile
  std::unordered_set<std::string> _cityHaveLandDespoilTable;
};

MapSceneGameData& Scene();  // GameData's

}  // namespace HotFix_Project
