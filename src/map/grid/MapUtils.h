// Ways between a tile, its index, its place in the scene, the server's world, a state and a city's block; and
// some plane geometry. Places lie on the ground, y = 0. All divisions cut towards zero.
#pragma once

#include <string>

#include "map/grid/MapConfig.h"

namespace HotFix_Project {

class MapLandNodeData;

struct MapUtils {
  static constexpr int32_t minWorldGridPos =
      4250;  // the first tile of the server's world that the scene shows

  // Tiles and indices

  static int32_t GetIndexFromGrid(int32_t x, int32_t z) {
    bool isInside = x >= 0 && z >= 0 && x < MapConfig::MAP_ROWS && z < MapConfig::MAP_COLS;
    return isInside ? x * MapConfig::MAP_COLS + z : -1;
  }
  static int32_t GetIndexFromGrid(Engine::Vector2Int cell) { return GetIndexFromGrid(cell.x, cell.y); }
  static Engine::Vector2Int GetGridFromIndex(int32_t index) {  // (-1, -1) for -1
    if (index < 0) return {-1, -1};
    return {index / MapConfig::MAP_COLS, index % MapConfig::MAP_COLS};
  }
  // Beyond where the player may go.
  static bool IsOutSideMap(int32_t gridX, int32_t gridZ);

  // Tiles and places

  static Engine::Vector3 OffsetOne(Engine::Vector3 corner) {
    return corner + Engine::Vector3(MapConfig::tileOffset, 0, MapConfig::tileOffset);
  }
  static Engine::Vector3 GridPosToWorldPos(int32_t row, int32_t col, bool isCenter = false) {
    Engine::Vector3 corner = static_cast<float>(MapConfig::tileSize) * Engine::Vector3(row, 0, col);
    return isCenter ? OffsetOne(corner) : corner;
  }
  static Engine::Vector2Int WorldPosToGridPos(float x, float z);
  static Engine::Vector2Int WorldPosToGridPos(Engine::Vector3 place) {
    return WorldPosToGridPos(place.x, place.z);
  }
  // Where a camera stands that looks at the tile's middle from this far.
  static Engine::Vector3 GridPosToCameraWorldPos(int32_t row, int32_t col, Engine::Vector3 forward,
                                                 float visionDistacne) {
    return OffsetOne(GridPosToWorldPos(row, col) - forward * visionDistacne);
  }

  // The server's world. Numbers too small for the scene's part of it are taken as counted from the middle.

  static Engine::Vector2Int WorldGridPosToSceneGridPos(int32_t worldRow, int32_t worldCol);
  static Engine::Vector2Int SceneGridPosToWorldGridPos(int32_t sceneRow,
                                                       int32_t sceneCol);  // from the middle
  static int32_t GetStateIdByWorldPos(int32_t worldX, int32_t worldY);     // counted from the middle
  static int32_t GetStateIdByScenePos(int32_t sceneX, int32_t sceneY);

  // A city's block, and its middle tile

  static GridRange GetCityLandRange(int32_t x, int32_t y);
  static Engine::Vector2Int GetrCityCenteGridPos(int32_t gridX, int32_t gridZ);
  static GridRange GetCityMinMaxByCenter(Engine::Vector2Int center);

  // Vision fields

  static int32_t GetFieldId(int32_t fieldRow, int32_t fieldCol) {
    return static_cast<int32_t>(static_cast<uint32_t>(fieldRow) << 16 | (fieldCol & 0xFFFF));
  }
  static bool IsGridInBroadcastArea(int32_t gridX, int32_t gridY, int32_t curFieldX, int32_t curFieldY,
                                    int32_t fieldRows, int32_t fieldCols);

  // "X 12  Y 34", underlined as a link on request.
  static std::string GetFormatStrByPos(int32_t x, int32_t z, bool withLine = false);

  // Plane geometry, to a hundred-thousandth

  static int32_t Dcmp(float x);  // its sign
  static float Cross(Engine::Vector2 a, Engine::Vector2 b) { return a.x * b.y - a.y * b.x; }
  static float Dot(Engine::Vector2 a, Engine::Vector2 b) { return a.x * b.x + a.y * b.y; }
  static bool InSegment(Engine::Vector2 point, Engine::Vector2 a,
                        Engine::Vector2 b);  // its ends belong to it
  static bool SegmentIntersection(Engine::Vector2 a1, Engine::Vector2 a2, Engine::Vector2 b1,
                                  Engine::Vector2 b2);
  static bool IsRectIntersectionSeg(Engine::Vector2 min, Engine::Vector2 max, Engine::Vector2 start,
                                    Engine::Vector2 end);
  static bool TestIntersectBetween(const Engine::Rect& a, const Engine::Rect& b);  // edges alone don't count
  static float GetWorldPosDis(float x1, float y1, float x2, float y2);
  // In degrees, from +y towards +x.
  static double GetAngleBetweenTwoLand(Engine::Vector2Int source, Engine::Vector2Int target);

  // The map's records

  // Neighbours of the tile that the player or the alliance holds: without one, a land can't be attacked.
  static int32_t GetSelfAndAllianceTileCount(int32_t x, int32_t y);
  // Neighbours of the land that its owner's side doesn't hold.
  static int32_t GetDespoilLandConnnectCount(MapLandNodeData* targetLand);
  static void MoveToSelfCity();
};

}  // namespace HotFix_Project

namespace Code::Map {
using ::HotFix_Project::MapUtils;
}
