// What a server-fed map shows, with the client's own content: it comes, follows its record, and goes wholly.
#include "config/CityTables.h"
#include "config/MetaManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "features/world/MapServerView.h"
#include "map/data/MapManager.h"
#include "map/draw/MapDayNightController.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneCityBuildingScopeController.h"
#include "map/draw/MapSceneCityController.h"
#include "map/draw/MapSceneEventsController.h"
#include "schema/messages/map.h"
#include "tests/map/ShownScene.h"

namespace HotFix_Project {

class MapRenders : public ShownMapScene {
 protected:
  MapRenders() {
    MetaManager::Init("Config");
    // The manager holds a bare pointer to a member of this fixture, so the destructor has to take
    // it back before the member is gone.
    MapManager::Instance().sceneCityBuildingScopeCtrl = &houses;
  }
  // This body runs before the members are destroyed and before the base resets the globals, so the
  // controllers can still give back what they show.
  ~MapRenders() override {
    cities.Dispose();
    houses.Dispose();
    events.Dispose();
    MapManager::Instance().sceneCityBuildingScopeCtrl = nullptr;
  }

  // The id is the same at each call, so a test can have one event at a time and must remove it
  // before it asks for a new one.
  MapEventNodeData* AddEvent(int32_t x, int32_t z) {
    Game::Protocols::MSceneEventData event;
    event.id = "event";
    event.x = x;
    event.y = z;
    event.metaId = event.npcMetaId = 1;
    scene.UpdateOrAddSceneEvent(event);
    return scene.GetMapEventTileDataById("event");
  }
  static int32_t Shown(const Engine::Object& container) { return container.ChildCount(); }

