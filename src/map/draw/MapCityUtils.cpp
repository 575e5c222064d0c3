/*
 * Computes where a city's buildings stand and answers which lands may be attacked. The rings all
 * come from Ring, which turns step numbers into tiles with OnRing; CreateBuildingByRound pairs
 * such tiles with lists of models and leaves the placing to its callback. RenderBuilding makes the
 * object for one model. The questions about attacks and neighbours read the scene's present state,
 * and CheckCityIsLandDespoil may change a city in it.
 */
#include "map/draw/MapCityUtils.h"

#include "Code/Framework/log/Debug.h"
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/data/MapManager.h"
#include "map/data/MapSceneGameData.h"
#include "map/draw/MapDayNightController.h"
#include "map/draw/MapResController.h"
#include "map/grid/MapUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Where somebody stands after so many steps on the ring of this radius, clockwise from its left lower corner.
Vector2Int OnRing(int32_t radius, int32_t step) {
  // Each side has 2 * radius steps and leaves its last corner to the next side, so a turn takes 8
  // * radius. With radius 1 the steps 0 to 7 give (-1,-1), (-1,0), (-1,1), (0,1), (1,1), (1,0),
  // (1,-1), (0,-1). The radius must not be 0, as the step is divided by the side.
  int32_t side = 2 * radius, along = step % side;
  switch (step / side % 4) {
    case 0:
      return {-radius, -radius + along};
    case 1:
      return {-radius + along, radius};
    case 2:
      return {radius, radius - along};
    default:
      return {radius - along, -radius};
  }
}

// The whole ring, beginning so many steps before the corner.
std::vector<Vector2Int> Ring(int32_t x, int32_t y, int32_t radius, int32_t before) {
  constexpr int32_t farOutside = 1'000'000;  // a city that a server tells of may stand anywhere
  // Without the limits, adding a ring's offset to a place near the end of the integer range would
  // overflow.
  x = std::clamp(x, -farOutside, farOutside);
  y = std::clamp(y, -farOutside, farOutside);
  std::vector<Vector2Int> cells;
  // The added full turn keeps the step from becoming negative, where division and remainder would
  // choose a wrong side. With radius 1 and before 1 the first step is 0 - 1 + 8 = 7, the tile
  // (0,-1). A radius of 0 or less gives an empty list and never reaches OnRing.
  for (int32_t i = 0; i < 8 * radius; i++)
    cells.push_back(Vector2Int(x, y) + OnRing(radius, i - before + 8 * radius));
  return cells;
}

}  // namespace

MapCityUtils::CityModel MapCityUtils::GetCityModel(int32_t cityX, int32_t cityY, int32_t cityLv) {
  // Two levels share a scale, and side is the greatest odd number whose square fits into it. Level
  // 7 gives scale 4, root 2 and side 1, so 4 - 1 = 3 buildings stand outside; level 17 gives scale
  // 9 and side 3, which leaves none.
  auto scale = static_cast<int32_t>(std::floor((cityLv + 1.0) * 0.5));
  auto root = static_cast<int32_t>(std::sqrt(std::max(scale, 0)));
  int32_t side = root % 2 ? root : root - 1;
  // Blocks are ten tiles wide. Rounding down puts -5 into block -1, where integer division would
  // give 0. A city at (25, 34) has look (2 + 3) % 10 = 5, and so the id 106 at level 7.
  auto block = [](int32_t place) { return static_cast<int32_t>(std::floor(place / 10.0)); };
  int32_t look = (block(cityX) + block(cityY)) % 10;
  return {side * 100 + look + 1, scale - side * side};
}

std::vector<Vector2Int> MapCityUtils::GetRoundRangeOffset(int32_t x, int32_t y, int32_t size, int32_t offset,
                                                          bool isProcess) {
  int32_t radius = size - offset;
  if (radius == 0) return {{x, y}};
  // With radius 2 the ring begins one step before the corner: step 15 is (-1,-2). With radius 1
  // that is the corner itself.
  return Ring(x, y, radius, isProcess ? std::max(radius - 1, 0) : 0);
}

std::vector<Vector2Int> MapCityUtils::GetRoundRangeOffset1(int32_t x, int32_t y, int32_t size,
                                                           int32_t offset) {
  int32_t radius = size - offset;
  // Going back by the whole radius begins right below the middle: for radius 2, step 14 is (0,-2).
  // Unlike the function above, radius 0 gives no tile here.
  return Ring(x, y, radius, std::max(radius, 0));
}

std::vector<Vector2Int> MapCityUtils::GetFirstRound(int32_t x, int32_t y) { return Ring(x, y, 1, 1); }

