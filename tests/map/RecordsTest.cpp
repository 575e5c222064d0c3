// What the map knows of cities, lands and events, and how it tells of changes.
#include "config/CityTables.h"
#include "config/MapTables.h"
#include "engine/base/Text.h"
#include "engine/scene/Timer.h"
#include "schema/IMessage.h"
#include "schema/messages/map.h"
#include "tests/config/Rows.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

using Engine::Ref;
using Engine::ToText;
using Game::Protocols::GcLeaveEyeshot;
using Game::Protocols::MSceneCityData;
using Game::Protocols::MSceneEventData;

class MapRecords : public MapScene {
 protected:
  // Each piece of news goes to heard as "name:field " in the order it arrives, so one string shows
  // both who was told and when. The name is captured by value because the observer outlives this
  // call.
  void Hear(FieldUpdatableData& record, const std::string& name) {
    record.OnFieldChanged.Add(
        [this, name](std::string_view field) { (heard += name) += ":" + std::string(field) + " "; });
  }
  std::string heard;
};

TEST_F(MapRecords, TellEachChangedFieldOnceAndTogether) {
  MapCityData &first = *AddCity("A", 14, 14, 7), &second = *AddCity("B", 24, 14, 8);
  second.SetName("nobody hears");
  Hear(first, "first");
  Hear(second, "second");
  first.UpdateLevel(5);
  // This comes between two changes of the first record, yet the expected text keeps each record's
  // fields together: news is grouped by record, not by the time of each change.
  second.SetName("x");
  first.UpdateLevel(6);
  first.SetName("y");
  first.SetName("y");
  EXPECT_EQ(heard, "");
  Step();
  EXPECT_EQ(heard, "first:level first:name second:name ");
  // A second frame with no change in between must add nothing, so what has been told is not kept
  // waiting.
  Step();
  EXPECT_EQ(heard, "first:level first:name second:name ");
}

TEST_F(MapRecords, TellLaterWhatAnObserverChangesAndNothingOfWhatIsGone) {
  MapCityData &changing = *AddCity("A", 14, 14, 7), &leaving = *AddCity("B", 24, 14, 8);
  // The level starts at 3, so the first call sets 9 and the guard stops later ones. That change is
  // made while the name is being told, and it waits for the following frame instead of joining the
  // current one.
  changing.OnFieldChanged.Add([&](std::string_view) {
    if (changing.Level() < 9) changing.UpdateLevel(9);
  });
  Hear(changing, "changing");
  Hear(leaving, "leaving");
  leaving.SetName("x");
  changing.SetName("x");
  // The name change of this city is still waiting when the city goes, and it must go with it.
  scene.DoDeleteCity("B");
  // The next loan of the same place hears nothing of what the last one was to tell.
  MapCityData& last = *AddCity("C", 34, 14, 8);
  Hear(last, "last");
  Step();
  EXPECT_EQ(heard, "changing:name ");
  Step();
  EXPECT_EQ(heard, "changing:name changing:level ");

  Engine::LogCapture log;
  // Set puts this observer in place of the two before it, which is why "changing" is missing from
  // what is heard below.
  changing.OnFieldChanged.Set([](std::string_view) { throw std::runtime_error("broken bar"); });
  changing.SetName("z");
  last.SetName("z");
  // Clearing after the changes loses nothing, since observers are called only when the frame runs.
  heard.clear();
  Step();
  EXPECT_TRUE(log.Contains("broken bar"));
  EXPECT_EQ(heard, "last:name ") << "one fault costs nobody else his news";
  // The record whose observer threw must still be able to tell its changes once it has a working
  // observer again.
  changing.OnFieldChanged.Clear();
  Hear(changing, "again");
  changing.SetName("w");
  heard.clear();
  Step();
  EXPECT_EQ(heard, "again:name ");
}

TEST_F(MapRecords, GoBackToThePoolWholly) {
  // Taken before anything is added, so the last check finds whatever was not given back to the
  // pool.
  int32_t used = MapObjPool::UsedCount();
  Ref<MapCityData> city = AddCity("A", 14, 14, 7, "lions");
  // The alliance and this flag are set so that the next loan can show whether they were wiped.
  city->InAuction = true;
  int32_t calls = 0;
  // The call is tied to the city and due in the next frame. The city is deleted before that frame,
  // so the call must never be made.
  Engine::CallAfter(city, 0, [&] { calls++; });
  // Deleting answers with the owner of the city, here 7.
  EXPECT_EQ(scene.DoDeleteCity("A"), 7);
  EXPECT_FALSE(city);
  EXPECT_EQ(scene.GetCityDataById("A"), nullptr);
  Ref<MapCityData> next = MapCityData::Get();
  EXPECT_FALSE(city) << "the old name leads nowhere, though the place is used again";
  EXPECT_FALSE(next->InAuction);
  EXPECT_EQ(next->AllianceId(), "");
  Step();
  EXPECT_EQ(calls, 0);
  MapCityData::Recycle(next);
  // Giving back null is allowed and must not change the count.
  MapCityData::Recycle(nullptr);
  EXPECT_EQ(MapObjPool::UsedCount(), used);
}