  MapSceneCityController cities;
  MapSceneCityBuildingScopeController houses;
  MapSceneEventsController events;
};

TEST_F(MapRenders, ComeAndGoWithoutLeavingAnything) {
  int32_t used = 0, waiting = 0;
  for (int32_t round = 0; round < 200; round++) {
    for (int32_t i = 0; i < 10; i++) {
      MapCityData* city = AddCity("city" + std::to_string(i), 14 + 10 * i, 14, 7);
      // Ten neighbouring levels are shown in each round. In rounds 0 to 19 each of the ten cities
      // goes through levels 1 to 20 once.
      city->UpdateLevel(1 + (round + i) % 20);
      cities.Add(city);
      // Adding a city that is already shown must not show it twice; the count below stays at ten.
      cities.Add(city);
      houses.Add(city);
    }
    events.Add(AddEvent(15, 15));
    if (round == 0) {
      EXPECT_EQ(cities.Count(), 10);
      // More than 20 children for ten cities means that each has more than two parts on average,
      // so the check for 0 further down has something to prove.
      EXPECT_GT(Shown(MapResController::CityContainer()), 20);
    }
    // What is shown goes first and the record last, so no controller is left holding a record that
    // is back in the pool.
    for (int32_t i = 0; i < 10; i++) {
      cities.Del("city" + std::to_string(i));
      houses.Del("city" + std::to_string(i));
      scene.DoDeleteCity("city" + std::to_string(i));
    }
    events.Del("event");
    scene.DoRemoveTileData(scene.GetMapEventTileDataById("event"));
    Step();
    EXPECT_EQ(Shown(MapResController::CityContainer()), 0);
    EXPECT_EQ(Shown(MapResController::MapEventContainerTran()), 0);
    // After all levels have been seen once, nothing new is made.
    if (round == 20) {
      // Taken when all is removed again, as at the end of the last round, so both counts can be
      // compared directly.
      used = MapObjPool::UsedCount();
      waiting = Shown(MapObjResPool::Container());
    }
  }
  // The 179 rounds after round 20 must live on what is already in the pools; one object lost in
  // each round would show here.
  EXPECT_EQ(MapObjPool::UsedCount(), used);
  EXPECT_EQ(Shown(MapObjResPool::Container()), waiting);
}

TEST_F(MapRenders, GiveACityAsManyHousesAsItsLevelSays) {
  MapCityData* city = AddCity("city", 14, 14, 7);
  struct Case {
    int32_t level, houses;
  };
  for (const Case& c : {Case{1, 0}, Case{7, 3}, Case{16, 7}, Case{17, 8}}) {
    city->UpdateLevel(c.level);
    // Taking the city out and adding it again builds the houses from the record as it is, without
    // waiting for news of the new level.
    houses.Del("city");
    houses.Add(city);
    EXPECT_EQ(houses.Find("city")->Count(), c.houses) << c.level;
  }
  // Here the city stays in place, with the 8 houses of level 17. The record tells of its change
  // during a frame, so the houses follow only after the step.
  city->UpdateLevel(7);
  Step();
  EXPECT_EQ(houses.Find("city")->Count(), 3) << "it grows and shrinks with the record";
}

// It is pushed over each edge of the screen, a little at a time.
TEST_F(MapRenders, LeaveNothingOutThatReachesIntoThePicture) {
  auto& eye = Engine::Object::Create("Eye").Add<Engine::Camera>();
  eye.object.tag = "MainCamera";
  // The eye stands 16 units back from the origin against its own direction and is tilted to look
  // along it, so a city at the origin is in the middle of the picture.
  eye.object.SetPosition(MapPiece::ahead * -16.0f);
  eye.object.SetAngles({glm::degrees(std::asin(-MapPiece::ahead.y)), 0, 0});
  Engine::Object& city =
      Engine::Resources::Load<Engine::Template>("Res/Templates/CityRes/CityGround")->Instantiate();
  for (const Engine::Vector2 way :
       {Engine::Vector2(1, 0), Engine::Vector2(-1, 0), Engine::Vector2(0, 1), Engine::Vector2(0, -1)}) {
    // This makes 160 steps of a quarter unit each way, from the middle to well past the edge.
    for (float distance = 0; distance < 40; distance += 0.25f) {
      city.SetPosition(Engine::Vector3(way.x, 0, way.y) * distance);
      // With the camera off, nothing is left out of the list, so it tells what there is to draw.
      // With the camera on, the list holds what is left after the culling.
      eye.SetEnabled(false);
      const std::vector<Engine::DrawItem> all = Engine::CollectDrawItems();
      eye.SetEnabled(true);
      const std::vector<Engine::DrawItem> drawn = Engine::CollectDrawItems();
      for (const Engine::DrawItem& item : all) {
        // One corner inside the picture is enough to count as seen; the viewport runs from 0 to 1
        // both ways.
        const bool isSeen = std::ranges::any_of(item.mesh->vertices, [&](const Engine::Vertex& corner) {
          const Engine::Vector3 place =
              eye.WorldToViewport(Engine::TransformPoint(item.toWorld, corner.position));
          return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
        });
        // The rule goes one way: what is seen must be drawn, while drawing something unseen is no
        // error.
        EXPECT_TRUE(!isSeen || std::ranges::find(drawn, item.mesh, &Engine::DrawItem::mesh) != drawn.end())
            << item.texture->name << " at " << way.x * distance << ", " << way.y * distance;
      }
    }
  }
}

TEST_F(MapRenders, TintTheHouseOnWhichAnEventStands) {
  MapCityData* city = AddCity("city", 14, 14, 7);
  // Level 16 gives the city seven houses, one of them on (13, 13), diagonal to the middle tile.
  city->UpdateLevel(16);
  houses.Add(city);
  const MapSceneCityBuildingRender* house = houses.Find("city")->Find(13, 13);
  ASSERT_TRUE(house);
  // The colour is read anew at each call, since the same house is looked at before and after.
  auto red = [&] { return house->TileRenderGo()->GetBelow<MapPiece>()->color.r; };
  // No step follows, so the tint must come and go within Add and Del themselves.
  events.Add(AddEvent(13, 13));
  EXPECT_FLOAT_EQ(red(), 0.546875f);
  events.Del("event");
  EXPECT_FLOAT_EQ(red(), 1);
}

TEST_F(MapRenders, SmokeForAsLongAsAnEnemyHoldsTheLandBelow) {
  MapCityData* home = AddCity("home", 14, 14, player);
  home->UpdateLevel(16);
  AddCity("foe", 34, 14, 7);
  AddLand("land", 13, 13, player, "home");
  houses.Add(home);
  const Engine::Object* house = houses.Find("home")->Find(13, 13)->TileRenderGo();
  // Smoke is one more child of the house, so the count before it is the measure for both checks.
  const int32_t parts = house->ChildCount();
  auto take = [&](int64_t owner, const char* city) {
    // The change takes the way of a server message. The land passes to the other city while the
    // house above it still belongs to "home", and the smoke must follow without a frame in
    // between.
    MapServerView::Receive(
        Game::Protocols::GcSceneLandUpdate{.landId = "land", .ownerId = owner, .cityId = city});
    return house->ChildCount();
  };
  EXPECT_EQ(take(7, "foe"), parts + 1);
  EXPECT_EQ(take(player, "home"), parts);
}

TEST_F(MapRenders, PassThroughDayAndNight) {
  MapCityRenderDayNightController followers;
  MapManager::Instance().cityRenderDayNightCtrl = &followers;
  Engine::Object& lamp = Engine::Object::Create("Lamp");
  Engine::Material& material = Engine::Material::Create("Sprite");
  // The follower must find this value on the material in order to drive it, and the test reads it
  // back from the same shared material.
  material.values.floats.Set("_DaytimeFactor", 0);
  lamp.Add<Engine::SpriteRenderer>().SetSharedMaterial(&material);
  MapDebugUtils::enableDebugDayNightTime = true;  // five seconds for each part of the day
  MapDayNightController hours;
  hours.Init();
  auto after = [&](double seconds) {
    // Rounding is needed because a quotient like 4.9 / 0.02 may fall just short of 245, and
    // cutting it off would lose a frame.
    for (int32_t i = 0; i < std::lround(seconds / 0.02); i++) {
      Step();
      hours.UpdateController();
    }
    return material.values.floats.Get("_DaytimeFactor");
  };
  followers.TryAddRenderByType(&lamp, {});
  EXPECT_FLOAT_EQ(after(4.9), 0);
  // Now 7.5 seconds have passed: five of night, then 2.5 of the five in which it turns to day,
  // which gives one half. Four seconds later it is full day.
  EXPECT_NEAR(after(2.6), 0.5f, 0.02f);
  EXPECT_FLOAT_EQ(after(4), 1);
  hours.ChangeEnableState(false);
  // While switched off, the hours leave the material as it was, however much time goes by.
  EXPECT_FLOAT_EQ(after(20), 1);
  hours.ChangeEnableState(true);
  // The day ran out during the pause, so the next part begins when the hours are switched on, not
  // somewhere in the missed time. Half of its five seconds gives 0.5, and three more end it at 0.
  EXPECT_NEAR(after(2.5), 0.5f, 0.02f) << "that night is long over";
  EXPECT_FLOAT_EQ(after(3), 0);
  MapManager::Instance().cityRenderDayNightCtrl = nullptr;
}

}  // namespace HotFix_Project