void MapCityUtils::CreateBuildingByRound(int32_t cityX, int32_t cityY, int32_t min, int32_t max, int32_t size,
                                         const std::vector<std::vector<int32_t>>& roundModelList,
                                         int32_t cityBuildingOutCount, const PlaceBuilding& callBack) {
  const bool countsEdge = cityBuildingOutCount > 0;
  // The size grows by two and the round by one, so the radius, size - round, grows by one: size 3
  // in round 2 gives 1, then 5 in round 3 gives 2.
  for (int32_t round = min; round < max; round++, size += 2) {
    // The first list belongs to round 2. A smaller round wraps to a huge number and ends the whole
    // call, so min must be at least 2.
    auto number = static_cast<size_t>(round - 2);
    if (number >= roundModelList.size()) return;
    const std::vector<int32_t>& models = roundModelList[number];
    const bool isEdge = countsEdge && number + 1 == roundModelList.size();
    std::vector<Vector2Int> cells = GetRoundRangeOffset(cityX, cityY, size, round, true);
    for (size_t i = 0; i < std::min(cells.size(), models.size()); i++) {
      if (models[i] == emptyCell) continue;
      callBack(models[i], cells[i].x, cells[i].y);
      // Just the last list is limited by the count, and empty cells, passed over above, do not use
      // it up. A count of 0 or less at the start means no limit.
      if (isEdge && --cityBuildingOutCount <= 0) break;
    }
  }
}

Object* MapCityUtils::RenderBuilding(int32_t modelId, int32_t gridX, int32_t gridY,
                                     MapCityResType cityResType, std::string& tileResPath) {
  // Cleared at once, so that the caller does not find an earlier path when the model is unknown.
  tileResPath.clear();
  const Game::Meta::MetaModel* model = Game::Meta::MetaModel::Get(modelId);
  if (!model) {
    Debug::LogError("MapSceneCityBuildingRender RenderBuilding not find MetaModel by id={0}", modelId);
    return nullptr;
  }
  Object* building = MapResController::GetCityResById(model->str, tileResPath);
  if (!building) return nullptr;
  building->SetParent(&MapResController::CityContainer(), false);
  building->SetLocalPosition(MapUtils::GridPosToWorldPos(gridX, gridY, true));
  building->SetActive(true);
  if (auto* night = MapManager::Exists() ? MapManager::Instance().cityRenderDayNightCtrl : nullptr)
    night->TryAddRenderByType(building, cityResType);
  return building;
}

bool MapCityUtils::CanAttackLand(int32_t x, int32_t z) {
  for (const MapLandNodeData* land : Scene().GetAroundLandNodes(x, z))
    if (land->IsSelfOrFriend()) return true;
  return false;
}

// From beside its wall: the lands around its hall are its own.
bool MapCityUtils::CanAttackCity(const MapCityData* city) {
  if (!city) return false;
  return std::ranges::any_of(GetFirstRound(city->X, city->Y),
                             [](Vector2Int wall) { return CanAttackLand(wall.x, wall.y); });
}

bool MapCityUtils::CheckAttackLand(const MapFakeNodeData& node, int32_t index) {
  // The index is checked before the scene is asked for the tile's kind, so a negative one goes no
  // further.
  if (index < 0 || Scene().IsInMapBlock(index)) return false;
  return Scene().GetMapTileResType(index) == MapConfig::MAP_TILE_RES_TYPE_LAND &&
         MapUtils::GetSelfAndAllianceTileCount(node.TilePosX(), node.TilePosZ()) > 0;
}

// Gives the first digit of the level's value: 4502 becomes 450, 45 and then 4. Levels outside 1 to
// 7 and negative values give 0.
int32_t MapCityUtils::GetStateKeyId(int32_t cityLv, const Game::Meta::MetaInitialState* stateMeta) {
  if (!stateMeta || cityLv < 1 || cityLv > 7) return 0;
  const int32_t levels[] = {stateMeta->level1, stateMeta->level2, stateMeta->level3, stateMeta->level4,
                            stateMeta->level5, stateMeta->level6, stateMeta->level7};
  int32_t value = levels[cityLv - 1];
  if (value < 0) return 0;
  while (value >= 10) value /= 10;
  return value;
}

void MapCityUtils::CheckCityIsLandDespoil(MapLandNodeData* land) {
  if (!land) return;
  Vector2Int center = MapUtils::GetrCityCenteGridPos(land->TilePosX(), land->TilePosZ());
  MapCityData* city = Scene().GetCityData(center.x, center.y);
  if (city && city->OwnerType == 0 && land->OwnerId() != city->OwnerId) city->UpdateLandDespoil(true);
}

// Lands are joined by relation and not by owner, so the lands of two friends count as one area
// with no border between them. Where the scene has no land data the neighbour counts as foreign.
LandNeighbours MapCityUtils::GetLandDirByRelation(const MapLandNodeData& land) {
  LandNeighbours neighbours;
  for (const auto& [direction, step] : LandNeighbours::ways) {
    const MapLandNodeData* neighbour =
        Scene().GetMapLandTileDataByPos(land.TilePosX() + step.x, land.TilePosZ() + step.y);
    neighbours.Set(direction, neighbour && neighbour->Relation() == land.Relation());
  }
  return neighbours;
}

}  // namespace HotFix_Project