TEST_F(MapRecords, KeepOnlyLandsThatBelongToACityAndFindRoom) {
  AddCity("city", 14, 14, 7);
  struct Case {
    const char* id;
    int32_t x;
    int64_t owner;
    const char* city;
    bool isKept;
  };
  // The order matters: "land" takes tile (16, 14) first, and "second" is refused because it comes
  // to the same tile. The two between them fail for other reasons, one having owner 0 and the
  // other naming a city that the scene does not know.
  const Case cases[] = {{"land", 16, 7, "city", true},
                        {"nobody's", 17, 0, "city", false},
                        {"lost", 18, 7, "elsewhere", false},
                        {"second", 16, 7, "city", false}};
  // Counted after the city is there, so of the four lands below just the kept one may add to it; a
  // refused land must not hold a record from the pool.
  int32_t used = MapObjPool::UsedCount();
  // The id is read from the record itself, so the land must still be whole when its leaving is
  // told. The change is written as its number: 1 on coming, 2 on leaving.
  scene.OnLandDataChange.Add([&](MapLandNodeData* land, MapSceneDataChangeType change) {
    heard += land->id + ToText(static_cast<int32_t>(change)) + " ";
  });
  for (const Case& c : cases) EXPECT_EQ(AddLand(c.id, c.x, 14, c.owner, c.city) != nullptr, c.isKept) << c.id;
  EXPECT_EQ(MapObjPool::UsedCount(), used + 1);
  EXPECT_EQ(scene.GetMapLandTileDataByPos(16, 14)->id, "land");
  EXPECT_EQ(scene.GetCityDataById("city")->LandCount(), 1);

  GcLeaveEyeshot leave;
  leave.id = "land";
  // The id alone does not decide: the same message with type 5 leaves the land where it is, and
  // with type 1 it removes it.
  leave.type = 5;
  scene.OnLeaveEyeshot(leave);
  EXPECT_TRUE(scene.GetMapTileData("land"));
  leave.type = 1;
  scene.OnLeaveEyeshot(leave);
  EXPECT_FALSE(scene.GetMapTileData("land"));
  EXPECT_FALSE(scene.GetMapLandTileDataByPos(16, 14));
  // The land has to vanish from three places together: the lookup by id, the lookup by tile and
  // the count its city keeps.
  EXPECT_EQ(scene.GetCityDataById("city")->LandCount(), 0);
  EXPECT_EQ(heard, "land1 land2 ") << "it has come, and is about to go";
}

TEST_F(MapRecords, KnowFriendsFromEnemies) {
  MapCityData& own = *AddCity("own", 14, 14, player);
  // "lions" is also the alliance that the fixture gives the player, which makes this city a
  // friend. A city without an alliance counts as an enemy, just like one of the "bears".
  AddCity("friend", 24, 14, 7, "lions");
  AddCity("enemy", 34, 14, 8, "bears");
  AddCity("loner", 44, 14, 9);
  ASSERT_TRUE(own.MainLand) << "the player's own city has its middle tile as a land";
  // The id of this land is made up of the player's number and the city's id: 42 and "own" give
  // "42own".
  EXPECT_EQ(own.MainLand->id, "42own");
  EXPECT_TRUE(own.MainLand->IsCityBase());
  EXPECT_EQ(own.FlagPath(), "DE");
  EXPECT_EQ(own.MainLand->Relation(), MapNodeRelation::SELF);
  EXPECT_EQ(AddLand("1", 26, 14, 7, "friend")->Relation(), MapNodeRelation::FRIEND);
  EXPECT_EQ(AddLand("2", 36, 14, 8, "enemy")->Relation(), MapNodeRelation::ENEMY);
  EXPECT_EQ(AddLand("3", 46, 14, 9, "loner")->Relation(), MapNodeRelation::ENEMY);
  // Tile (15, 15) touches the player's middle tile (14, 14) at a corner, and that is the one
  // counted. Near (35, 15) there are just the enemy's tiles.
  EXPECT_EQ(MapUtils::GetSelfAndAllianceTileCount(15, 15), 1);
  EXPECT_EQ(MapUtils::GetSelfAndAllianceTileCount(35, 15), 0);
  // A blocked tile no longer counts, so the one found above drops out although it is still the
  // player's.
  scene.mapBlocks.insert(MapUtils::GetIndexFromGrid(14, 14));
  EXPECT_EQ(MapUtils::GetSelfAndAllianceTileCount(15, 15), 0);
}

