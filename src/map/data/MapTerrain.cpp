// What the terrain says of a tile.
#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "map/data/MapSceneGameData.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

void MapSceneGameData::UpdateMapData(std::vector<uint8_t> map) {
  _mapData = std::move(map);
  // Empty terrain is reported but still replaces the old one; a later lookup of a tile then
  // throws.
  if (_mapData.empty()) Debug::LogError("UpdateMapData _mapData is null,please check map bytes !!!!!!!!!!");
}

uint8_t MapSceneGameData::GetMapTileLevel(int32_t index) const {
  auto levelOf = [](const auto* row) { return static_cast<uint8_t>(row ? row->level : 0); };
  // The low four bits of the terrain choose the table, the other twelve are the row's id in it:
  // 0x0123 is type 3 with id 18. An id without a row gives level 0, like a tile of another type.
  switch (GetMapTileResType(index)) {
    case MapConfig::MAP_TILE_RES_TYPE_LAND:
      return levelOf(MetaResource::Get(GetMapTileResId(index)));
    case MapConfig::MAP_TILE_RES_TYPE_NPC_CITY:
      return levelOf(MetaInitialCity::Get(GetMapTileResId(index)));
    default:
      return 0;
  }
}

const MetaResource* MapSceneGameData::GetMetaResourceByPos(int32_t gridX, int32_t gridZ) const {
  const int32_t index = MapUtils::GetIndexFromGrid(gridX, gridZ), id = GetMapTileResId(index);
  const MetaResource* resource = MetaResource::Get(id);
  // A city's id belongs to MetaInitialCity, so finding no resource for it is no error.
  const bool isCity = GetMapTileResType(index) == MapConfig::MAP_TILE_RES_TYPE_NPC_CITY;  // has another table
  if (!resource && !isCity) Debug::LogError("not find MetaResource by id={0}", id);
  return resource;
}

}  // namespace HotFix_Project
