// The measures of the world map: a square grid of tiles, each 2 units wide, of which the client holds a
// window of the server's world. A tile is (x, z): its row along the x axis and its column along the z axis.
// Its index, x * MAP_COLS + z, is the key of most tables; -1 stands for a tile outside.
#pragma once

#include "engine/base/GlobalValue.h"
#include "engine/base/Math.h"

namespace HotFix_Project {

struct MapConfig {
  // The server's world, and a land's block in it.
  static constexpr int32_t MAP_WORLD_ROWS = 10000, MAP_WORLD_COLS = 10000;
  static constexpr int32_t MAP_WORLD_HALF_ROWS = 5000, MAP_WORLD_HALF_COLS = 5000;
  static constexpr int32_t LAND_CONTAIN_MAP_ROW = 20, LAND_CONTAIN_MAP_COL = 25;
  // A state is a box of 100 by 100 tiles; this one lies about the middle.
  static constexpr int32_t CENTER_STATE_ID = 5050, BOX_RANGE_STATE = 100;
  // A vision field is a box of tiles by which the view's moves are told.
  static constexpr int32_t FIELD_ROWS = 24, FIELD_COLS = 15;
  static constexpr int32_t LOD_LEVEL = 8;

  static constexpr int32_t tileSize = 2;
  static constexpr float tileOffset = 1;  // from a tile's corner to its middle
  // A city's block of 10 by 10 tiles: its middle tile is this far before its last one.
  static constexpr int32_t cityCenterOffset = 5, cityRangeMaxIndex = 9, cityRangeMax = 10;

  // What the terrain says of a tile.
  static constexpr uint8_t MAP_TILE_RES_TYPE_NPC_CITY = 4, MAP_TILE_RES_TYPE_LAND = 5;

  static inline Engine::GlobalValue<int32_t> MAP_ROWS{1500}, MAP_COLS{1500};
  static int32_t MAP_HALF_ROWS() { return MAP_ROWS >> 1; }
  static int32_t MAP_HALF_COLS() { return MAP_COLS >> 1; }
  static int32_t MAP_CONTAIN_LAND_ROWS() { return MAP_ROWS / LAND_CONTAIN_MAP_ROW; }
  static int32_t MAP_CONTAIN_LAND_COLS() { return MAP_COLS / LAND_CONTAIN_MAP_COL; }
  static void UpdateMapRowAndCol(int32_t row, int32_t col) {
    MAP_ROWS = row;
    MAP_COLS = col;
  }

  // Where the player may go, both ends included: tiles and their places. The game's camera controller sets
  // them for the player's island.
  static inline Engine::GlobalValue<Engine::Vector2Int> sceneMinGridPos{{0, 0}}, sceneMaxGridPos{{0, 0}};
  static inline Engine::GlobalValue<Engine::Vector3> sceneMinPos{{0, 0, 0}}, sceneMaxPos{{0, 0, 0}};
};

// Templates that the map's code shares.
struct MapConst {
  static constexpr const char* cityTemplatePath =
      "Res/Prefabs/CityBuilding/MapCityBuildingTemplate/city_test";
  // The bars above things on the map.
  static constexpr const char* uiCityInfoBarPath = "Res/Prefabs/UI/MapCore/Component/MapCityBaseInfoWindow";
  static constexpr const char* uiLandBarPath = "Res/Prefabs/UI/MapCore/Component/MapLandBarWindow";
  static constexpr const char* uiResBarPath = "Res/Prefabs/UI/MapCore/Component/MapResBarWindow";
  static constexpr const char* uiFogUnlockPath = "Res/Prefabs/UI/MapCore/Component/MapFogUnlockWindow";
  static constexpr const char* uiSoldierBarPath = "Res/Prefabs/UI/MapCore/Component/MapSoldierBarWindow";
};

// The neighbours of a tile. Each side is a bit; a corner has those of its two sides, and 16.
struct LandDirection {
  static constexpr int32_t Up = 1;     // z + 1
  static constexpr int32_t Down = 2;   // z - 1
  static constexpr int32_t Left = 4;   // x - 1
  static constexpr int32_t Right = 8;  // x + 1
  static constexpr int32_t LeftUp = 21, RightUp = 25, LeftDown = 22, RightDown = 26;
};

// Tiles, the first and the last included.
struct GridRange {
  Engine::Vector2Int min{0}, max{0};
  bool operator==(const GridRange&) const = default;
};

// The tiles under the corners of the camera's view.
struct VisionGridPos {
  Engine::Vector2Int bottomLeftGridPos{0}, upperRightGridPos{0}, topLeftGridPos{0}, bottomRightGridPos{0};

  GridRange GetMinMax() const {
    return {{bottomLeftGridPos.x, bottomRightGridPos.y}, {upperRightGridPos.x, topLeftGridPos.y}};
  }
};

}  // namespace HotFix_Project

namespace Code::Map {

using ::HotFix_Project::GridRange;
using ::HotFix_Project::VisionGridPos;

// The scene's camera keeps bounds of its own; all else is the same.
struct MapConfig : ::HotFix_Project::MapConfig {
  static inline Engine::GlobalValue<Engine::Vector3> sceneMinPos{{0, 0, 0}}, sceneMaxPos{{0, 0, 0}};
};

}  // namespace Code::Map

namespace HotFix_Project::VQD {

// How far the player's island reaches, in tiles around his city. A server's map opens on as much.
struct SPlayerData {
  static constexpr int32_t rangeSizeMax = 32;                  // rings of lands, and two
  static constexpr Engine::Vector2Int mapRangeOffset{15, 15};  // that the camera may look beyond the island
  static constexpr Engine::Vector2Int mapRangeMin{30, 25};
  static constexpr Engine::Vector2Int mapRangeMax{30, 25};  // this row and column are outside
};

}  // namespace HotFix_Project::VQD