TEST_F(MapRecords, KeepACitysFlagWhenItIsToldOfAgain) {
  AddCity("A", 14, 14, 7);
  // An update changes the flag to "FR". The full record sent afterwards says "IT", but for a city
  // already known it must not set the flag back.
  scene.UpdateSceneCity({.cityId = "A", .ownerType = 1, .ownerId = 7, .level = 3, .country = "FR"});
  MSceneCityData again{.id = "A", .ownerType = 1, .ownerId = 7, .x = 14, .y = 14, .country = "IT"};
  scene.UpdateOrAddSceneCityData(again);
  EXPECT_EQ(scene.GetCityDataById("A")->Country(), "FR");
}

TEST_F(MapRecords, GoRoundATileStepByStep) {
  AddCity("city", 14, 14, 7);
  AddLand("land", 1, 1, 7, "city");
  auto walk = [&](int32_t x, int32_t z) {
    std::string way;
    // Each step gives the index of one neighbour, with "!" where a tile is known there.
    for (auto around = scene.VisitAround(x, z); around.MoveNext();)
      way += ToText(around.currentIndex()) + (around.Current() ? "! " : " ");
    return way;
  };
  // From the corner of the map five of the eight neighbours lie outside and come as -1, so the
  // walk still has eight steps. The land at (1, 1) has index 1500 + 1 = 1501.
  EXPECT_EQ(walk(0, 0), "1500 1 -1 -1 -1 -1 -1 1501! ");
  // From a place outside the map there is no step at all, not eight times -1.
  EXPECT_EQ(walk(-1, 0), "");
}

TEST_F(MapRecords, FindACityWhereItHasMoved) {
  AddCity("A", 14, 14, 7);
  // The same id at another place moves the city, so its old tile must be freed.
  AddCity("A", 24, 14, 7);
  EXPECT_FALSE(scene.GetCityData(14, 14));
  EXPECT_TRUE(scene.GetCityData(24, 14));
  AddCity("B", 24, 14, 7);  // comes to the same tile; the first one leaves later
  // A still names (24, 14) as its place, but the tile is B's by now. Deleting may free a tile only
  // for the city that holds it, or B could no longer be found there.
  scene.DoDeleteCity("A");
  EXPECT_EQ(scene.GetCityData(24, 14)->Id, "B");
}

TEST_F(MapRecords, ForgetWhatLiesOutsideButForThePlayersOwn) {
  AddCity("own", 94, 94, player);
  scene.MainCityData = scene.GetCityDataById("own");
  AddCity("far", 54, 54, 7);
  AddLand("of far", 56, 54, 7, "far");
  // The city lies far outside the rectangle, but its land at (5, 5) lies inside, and that keeps
  // both of them.
  AddCity("reaching", 64, 64, 8);
  AddLand("inside", 5, 5, 8, "reaching");
  MSceneEventData event;
  event.id = "event";
  event.x = event.y = 50;
  event.metaId = event.npcMetaId = 1;
  EXPECT_TRUE(scene.UpdateOrAddSceneEvent(event));
  // The answer is true only for an event that is new; the same id again is an update.
  EXPECT_FALSE(scene.UpdateOrAddSceneEvent(event));

  scene.ClearSceneNodes({0, 0, 10, 10});
  std::string left;
  for (const auto& [id, city] : scene.GetAllCityData()) left += id + " ";
  EXPECT_EQ(left, "own reaching ");
  EXPECT_TRUE(scene.GetMapTileData("42own"));
  EXPECT_TRUE(scene.GetMapTileData("inside"));
  EXPECT_FALSE(scene.GetMapTileData("of far"));
  EXPECT_FALSE(scene.GetMapTileData("event"));
}

