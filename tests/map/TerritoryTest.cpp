// Whose a land is, as the ground shows it, and the rules by which cities grow and lands may be attacked.
#include "engine/scene/Object.h"
#include "map/data/MapCityData.h"
#include "map/draw/LandBlock.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapResTypeCom.h"
#include "map/draw/MapSceneLandController.h"
#include "tests/map/ShownScene.h"

namespace HotFix_Project {

using Engine::Vector2Int;

namespace {

// The pieces of a land's corners: o nothing, i an outer corner, c an inner one, - level, | upright.
std::string Corners(const LandDirectionColor& color) {
  // One letter is added for each corner, in the order left upper, right upper, left lower, right
  // lower. The types are numbered from 1, hence type - 1. A mask that is none of the known colours
  // adds nothing, and the text comes out shorter than four letters.
  std::string text;
  for (Engine::Vector4 mask : {color.leftUp, color.rightUp, color.leftButtom, color.rightButtom})
    for (int32_t type = BlockDirRenderType::None; type <= BlockDirRenderType::Portrait; type++)
      if (mask == GenerateBlockTool::TryGetColor(type)) text += "oic-|"[type - 1];
  return text;
}

}  // namespace

TEST(TerritoryCorners, FollowTheNeighboursOfTheSameSide) {
  using Dir = LandDirection;
  constexpr int32_t all[] = {Dir::Up,     Dir::Down,     Dir::Left,    Dir::Right,
                             Dir::LeftUp, Dir::LeftDown, Dir::RightUp, Dir::RightDown};
  struct Case {
    std::vector<int32_t> same;
    const char* corners;  // left upper, right upper, left lower, right lower
  };
  // A corner goes by the two sides that meet in it and the diagonal between them. With Up and
  // Left, the left upper corner has both sides but no diagonal and gives c; the right upper has
  // just Up and gives |, the left lower just Left and gives -, the right lower nothing and gives
  // i. A diagonal counts only when both of its sides are there, so two diagonals alone change
  // nothing.
  const Case cases[] = {{{}, "iiii"},
                        {{std::begin(all), std::end(all)}, "oooo"},
                        {{Dir::Up}, "||ii"},
                        {{Dir::Up, Dir::Left}, "c|-i"},
                        {{Dir::Up, Dir::Left, Dir::LeftUp}, "o|-i"},
                        {{Dir::LeftUp, Dir::RightDown}, "iiii"},
                        {{Dir::Left, Dir::Right}, "----"}};
  for (const Case& given : cases) {
    LandNeighbours neighbours;
    for (int32_t direction : given.same) neighbours.Set(direction, true);
    EXPECT_EQ(Corners(GenerateBlockTool::GetColor(neighbours)), given.corners);
  }
}

TEST(CityShape, GoesByLevelAndPlace) {
  struct Case {
    int32_t x, y, level, model, outside;
  };
  // The last case is the largest level a message can carry. The model stops at 32767 * 100 + 1 =
  // 3276701 and does not overflow.
  for (Case c :
       {Case{0, 0, 1, 101, 0}, Case{0, 0, 2, 101, 0}, Case{125, 348, 7, 107, 3}, Case{1499, 1499, 9, 109, 4},
        Case{0, 0, 17, 301, 0}, Case{0, 0, 19, 301, 1}, Case{0, 0, INT32_MAX, 3276701, 65535}}) {
    MapCityUtils::CityModel model = MapCityUtils::GetCityModel(c.x, c.y, c.level);
    EXPECT_EQ(model.id, c.model);
    EXPECT_EQ(model.buildingCount, c.outside);
  }
}

TEST(CityShape, RingsGoClockwiseFromBelow) {
  // The first three and the last two cells are enough to show where a ring starts, which way it
  // turns and where it closes.
  auto ends = [](const std::vector<Vector2Int>& ring) {
    return std::vector{ring[0], ring[1], ring[2], ring[ring.size() - 2], ring.back()};
  };
  // Here 5 is the side of the ring and 3 its number counted from the middle cell, (5 + 1) / 2. The
  // ring has 4 * (5 - 1) = 16 cells, just as side 61 with number 31 gives 240 further down.
  const std::vector<Vector2Int> second = MapCityUtils::GetRoundRangeOffset(0, 0, 5, 3, true);
  EXPECT_EQ(second.size(), 16u);
  EXPECT_EQ(ends(second), (std::vector<Vector2Int>{{-1, -2}, {-2, -2}, {-2, -1}, {1, -2}, {0, -2}}));
  // This is the same ring begun one cell earlier, straight below the middle, where the other form
  // ends.
  EXPECT_EQ(ends(MapCityUtils::GetRoundRangeOffset1(0, 0, 5, 3)),
            (std::vector<Vector2Int>{{0, -2}, {-1, -2}, {-2, -2}, {2, -2}, {1, -2}}));
  EXPECT_EQ(MapCityUtils::GetFirstRound(0, 0),
            (std::vector<Vector2Int>{{0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}}));
  EXPECT_EQ(MapCityUtils::GetRoundRangeOffset1(0, 0, 61, 31).size(), 240u);
  // One step beyond the largest or smallest number must not wrap round to the other side of the
  // map.
  for (const Vector2Int& cell : MapCityUtils::GetFirstRound(INT32_MAX, INT32_MIN)) {
    EXPECT_GT(cell.x, 0) << "a server may tell of any place";
    EXPECT_LT(cell.y, 0);
  }
}

TEST(CityShape, LeavesEmptyCellsAndLimitsTheEdge) {
  std::string placed;
  auto place = [&](int32_t model, int32_t x, int32_t y) {
    placed += Engine::Format("{0}@{1},{2} ", {model, x, y});
  };
  // A model of 100 takes up its cell but places nothing: in the inner ring 7 and 8 stand at (-1,
  // -1) and (-1, 1) with (-1, 0) left free between them. The outer ring goes the same way and ends
  // after two pieces, so 3 and 4 are not placed.
  MapCityUtils::CreateBuildingByRound(0, 0, 2, 4, 3, {{7, 100, 8}, {1, 100, 2, 3, 4}}, 2, place);
  EXPECT_EQ(placed, "7@-1,-1 8@-1,1 1@-1,-2 2@-2,-1 ");
}

TEST(MapRegions, AreTheBoxOnTheGround) {
  {
    Engine::Object& lake = Engine::Object::Create("Lake");
    auto& box = lake.Add<Engine::BoxCollider>();
    // The region reaches 2 to each side in x and 3 in z; the height of 2 plays no part on the
    // ground.
    box.size = {4, 2, 6};
    auto& region = lake.Add<MapResTypeCom>();
    region.RefreshPloygon();
    EXPECT_EQ(region.ploygon, (std::vector<Engine::Vector2>{{2, 3}, {-2, 3}, {-2, -3}, {2, -3}}));
    EXPECT_FALSE(box.IsEnabled());
    struct Case {
      Engine::Vector2 point;
      bool isInside;
    };
    // The left and lower edges belong to the region, the right and upper ones do not, so a point
    // on the border between two touching regions falls into just one of them.
    for (Case c : {Case{{0, 0}, true}, Case{{-2, 0}, true}, Case{{2, 0}, false}, Case{{0, -3}, true},
                   Case{{0, 3}, false}, Case{{0, 7}, false}})
      EXPECT_EQ(region.Contains(c.point), c.isInside) << c.point.x << " " << c.point.y;
    // A quarter turn swaps the sides: around x = 100 the region now reaches 3 in x and 2 in z. So
    // 102.9 is still inside, while 2.1 is already outside.
    lake.SetAngles({0, 90, 0});
    lake.SetPosition({100, 0, 0});
    region.RefreshPloygon();
    EXPECT_TRUE(region.Contains({102.9f, 0}));
    EXPECT_FALSE(region.Contains({100, 2.1f}));
  }
  // There is no fixture here to clear up, and the lake lives in the global scene. The block above
  // ends first, so no reference to it is left.
  Engine::ResetGlobals();
}

class Territory : public ShownMapScene {
 protected:
  // The name of a block begins with the x of its tile, not with the id of the land: land "1" at
  // (10, 10) is asked for as "10". The underscore keeps a short number from matching a longer one.
  std::string CornersOf(const std::string& id) {
    Engine::Object* block = Engine::Object::FindInScene("CityContainer");
    for (Engine::Object* child : block->Children())
      if (child->name.starts_with(id + "_")) return Corners(child->GetBelow<LandBlock>(true)->borders);
    return "none";
  }
  MapSceneLandController lands;
};

TEST_F(Territory, GrowsTogetherAndFallsApart) {
  AddCity("home", 14, 14, player);
  AddCity("foe", 34, 14, 7);
  MapLandNodeData &left = *AddLand("1", 10, 10, player, "home"),
                  &right = *AddLand("2", 11, 10, player, "home");
  lands.Add(&left);
  // Adding the same land again, or none at all, must change nothing.
  lands.Add(&left);
  lands.Add(nullptr);
  EXPECT_EQ(lands.Count(), 1);
  // Only the left land is drawn so far, yet its right side is already open. The neighbours are
  // taken from the map's records, not from the blocks on show.
  EXPECT_EQ(CornersOf("10"), "i-i-");
  lands.Add(&right);
  EXPECT_EQ(CornersOf("11"), "-i-i");
  // It is taken from the player: the one beside it stands alone.
  right.UnbindFromCity();
  right.BindToCity(scene.GetCityDataById("foe"));
  lands.TryRefreshLand(&right);
  EXPECT_EQ(CornersOf("10"), "iiii");
  lands.Del("1");
  // Removing a land that is no longer shown is allowed.
  lands.Del("1");
  EXPECT_EQ(lands.Count(), 1);
}

TEST_F(Territory, IsDrawnAtOnceAndFollowsEachChange) {
  AddCity("home", 14, 14, player);
  // The lands fill a field 20 tiles wide and 15 deep.
  for (int32_t i = 0; i < 300; i++) lands.Add(AddLand(Engine::ToText(i), i % 20, i / 20, player, "home"));
  const Engine::Mesh* mesh = nullptr;
  // Collecting the draw items is what brings the mesh up to date. The version that comes back
  // shows whether it was built anew; 0 means that there is no such mesh.
  auto draw = [&] {
    mesh = nullptr;
    for (const Engine::DrawItem& item : Engine::CollectDrawItems()) {
      if (item.mesh->name != "Territory") continue;
      EXPECT_FALSE(mesh) << "one is enough";
      mesh = item.mesh;
    }
    return mesh ? mesh->Version() : 0;
  };
  const uint32_t before = draw();
  ASSERT_TRUE(mesh);
  const size_t corners = mesh->vertices.size();
  EXPECT_EQ(draw(), before) << "nothing has changed";
  auto* block = Engine::Object::FindInScene("CityContainer")->GetBelow<LandBlock>();
  // The colour is written straight to the field and nobody is told, so the change must be noticed
  // when the items are next collected.
  block->color = {1, 0, 0, 1};  // as its clip does it
  EXPECT_NE(draw(), before);
  EXPECT_TRUE(
      std::ranges::any_of(mesh->vertices, [&](auto& vertex) { return vertex.color == block->color; }));
  lands.Del("0");
  // The mesh still has the old corners until it is asked for again.
  draw();
  EXPECT_LT(mesh->vertices.size(), corners);
}

TEST_F(Territory, LeavesNothingBehindAfterManyLands) {
  AddCity("home", 14, 14, player);
  // The 500 numbers of a wave fill rows of 40 tiles, so no two of its lands ask for the same tile.
  // Ids differ from wave to wave, so anything kept under an old id would pile up.
  auto wave = [&](int32_t start) {
    for (int32_t i = start; i < start + 500; i++) {
      std::string id = Engine::ToText(i);
      lands.Add(AddLand(id, 10 + i % 40, 10 + i / 40 % 40, player, "home"));
    }
    for (int32_t i = start; i < start + 500; i++) {
      lands.Del(Engine::ToText(i));
      scene.DoRemoveTileData(scene.GetMapTileData(Engine::ToText(i)));
    }
  };
  // The first wave fills the pools; the counts taken after it are the measure for the rest.
  wave(1000);
  const int32_t blocks = MapObjResPool::IdleCount(MapResController::BlockEffectPath),
                renders = MapObjPool::IdleCount(MapObjPoolType::TerritoryRender),
                used = MapObjPool::UsedCount();
  for (int32_t i = 0; i < 20; i++) wave(2000 + i * 500);
  // Equal idle counts after 10000 more lands mean two things: each block came back, and no more
  // had to be made than the first wave needed.
  EXPECT_EQ(MapObjResPool::IdleCount(MapResController::BlockEffectPath), blocks);
  EXPECT_EQ(MapObjPool::IdleCount(MapObjPoolType::TerritoryRender), renders);
  EXPECT_EQ(MapObjPool::UsedCount(), used);
  EXPECT_EQ(Engine::Object::FindInScene("CityContainer")->ChildCount(), 0);
}

TEST_F(Territory, AttacksBeginAtOwnLand) {
  AddCity("home", 14, 14, player);
  AddLand("1", 10, 10, player, "home");
  EXPECT_TRUE(MapCityUtils::CanAttackLand(11, 10));
  // Only tiles that share a side with an own land can be attacked; (11, 11) meets (10, 10) just at
  // a corner.
  EXPECT_FALSE(MapCityUtils::CanAttackLand(11, 11));
  EXPECT_FALSE(MapCityUtils::CanAttackCity(nullptr));
  EXPECT_TRUE(MapCityUtils::CanAttackCity(AddCity("beside", 8, 10, 7))) << "the land touches its wall";
  // A city reaches one tile beyond its middle, here down to y = 12, so tile (10, 11) lies free
  // between it and the land. The city at (8, 10) reaches x = 9, right beside the land.
  EXPECT_FALSE(MapCityUtils::CanAttackCity(AddCity("far", 10, 13, 7)));
}

}  // namespace HotFix_Project
