// The map's measures, and ways over its tiles.
#include "engine/scene/Object.h"
#include "map/grid/MapGrid.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

using Engine::Vector2Int;

// Checks the coordinate conversions of MapUtils against worked values, and then the path search of
// MapGrid. Scene tiles run from 0 to 1499 on both axes, a tile is two world units wide, and a tile
// outside has the index -1. The path tests generate a part of the map around a tile, block tiles
// by index and read the way that FindPath leaves in grid.path.
TEST(MapGridMeasures, TurnTilesPlacesAndWorldsIntoOneAnother) {
  struct Case {
    Vector2Int result, expected;
  };
  // World tiles 4250 to 5749 become scene tiles 0 to 1499 by taking 4250 off. With one coordinate
  // outside, both get 750 added instead: 4249 becomes 4999, and 5000, which would be 750 inside,
  // becomes 5750. State ids count in hundreds around the middle, so (-51, 0) gives 49 * 100 + 50 =
  // 4950. A field id keeps its second number in the low 16 bits: 3 * 65536 + 7 = 196615.
  const Case cases[] = {
      {MapUtils::GetGridFromIndex(MapUtils::GetIndexFromGrid(1499, 3)), {1499, 3}},
      {MapUtils::GetGridFromIndex(-1), {-1, -1}},
      {MapUtils::WorldPosToGridPos(7, 9), {3, 4}},
      {MapUtils::WorldPosToGridPos(-0.5f, -1.5f), {0, -1}},
      {MapUtils::WorldGridPosToSceneGridPos(4250, 5749), {0, 1499}},
      {MapUtils::WorldGridPosToSceneGridPos(4249, 5000), {4999, 5750}},  // both from the middle
      {MapUtils::WorldGridPosToSceneGridPos(0, 0), {750, 750}},
      {MapUtils::GetrCityCenteGridPos(123, 456), {124, 454}},
      {MapUtils::GetrCityCenteGridPos(120, 450), {124, 454}},
      {{MapUtils::GetStateIdByScenePos(750, 750), MapUtils::GetStateIdByWorldPos(-51, 0)}, {5050, 4950}},
      {{MapUtils::GetStateIdByWorldPos(50, 0), MapUtils::GetStateIdByWorldPos(0, 50)}, {5150, 5051}},
      {{MapUtils::GetFieldId(3, 7), MapUtils::GetFieldId(0, -1)}, {196615, 65535}},
  };
  for (const Case& c : cases) EXPECT_EQ(c.result, c.expected) << &c - cases;
  for (Vector2Int outside : {Vector2Int(-1, 0), Vector2Int(0, -1), Vector2Int(1500, 0), Vector2Int(0, 1500)})
    EXPECT_EQ(MapUtils::GetIndexFromGrid(outside), -1);
  // With true the place is the middle of the tile: 3 * 2 + 1 = 7 and 4 * 2 + 1 = 9.
  EXPECT_EQ(MapUtils::GridPosToWorldPos(3, 4, true), Engine::Vector3(7, 0, 9));
}

// Servers name tiles, too.
TEST(MapGridMeasures, KeepWhatLiesBeyondAllNumbersFarOutside) {
  // At both ends of the range a plain sum or doubling would overflow, which is undefined for
  // signed numbers and could turn far right into far left.
  for (int32_t far : {INT32_MIN, INT32_MAX}) {
    SCOPED_TRACE(far);
    // Halved before std::abs, because the positive counterpart of INT32_MIN does not fit into 32
    // bits.
    auto isThere = [far](Vector2Int cell) { return (cell.x < 0) == (far < 0) && std::abs(cell.x / 2) > 1e8; };
    EXPECT_TRUE(isThere(MapUtils::WorldGridPosToSceneGridPos(far, far)));
    EXPECT_TRUE(isThere(MapUtils::SceneGridPosToWorldGridPos(far, far)));
    EXPECT_TRUE(isThere(MapUtils::GetrCityCenteGridPos(far, far)));
    EXPECT_TRUE(isThere(MapUtils::GetCityMinMaxByCenter({far, far}).max));
    const Engine::Vector3 place = MapUtils::GridPosToWorldPos(far, far, true);
    EXPECT_EQ(place.x < 0, far < 0);
    EXPECT_TRUE(isThere(MapUtils::WorldPosToGridPos(place)));
    EXPECT_EQ(MapUtils::GetStateIdByWorldPos(far, far) < 0, far < 0);
    EXPECT_NEAR(MapUtils::GetAngleBetweenTwoLand({0, 0}, {far, 0}), far < 0 ? 270 : 90, 0.001);
    EXPECT_NEAR(MapUtils::GetAngleBetweenTwoLand({far, 0}, {0, 0}), far < 0 ? 90 : 270, 0.001);
  }
}

