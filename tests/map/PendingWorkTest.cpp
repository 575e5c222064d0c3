// The map's pending work, and the pool of its scene objects.
#include "Code/Framework/core/Entrance.h"
#include "map/draw/MapObjResPool.h"
#include "map/flow/MapFrameActionController.h"
#include "map/flow/MapFrameTick.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

// Runs the map's queued work on a clock that the actions move on themselves, so a frame's time
// limit can be tested without waiting. Action makes an entry that writes its name into done and
// uses up a set time; Tick clears done, runs one FrameTick and returns what was written. The
// expected strings thus show both the order and where a frame stopped. Comparing
// MapObjPool::UsedCount before and after shows that actions went back to the pool.
class MapWork : public MapScene {
 protected:
  // Its work takes the milliseconds and writes the name down.
  MapFrameAction* Action(int32_t id, const std::string& name, double milliseconds = 0.6) {
    // The name and the milliseconds are copied into the action, because it runs after this call
    // has returned.
    return MapFrameAction::Get(id, MapFrameActionType::AddLandTile, [=, this](MapFrameAction&) {
      done += name;
      Engine::Time().Advance(milliseconds / 1000);
    });
  }
  std::string Tick() {
    done.clear();
    controller.FrameTick();
    return done;
  }

  MapFrameActionController controller;
  std::string done;
};

TEST_F(MapWork, IsFedOneAtATime) {
  ::Frame::Entrance::CreateEntrance();
  MapFrameTick<std::string> feeder(7);
  feeder.RegisterAddCallBack([this](const std::string& data) { done += "+" + data; });
  feeder.RegisterUdapteCallBack([this](const std::string& data) { done += "=" + data; });
  auto frames = [this](int32_t count) {
    done.clear();
    for (int32_t i = 0; i < count; i++) Step();
    return done;
  };
  // Until EndState nothing is handed out, though entries can still be added, changed and deleted.
  feeder.StartState();
  feeder.Add("a", "old");
  feeder.Add("b", "b");
  feeder.Add("a", "new");
  feeder.Add("urgent", "u", true);
  feeder.Add("gone", "g");
  feeder.Del("gone");
  feeder.Update("a", "1");
  EXPECT_EQ(frames(3), "") << "until the change has ended";
  feeder.EndState();
  // A frame hands out one addition and one change. The urgent entry went to the front, ahead of
  // those added before it.
  EXPECT_EQ(frames(1), "+u=1");
  Engine::LogCapture log;
  // The first turn of a already carries the newer data, then b follows, and the third frame meets
  // the second entry of a with nothing left to hand out.
  EXPECT_EQ(frames(3), "+new+b");
  EXPECT_EQ(log.Count(Engine::LogKind::Error), 1) << "the second turn of one that was there twice";
  EXPECT_TRUE(log.Contains("MapFrameTick AddTick by type =7"));
  feeder.Add("late", "l");
  feeder.OnDispose();
  EXPECT_EQ(frames(2), "");
}

TEST_F(MapWork, StopsWhenTheFramesTimeIsUsed) {
  int32_t first = controller.AddQueue(), second = controller.AddQueue();
  controller.AddAction(second, Action(1, "x"));
  for (int32_t i = 0; i < 6; i++) controller.AddAction(first, Action(i, std::to_string(i)));
  // After three actions 1.8 milliseconds are used and a fourth still begins; at 2.4 the frame
  // stops. The time is checked between actions, so the one of 5 milliseconds below runs to its
  // end.
  EXPECT_EQ(Tick(), "0123");
  EXPECT_EQ(Tick(), "45x") << "a queue has its turn when those before it are empty";
  EXPECT_EQ(Tick(), "");
  controller.AddAction(first, Action(1, "long", 5));
  controller.AddAction(first, Action(2, "next"));
  controller.AddAction(first, Action(3, "urgent"), true);
  EXPECT_EQ(Tick(), "urgentlong");
  EXPECT_EQ(Tick(), "next");
}

TEST_F(MapWork, GoesOnAfterAnActionThatFails) {
  int32_t used = MapObjPool::UsedCount();
  int32_t layer = controller.AddQueue();
  controller.AddAction(layer, MapFrameAction::Get(1, MapFrameActionType::AddLandTile, [](MapFrameAction&) {
                         throw std::runtime_error("no model");
                       }));
  controller.AddAction(layer, Action(2, "a"));
  Engine::LogCapture log;
  // The exception ends the action that threw it but not the tick, and that action still returns to
  // the pool.
  EXPECT_EQ(Tick(), "a");
  EXPECT_TRUE(log.Contains("no model"));
  EXPECT_EQ(MapObjPool::UsedCount(), used);
}

TEST_F(MapWork, FindsAndRemovesActionsByNodeAndType) {
  int32_t used = MapObjPool::UsedCount();
  int32_t layer = controller.AddQueue();
  controller.AddAction(layer, Action(1, "a"));
  controller.AddAction(layer, Action(2, "b"));
  EXPECT_TRUE(controller.HasAction(layer, 1, MapFrameActionType::AddLandTile));
  // Node and type have to match together: the right id with another type removes nothing.
  EXPECT_FALSE(controller.RemoveAction(layer, 1, MapFrameActionType::DelLandTile));
  EXPECT_TRUE(controller.RemoveAction(layer, 1, MapFrameActionType::AddLandTile));
  EXPECT_EQ(Tick(), "b");
  MapFrameAction* ended = Action(4, "ended by somebody else");
  controller.AddAction(layer, ended);
  // Destroyed from outside while it is queued, it must neither run nor be found in the queue
  // afterwards.
  ended->OnDestroy();
  EXPECT_EQ(Tick(), "");
  EXPECT_FALSE(controller.RemoveAction(layer, 4, MapFrameActionType::AddLandTile));
  controller.AddAction(layer, Action(3, "c"));
  controller.Dispose();
  EXPECT_EQ(Tick(), "");
  EXPECT_EQ(MapObjPool::UsedCount(), used);
  // Dispose took the queues with it, so the old number is refused before the null action matters.
  EXPECT_THROW(controller.AddAction(layer, nullptr), std::out_of_range);
}

TEST_F(MapWork, DoesThePartsOfAnActionOneAtATime) {
  int32_t layer = controller.AddQueue();
  controller.AddAction(layer,
                       MapFrameAction::Get(1, MapFrameActionType::AddCity, [this](MapFrameAction& city) {
                         done += "city";
                         city.AddChildAction(Action(2, "wall", 1));
                         city.AddChildAction(Action(3, "tower", 1));
                         Engine::Time().Advance(0.0015);
                       }));
  // The parts share the frame of their parent: 1.5 milliseconds for the city and 1 for the wall
  // make 2.5, so the tower waits for the next tick.
  EXPECT_EQ(Tick(), "citywall");
  EXPECT_EQ(Tick(), "tower");
  EXPECT_EQ(Tick(), "");
}

}  // namespace HotFix_Project