TEST_F(MapRecords, ReadTheTerrain) {
  Game::Meta::Fill<MetaResource>({{.id = 20, .level = 7}});
  Game::Meta::Fill<MetaInitialCity>({{.id = 4095, .level = 3}});
  // There are two bytes for each tile, so the six bytes copied below fill tiles 0 to 2, and tile 3
  // stays empty.
  std::vector<uint8_t> terrain(2 * 1500 * 1500);
  std::copy_n(std::initializer_list<uint8_t>{0x45, 0x01, 0xF4, 0xFF, 0x55, 0x01}.begin(), 6, terrain.begin());
  scene.UpdateMapData(terrain);
  EXPECT_EQ(scene.GetMapTileResId(0), 20);
  // The level comes from the table row that the tile names: row 20 for tile 0, and row 4095 of the
  // cities for tile 1.
  EXPECT_EQ(scene.GetMapTileLevel(0), 7);
  EXPECT_EQ(scene.GetMapTileResType(1), MapConfig::MAP_TILE_RES_TYPE_NPC_CITY);
  EXPECT_EQ(scene.GetMapTileLevel(1), 3);
  EXPECT_EQ(scene.GetMapTileLevel(2), 0) << "no such row";
  EXPECT_EQ(scene.GetMapTileLevel(3), 0) << "nothing there";
  EXPECT_THROW(scene.GetMapTileResType(-1), std::out_of_range);
  // The last valid index is 1500 * 1500 - 1 = 2249999.
  EXPECT_THROW(scene.GetMapTileResType(1500 * 1500), std::out_of_range);
}

TEST_F(MapRecords, SumUpTheHonourOfWhatThePlayerHolds) {
  Game::Meta::Fill<MetaResource>({{.id = 5, .honor = 10}});
  Game::Meta::Fill<MetaInitialCity>({{.id = 1, .honor = 100}});
  auto city = std::make_shared<Game::Protocols::MPlayerCityData>();
  city->id = "main";
  city->x = city->y = 5000;
  city->metaId = 1;
  // A new record is made at each call but the id stays "land", so the second one given in is an
  // update.
  auto landAt = [](int32_t x) {
    auto land = std::make_shared<Game::Protocols::MPlayerLandData>();
    land->id = "land";
    land->x = x;
    land->y = 5000;
    land->metaId = 5;
    land->armyId = "army";
    return land;
  };
  MapSelfGameData& own = *GameData::Instance().MapSelfData;
  own.SelfCityInit({city});
  own.SelfLandInit({landAt(5001)});
  scene.InitMapData();
  // The second call is on purpose: 5000 has become 750, and turning it again would move the player
  // away.
  scene.InitMapData();
  EXPECT_EQ(scene.curPlayerX, 750) << "turned into a tile of the scene once";
  EXPECT_EQ(own.HonorPoint(), 110);
  // The land has the same id, so its 10 points are not added twice and the sum stays 100 + 10 =
  // 110. The army is found at the new place, 5002 turned into 752.
  own.OnSelfLandAddOrUpdate(landAt(5002));
  EXPECT_EQ(own.HonorPoint(), 110);
  EXPECT_EQ(own.GetMapArmyInLand("army")->x, 752);
  own.OnSelfLandDel("land");
  EXPECT_EQ(own.HonorPoint(), 100);
  EXPECT_EQ(own.GetMapArmyInLand("army"), nullptr);
}

TEST_F(MapRecords, ForgetWhatThePlayerHasLostWhileHeWasAway) {
  Game::Meta::Fill<MetaResource>({{.id = 5, .honor = 10}});
  // With no rows for cities, the honour below comes from lands alone.
  Game::Meta::Fill<MetaInitialCity>({});
  auto land = [](const char* id) {
    return Schema::New(Game::Protocols::MPlayerLandData{.id = id, .x = 5000, .y = 5000, .metaId = 5});
  };
  auto city = [](const char* id) {
    return Schema::New(Game::Protocols::MPlayerCityData{.id = id, .x = 5000, .y = 5000});
  };
  MapSelfGameData& own = *GameData::Instance().MapSelfData;
  own.SelfCityInit({city("home"), city("second")});
  own.SelfLandInit({land("meadow"), land("wood")});
  // A second full list replaces the first: "second" and "meadow" are missing from it and must go.
  // Of the 20 points for two lands, 10 remain.
  own.SelfCityInit({city("home")});
  own.SelfLandInit({land("wood")});
  EXPECT_EQ(own.GetSelfCityCount(), 1);
  EXPECT_EQ(own.LandDataDic.Count(), 1u);
  EXPECT_TRUE(own.LandDataDic.Contains("wood"));
  EXPECT_EQ(own.HonorPoint(), 10);
}

}  // namespace HotFix_Project