TEST(MapGridMeasures, SeeWhereSegmentsAndRectanglesMeet) {
  EXPECT_TRUE(MapUtils::SegmentIntersection({0, 0}, {2, 2}, {0, 2}, {2, 0}));
  EXPECT_TRUE(MapUtils::SegmentIntersection({0, 0}, {1, 0}, {1, 0}, {2, 0})) << "at an end";
  EXPECT_FALSE(MapUtils::SegmentIntersection({0, 0}, {1, 0}, {2, 0}, {3, 0}));
  // The segment crosses no edge here, so a test of the edges alone would miss it.
  EXPECT_TRUE(MapUtils::IsRectIntersectionSeg({0, 0}, {4, 4}, {1, 1}, {2, 2})) << "all inside";
  EXPECT_TRUE(MapUtils::IsRectIntersectionSeg({0, 0}, {4, 4}, {2, 2}, {2, 9}));
  EXPECT_FALSE(MapUtils::IsRectIntersectionSeg({0, 0}, {4, 4}, {5, 0}, {5, 9}));
  EXPECT_FALSE(MapUtils::TestIntersectBetween({0, 0, 1, 1}, {1, 0, 1, 1})) << "an edge is not enough";
  EXPECT_NEAR(MapUtils::GetAngleBetweenTwoLand({0, 0}, {-5, 0}), 270, 0.001);
}

class MapPaths : public testing::Test {
 protected:
  ~MapPaths() override { Engine::ResetGlobals(); }

  // The way leaves out the start and includes the end. It is empty when both are the same tile or
  // nothing leads there.
  std::vector<Vector2Int> Find(Vector2Int start, Vector2Int end) {
    grid.FindPath(start, end);
    std::vector<Vector2Int> cells;
    for (const Node* node : grid.path) cells.push_back(node->pos);
    return cells;
  }
  void Block(int32_t x, int32_t z) { grid.UpdateNodeState(MapUtils::GetIndexFromGrid(x, z), true); }

  MapGrid& grid = Engine::Object::Create("Camera").Add<MapGrid>();
};

TEST_F(MapPaths, GoStraightAndByTheSidesOnlyWhenTold) {
  using Cells = std::vector<Vector2Int>;
  grid.GenerateMap(594, 594);
  EXPECT_EQ(Find({594, 594}, {596, 596}), (Cells{{594, 595}, {594, 596}, {595, 596}, {596, 596}}));
  grid.estimateType = EstimateType::Diagonal;
  // Five tiles along x and two along z: the two are covered by diagonal steps, so the way has five
  // tiles and not seven.
  EXPECT_EQ(Find({594, 594}, {599, 596}),
            (Cells{{595, 595}, {596, 596}, {597, 596}, {598, 596}, {599, 596}}));
  EXPECT_EQ(Find({594, 594}, {594, 594}), Cells());
}

TEST_F(MapPaths, LeadAroundWhatIsBlockedAndAreEmptyWhereThereIsNone) {
  grid.estimateType = EstimateType::Diagonal;
  grid.GenerateMap(594, 594);
  // A wall with one gap at its end.
  for (int32_t z = 580; z < 609; z++) Block(597, z);
  auto way = Find({594, 594}, {600, 594});
  ASSERT_FALSE(way.empty());
  EXPECT_EQ(way.back(), Vector2Int(600, 594));
  EXPECT_NE(std::find(way.begin(), way.end(), Vector2Int(597, 609)), way.end());
  // A diagonal step is 1.414 long and a leap over a tile at least 2, so 1.5 lets just neighbours
  // pass.
  for (size_t i = 1; i < way.size(); i++) EXPECT_LE(glm::length(Engine::Vector2(way[i] - way[i - 1])), 1.5f);

  // The wall now stands from 580 to 609, and as no way is left, the generated part has no free
  // tile of this column beyond it.
  Block(597, 609);
  EXPECT_TRUE(Find({594, 594}, {600, 594}).empty());
  EXPECT_TRUE(Find({594, 594}, {597, 594}).empty()) << "into the wall";
  // Searches from other starts leave nothing behind.
  EXPECT_EQ(Find({600, 594}, {601, 594}).size(), 1u);
  // The same two tiles the other way round: costs or parents kept from the search before could
  // spoil this one.
  EXPECT_EQ(Find({601, 594}, {600, 594}).size(), 1u);

  Engine::LogCapture log;
  // Tile 700 is outside the generated part, which gives an empty way and a log entry rather than a
  // failure.
  EXPECT_TRUE(Find({594, 594}, {700, 594}).empty());
  EXPECT_TRUE(log.Contains("not find index="));
}

TEST_F(MapPaths, EndAtTheEdgeOfTheMap) {
  grid.GenerateMap(1499, 0);
  EXPECT_EQ(Find({1499, 0}, {1497, 0}).size(), 2u);
  // A step past the corner on either axis must give null and not some other tile that shares a
  // computed index.
  EXPECT_EQ(grid.Find({1500, 0}), nullptr);
  EXPECT_EQ(grid.Find({1499, -1}), nullptr);
}

}  // namespace HotFix_Project
