/*
 * Turns tiles, places in the scene, the server's world, states and city blocks into one another,
 * and answers questions of plane geometry and of neighbours. Nothing is kept between calls: the
 * conversions rest on MapConfig, and the two counts read GameData, whose MapSceneData must be set
 * by then. The segment tests all go through Dcmp, so its tolerance decides what counts as
 * touching.
 */
#include "map/grid/MapUtils.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "map/data/MapSceneGameData.h"
#include "model/GameData.h"

namespace HotFix_Project {

using Engine::Rect;
using Engine::Vector2;
using Engine::Vector2Int;

namespace {

// Others name tiles, too: one beyond all numbers stays far outside.
Vector2Int Moved(int32_t x, int32_t y, Vector2Int way) {
  // The sum is made in double, so it can't overflow before it is cut to the range: 2147483647 + 10
  // stays 2147483647.
  return {Engine::SaturateToInt32(static_cast<double>(x) + way.x),
          Engine::SaturateToInt32(static_cast<double>(y) + way.y)};
}
Vector2Int Half() { return {MapConfig::MAP_HALF_ROWS(), MapConfig::MAP_HALF_COLS()}; }

}  // namespace

bool MapUtils::IsOutSideMap(int32_t gridX, int32_t gridZ) {
  const Vector2Int &min = MapConfig::sceneMinGridPos, &max = MapConfig::sceneMaxGridPos;
  return gridX < min.x || gridZ < min.y || gridX > max.x || gridZ > max.y;
}

Vector2Int MapUtils::WorldPosToGridPos(float x, float z) {
  auto toCell = [](float place) { return Engine::SaturateToInt32(std::floor(place)) / MapConfig::tileSize; };
  return {toCell(x), toCell(z)};
}

Vector2Int MapUtils::WorldGridPosToSceneGridPos(int32_t worldRow, int32_t worldCol) {
  // One small number is enough to have both taken as counted from the middle. Otherwise the
  // world's half is taken off too, so the world's middle falls on the scene's.
  if (worldRow < minWorldGridPos || worldCol < minWorldGridPos) return Moved(worldRow, worldCol, Half());
  return Moved(worldRow, worldCol,
               Half() - Vector2Int(MapConfig::MAP_WORLD_HALF_ROWS, MapConfig::MAP_WORLD_HALF_COLS));
}

Vector2Int MapUtils::SceneGridPosToWorldGridPos(int32_t sceneRow, int32_t sceneCol) {
  return Moved(sceneRow, sceneCol, -Half());
}

int32_t MapUtils::GetStateIdByWorldPos(int32_t worldX, int32_t worldY) {
  constexpr int32_t side = MapConfig::BOX_RANGE_STATE;
  // Half a side is added so that the middle state lies around 0. With a side of 11, cells -5 to 5
  // give 0 and -6 gives -1, which a cut towards zero would miss.
  auto boxes = [](int32_t cell) { return std::floor((static_cast<double>(cell) + side / 2) / side); };
  return Engine::SaturateToInt32(MapConfig::CENTER_STATE_ID + boxes(worldX) * side + boxes(worldY));
}

int32_t MapUtils::GetStateIdByScenePos(int32_t sceneX, int32_t sceneY) {
  Vector2Int cell = SceneGridPosToWorldGridPos(sceneX, sceneY);
  return GetStateIdByWorldPos(cell.x, cell.y);
}

GridRange MapUtils::GetCityLandRange(int32_t x, int32_t y) {
  // For tiles from 0 up this is the block's first tile: with blocks of 10, 27 gives 27 - 7 = 20.
  Vector2Int min(x - x % MapConfig::cityRangeMax, y - y % MapConfig::cityRangeMax);
  return {min, Moved(min.x, min.y, Vector2Int(MapConfig::cityRangeMaxIndex))};
}

Vector2Int MapUtils::GetrCityCenteGridPos(int32_t gridX, int32_t gridZ) {
  return GetCityLandRange(gridX, gridZ).max - MapConfig::cityCenterOffset;
}

GridRange MapUtils::GetCityMinMaxByCenter(Vector2Int center) {
  Vector2Int max = Moved(center.x, center.y, Vector2Int(MapConfig::cityCenterOffset));
  return {Moved(max.x, max.y, -Vector2Int(MapConfig::cityRangeMaxIndex)), max};
}

bool MapUtils::IsGridInBroadcastArea(int32_t gridX, int32_t gridY, int32_t curFieldX, int32_t curFieldY,
                                     int32_t fieldRows, int32_t fieldCols) {
  // Reaches two fields to each side, 5 by 5 in all. With 10 rows to a field, row 47 is in field 4,
  // which field 2 still reaches; row 50 is not. The field sizes must not be 0.
  return std::abs(gridX / fieldRows - curFieldX) < 3 && std::abs(gridY / fieldCols - curFieldY) < 3;
}

std::string MapUtils::GetFormatStrByPos(int32_t x, int32_t z, bool withLine) {
  return Engine::Format(withLine ? "[u] X {0}  Y {1} [/u]" : "X {0}  Y {1}", {x, z});
}

int32_t MapUtils::Dcmp(float x) {
  constexpr float eps = 0.00001f;
  if (std::abs(x) < eps) return 0;
  return x < 0 ? -1 : 1;
}

bool MapUtils::InSegment(Vector2 point, Vector2 a, Vector2 b) {
  // The cross product is 0 on the line through a and b; the dot product is negative between them
  // and 0 at an end. For (1, 0) between (0, 0) and (3, 0) it is -2.
  return Dcmp(Cross(a - point, b - point)) == 0 && Dcmp(Dot(a - point, b - point)) < 1;
}

bool MapUtils::SegmentIntersection(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2) {
  // On which side of one segment the ends of the other one lie.
  int32_t side1 = Dcmp(Cross(a2 - a1, b1 - a1)), side2 = Dcmp(Cross(a2 - a1, b2 - a1));
  int32_t side3 = Dcmp(Cross(b2 - b1, a1 - b1)), side4 = Dcmp(Cross(b2 - b1, a2 - b1));
  // Opposite signs in both tests mean a true crossing. Touching ends and segments on one line give
  // 0 and are left to InSegment.
  if (side1 * side2 < 0 && side3 * side4 < 0) return true;
  return InSegment(b1, a1, a2) || InSegment(b2, a1, a2) || InSegment(a1, b1, b2) || InSegment(a2, b1, b2);
}

bool MapUtils::IsRectIntersectionSeg(Vector2 min, Vector2 max, Vector2 start, Vector2 end) {
  Vector2 low = glm::min(start, end), high = glm::max(start, end);
  // A segment wholly inside crosses no edge, so it is caught here before the four sides are tried.
  if (min.x <= low.x && max.x >= high.x && min.y <= low.y && max.y >= high.y) return true;
  Vector2 corners[] = {min, {max.x, min.y}, max, {min.x, max.y}};
  for (int32_t i = 0; i < 4; i++)
    if (SegmentIntersection(start, end, corners[i], corners[(i + 1) % 4])) return true;
  return false;
}

bool MapUtils::TestIntersectBetween(const Rect& a, const Rect& b) {
  return a.x < b.Right() && a.Right() > b.x && a.y < b.Top() && a.Top() > b.y;
}

float MapUtils::GetWorldPosDis(float x1, float y1, float x2, float y2) {
  return std::hypot(x1 - x2, y1 - y2);
}

double MapUtils::GetAngleBetweenTwoLand(Vector2Int source, Vector2Int target) {
  Vector2 way = Vector2(target) - Vector2(source);
  // x goes first, so 0 is +y: a way of (1, 0) gives 90, and (-1, 0) gives -90, turned into 270.
  double angle = std::atan2(way.x, way.y) * (180 / M_PI);
  return angle < 0 ? angle + 360 : angle;
}

int32_t MapUtils::GetSelfAndAllianceTileCount(int32_t x, int32_t y) {
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  int32_t count = 0;
  scene.GetSelfAllTileData(x, y, [&](int32_t index, MapLandNodeData* neighbour, MapLandNodeData*) {
    if (neighbour && !scene.IsInMapBlock(index)) {
      MapNodeRelation relation = neighbour->Relation();
      count += relation == MapNodeRelation::FRIEND || relation == MapNodeRelation::SELF;
    }
    return false;
  });
  return count;
}

int32_t MapUtils::GetDespoilLandConnnectCount(MapLandNodeData* targetLand) {
  if (!targetLand) return 0;
  const MapSceneGameData& scene = *GameData::Instance().MapSceneData;
  auto allianceOf = [](const MapLandNodeData& land) {
    const MapCityData* city = land.CityData();
    return city ? city->AllianceId() : std::string();
  };
  std::string alliance = allianceOf(*targetLand);
  int32_t count = 0;
  scene.GetSelfAllTileData(
      targetLand->x, targetLand->y, [&](int32_t index, MapLandNodeData* neighbour, MapLandNodeData*) {
        if (index < 0 || scene.IsInMapBlock(index)) return false;
        // A neighbour without a record counts as not held. Lands without an alliance all have the
        // empty name, which must not make them allies.
        bool isOnItsSide = neighbour && (neighbour->OwnerId() == targetLand->OwnerId() ||
                                         (!alliance.empty() && allianceOf(*neighbour) == alliance));
        count += !isOnItsSide;
        return false;
      });
  return count;
}

}  // namespace HotFix_Project
