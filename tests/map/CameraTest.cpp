/*
 * Drives the map camera with wheel turns, drags and goals and checks where its view ends up.
 * Touches pass from the gesture events through InputManager to the controller, which moves the
 * camera; GameCameraVision holds the resulting centre, zoom and visible tiles and tells its
 * listeners of changes. Tests that need an exact finger speed skip the gesture events and call the
 * controller with a Gesture of their own. Zooms and moves to a goal take effect over frames, so
 * these must run before the result is read. Each test has a fresh camera, but the cases inside a
 * test often go on from where the last one stopped.
 */
#include "Code/Framework/scene/CameraUtil.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/kit/Widget.h"
#include "map/camera/GameCameraVision.h"
#include "map/camera/InputManager.h"
#include "map/camera/SceneCameraController.h"
#include "map/grid/MapUtils.h"
#include "tests/Screen.h"
#include "ui/widgets/UIFollowTarget.h"

namespace Code::Map {

using namespace Engine;
using HotFix_Project::HUDRoot;

// The map's camera over an empty map, with the player's city in the middle of the view.
class CameraTest : public TestScreen {
 protected:
  static constexpr Vector2Int city{594, 594};

  CameraTest() {
    Object& object = Object::Create("MapCamera");
    object.tag = "MainCamera";
    object.SetPosition({0, 40, 0});
    // Looking down at 0.8 from a height of 40, the ground is 40 / 0.8 = 50 away. Times the field
    // of view of 14 this gives the zoom value of 700 that tests start from.
    object.SetForward({0, -0.8f, 0.6f});
    object.Add<Camera>().fieldOfView = 14;
    vision = &object.Add<GameCameraVision>();
    camera = &object.Add<MapCameraController>();
    camera->InitCameraPos(city.x, city.y);
    camera->SetInputState(true);

    // The gestures are wired by hand here; without this, Press and Move would not reach the
    // camera.
    InputManager& gate = InputManager::Instance();
    Gestures().TouchStart.Add([&](Gesture& gesture) { gate.OnTouchStart(gesture); });
    Gestures().SwipeStart.Add([&](Gesture& gesture) { gate.OnSwipeStart(gesture); });
    Gestures().Swipe.Add([&](Gesture& gesture) { gate.OnSwipe(gesture); });
    Gestures().SwipeEnd.Add([&](Gesture& gesture) { gate.OnSwipeEnd(gesture); });
  }

  // The point counts from the middle of the screen, hence the added (960, 540); the result is
  // where the ray through it meets the ground at height 0.
  Vector3 Ground(Vector2 point) const {
    Ray ray = camera->CurCamera()->ScreenRay(point + Vector2(960, 540));
    return ray.At(Plane{{0, 1, 0}, 0}.Hit(ray));
  }
  Vector2Int Center() const { return MapUtils::WorldPosToGridPos(vision->visionCenter); }

  GameCameraVision* vision;
  MapCameraController* camera;
};

TEST_F(CameraTest, ZoomsAlongTheLevels) {
  struct Case {
    float key, distance, fieldOfView;
  };
  // The key is distance times field of view: 50 * 15 = 750, 60 * 20 = 1200. Keys below 15 or above
  // 12000 stay at the nearest end, so -5 gives 5 and 3.
  for (auto [key, distance, fieldOfView] :
       {Case{-5, 5, 3}, Case{15, 5, 3}, Case{750, 50, 15}, Case{1200, 60, 20}, Case{2000, 92.488f, 21.624f},
        Case{12000, 400, 30}, Case{1e6f, 400, 30}}) {
    auto view = GameCameraVision::GetDisFovByDistanceXFov(key);
    EXPECT_NEAR(view.dis, distance, 0.001f) << key;
    EXPECT_NEAR(view.fov, fieldOfView, 0.001f) << key;
  }

  EXPECT_NEAR(vision->visionDistanceXFov, 700, 0.1f);
  EXPECT_EQ(vision->GetVisionLodId(), 2);
  std::vector<int32_t> levels;
  vision->lodChangeEvent.Add([&](int32_t, int32_t level) { levels.push_back(level); });
  vision->zommSpeed = 100;
  Vector3 center = vision->visionCenter;
  // Eight steps of 1 at speed 100 lead from 700 to 1500.
  for (int32_t i = 0; i < 8; i++) camera->ScaleInFov(1, true);
  EXPECT_NEAR(glm::distance(vision->visionCenter, center), 0, 0.01f)
      << "what is looked at stays in the middle";
  EXPECT_NEAR(vision->visionDistanceXFov, 1500, 0.5f);
  camera->SetCameraToPos(camera->GetCameraPos());
  // The listener hears of one change, straight from level 2 to 4, and not of a level between.
  EXPECT_EQ(levels, std::vector{4});
}

TEST_F(CameraTest, ComesNearerToWhatTheMouseIsOnWhenTheWheelTurnsForward) {
  // With a negative speed a positive turn makes the zoom value smaller, which brings the camera
  // nearer.
  vision->zommSpeed = -60;
  vision->nearestByWheel = 350;
  vision->farthestByWheel = 1600;
  const Vector2 point{300, -150};
  Vector3 pointed = Ground(point);
  Input().Move(point + Vector2(960, 540));
  auto turn = [&](float notches) {
    Input().TurnWheel(notches);
    // The zoom runs on over frames, so it is given time to settle before it is read.
    Frame(60);
    return vision->visionDistanceXFov;
  };
  float before = vision->visionDistanceXFov, nearer = turn(2);
  EXPECT_LT(nearer, before * 0.9f);
  EXPECT_NEAR(glm::distance(Ground(point), pointed), 0, 0.02f);
  EXPECT_NEAR(turn(100), 350, 0.5f);
  EXPECT_NEAR(turn(-100), 1600, 0.5f);
  camera->SetInputState(false);
  // A turn forward would come nearer than 1600, so an unchanged value shows that the wheel was
  // ignored.
  EXPECT_NEAR(turn(1), 1600, 0.5f) << "the map takes no touches";
}

TEST_F(CameraTest, ZoomsOverWhatStandsOnTheMapAndNotOverMenus) {
  vision->zommSpeed = -60;
  vision->nearestByWheel = 350;
  vision->farthestByWheel = 1600;
  HUDRoot::Create(root.object);
  MakeTouchable(Add<Widget>("Recruit", {}, *HUDRoot::Get().infoContainer));
  auto zooms = [this] {
    const float before = vision->visionDistanceXFov;
    Input().Move({960, 540});
    Frame(2);
    // The mouse is over an interface element in both rounds, so that alone cannot decide whether
    // to zoom. What counts is where it hangs: Recruit under infoContainer lets the wheel through,
    // Menu directly under the root does not.
    EXPECT_TRUE(PickAt({960, 540}).isInterface);
    Input().TurnWheel(1);
    Frame(60);
    return vision->visionDistanceXFov < before;
  };
  EXPECT_TRUE(zooms());
  Widget& menu = Add<Widget>("Menu", {}, *HUDRoot::Get().go);
  menu.SetDepth(1);
  MakeTouchable(menu);
  EXPECT_FALSE(zooms()) << "it may scroll";
}

TEST_F(CameraTest, ZoomsByItselfToWhereItIsTold) {
  vision->zoomCurve = Curve::Parse("0 1, 1 1");
  for (float speed : {60.0f, -60.0f}) {  // a wheel may turn either way
    vision->zommSpeed = speed;
    // From 700 the first target lies farther off and the second nearer, so both directions are
    // tried with either sign of the speed.
    for (float target : {1000.0f, 400.0f}) {
      vision->targetVisionDistanceXFov = target;
      vision->setVisionDistanceXFov = true;
      Frame(20);
      EXPECT_NEAR(vision->visionDistanceXFov, target, 0.5f);
    }
  }
}

TEST_F(CameraTest, KeepsTheGroundUnderTheFinger) {
  // Taken before the press, while the camera has not moved; later positions are compared with this
  // spot.
  Vector3 held = Ground({200, -150});
  Press({200, -150});
  for (Vector2 point : {Vector2(150, -100), Vector2(20, 60), Vector2(-210, 130), Vector2(90, -40)}) {
    Move(point);
    EXPECT_NEAR(glm::distance(Ground(point), held), 0, 0.02f);
  }
  // A release right after a move would let the camera glide on, and the place below would not
  // hold.
  Frame(10);  // the finger rests before it lets go
  Vector3 place = camera->GetCameraPos();
  Release();
  Pass(1);
  EXPECT_EQ(camera->GetCameraPos(), place);
}

TEST_F(CameraTest, GlidesAsFarAsTheFlickWasFast) {
  struct Case {
    float speed, way, seconds;
  };
  // The way is about 0.625 times the speed, so 10 gives 6.248 and 100 gives 62.5. Below a
  // threshold between 4.4 and 4.6 there is no glide.
  for (auto [speed, way, seconds] : {Case{4.4f, 0, 0}, Case{4.6f, 2.874f, 2}, Case{10, 6.248f, 2},
                                     Case{45, 28.12f, 2.5f}, Case{100, 62.5f, 3}, Case{300, 187.5f, 3}}) {
    camera->SetCameraToPos(camera->GetWorldByGrid(city.x, city.y));
    // One step of a drag at this speed, to the left over the middle of the view.
    constexpr float step = 2;
    Gesture gesture;
    gesture.position = {960, 540};
    camera->OnTouchStart(gesture);
    camera->OnSwipeStart(gesture);
    // The speed comes from the time given: 2 units in 0.2 s make 10.
    gesture.sinceLast = step / speed;
    // The finger goes to the left, so the camera goes to the right and the way is positive.
    gesture.position = camera->CurCamera()->WorldToScreen(vision->visionCenter - Vector3(step, 0, 0));
    camera->OnSwipe(gesture);
    // Read after the swipe, so that the drag's own step does not count as gliding.
    float start = camera->GetCameraPos().x;
    camera->OnSwipeEnd(gesture);
    Pass(seconds / 2);
    float half = camera->GetCameraPos().x - start;
    Pass(seconds / 2 + 0.1);
    EXPECT_NEAR(camera->GetCameraPos().x - start, way, way * 0.01f + 0.001f) << speed;
    // At half the time at least 95% of the way is done.
    EXPECT_GE(half, way * 0.95f) << "it slows down from the first moment on";
  }
}

TEST_F(CameraTest, GlidesBySoMuchOfTheDragThatOneUnevenReportDoesNotCount) {
  auto glide = [this](std::initializer_list<float> reports) {
    camera->SetCameraToPos(camera->GetWorldByGrid(city.x, city.y));
    constexpr float speed = 20, frame = 1.0f / 60;
    Gesture gesture;
    gesture.position = {960, 540};
    camera->OnTouchStart(gesture);
    camera->OnSwipeStart(gesture);
    gesture.sinceLast = frame;
    for (float way : reports) {
      // The drag moves the camera, so the ground under the finger is looked up anew for each
      // report. A report of 1 is 20 / 60, a third of a unit.
      const Vector3 ground =
          ::Frame::Utils::GameCameraUtils::GetWorldPos(*camera->CurCamera(), gesture.position);
      gesture.position = camera->CurCamera()->WorldToScreen(ground - Vector3(way * speed * frame, 0, 0));
      camera->OnSwipe(gesture);
    }
    const float start = camera->GetCameraPos().x;
    camera->OnSwipeEnd(gesture);
    Pass(3);
    return camera->GetCameraPos().x - start;
  };
  const float even = glide({1, 1, 1, 1, 1, 1, 1, 1});
  EXPECT_GT(even, 10);
  // The last two reports still add up to 2, as in an even drag. Judged by the last report alone,
  // the glide would be half as long again, or half as long in the next line.
  EXPECT_NEAR(glide({1, 1, 1, 1, 1, 1, 0.5f, 1.5f}), even, even * 0.15f);
  EXPECT_NEAR(glide({1, 1, 1, 1, 1, 1, 1.5f, 0.5f}), even, even * 0.15f);
  EXPECT_EQ(glide({1, 1, 1, 1, 1, 1, 1, 0}), 0) << "it rested";
}

TEST_F(CameraTest, HoldsTheViewInsideTheBounds) {
  // Grid 580 to 600 and 590 to 596 are 1160 to 1200 and 1180 to 1192 in the world, two units to a
  // cell.
  camera->SetSceneMinMaxPos(MapUtils::GridPosToWorldPos(580, 590), MapUtils::GridPosToWorldPos(600, 596));
  Gesture gesture;
  // Dragging right and up pulls the view to the lower bounds, the opposite way to the upper ones.
  // Twelve strokes push well against them.
  for (Vector2 way : {Vector2(1, 1), Vector2(-1, -1)}) {
    for (int32_t stroke = 0; stroke < 12; stroke++) {
      gesture.position = {960, 540};
      camera->OnTouchStart(gesture);
      camera->OnSwipeStart(gesture);
      gesture.position += way * 400.0f;
      camera->OnSwipe(gesture);
    }
    EXPECT_NEAR(vision->visionCenter.x, way.x > 0 ? 1160 : 1200, 0.01f);
    EXPECT_NEAR(vision->visionCenter.z, way.x > 0 ? 1180 : 1192, 0.01f);
  }
}

TEST_F(CameraTest, GoesToATileAndSaysSo) {
  std::vector<bool> arrivals;
  Vector3 place(0);
  auto tell = [&](bool arrived, Vector3) { arrivals.push_back(arrived); };
  camera->MoveToTarget(600, 610, 0, tell);
  Frame();
  // Even with a time of 0 the camera is not there after one frame; it arrives, and the callback
  // hears true, with the second.
  EXPECT_NE(Center(), Vector2Int(600, 610));
  Frame();
  EXPECT_EQ(Center(), Vector2Int(600, 610));
  EXPECT_EQ(arrivals, std::vector{true});

  // Another goal, and a finger in between.
  camera->MoveToTarget(620, 620, 0, tell);
  camera->MoveToTarget(640, 640, 0, tell);
  // A new goal replaces the waiting one, whose callback is told false at once.
  EXPECT_EQ(arrivals, (std::vector{true, false}));
  Press({0, 0});
  EXPECT_EQ(arrivals, (std::vector{true, false, false}));
  Frame(2);
  // The finger ended the wait for the second goal with false, yet the camera still gets there, and
  // the callback is not called a second time.
  EXPECT_EQ(Center(), Vector2Int(640, 640));
  EXPECT_EQ(arrivals.size(), 3u);

  for (Vector2Int goal :
       {Vector2Int(640, 700), {600, 700}, {601, 700}}) {  // in its row, in its column, beside
    camera->MoveToTarget(goal, true);
    Frame(3);
    EXPECT_EQ(Center(), goal);
  }
  // A shift of 0.3 stays within the tile, so a move to that same tile must leave the camera where
  // it is and not centre it again.
  place = camera->GetCameraPos() + Vector3(0.3f, 0, 0);
  camera->SetCameraToPos(place);
  camera->MoveToTarget(Vector2Int(601, 700), true);
  Frame(3);
  EXPECT_EQ(camera->GetCameraPos(), place) << "it is looked at already";
}

// Whoever adds up what enters and leaves has at any time what is in view.
TEST_F(CameraTest, TellsWhatComesIntoView) {
  // The sets start with what is already in view, since the listeners join too late to hear of it.
  // From then on a tile entered twice, or left without having been entered, fails at once.
  std::set<int32_t> tiles(vision->activeTilesDic.begin(), vision->activeTilesDic.end()), blocks;
  for (auto& [index, center] : vision->activeCityDic) blocks.insert(index);
  vision->enterTileEvent.Add([&](int32_t index, Vector2Int) { EXPECT_TRUE(tiles.insert(index).second); });
  vision->exitTileEvent.Add([&](int32_t index, Vector2Int) { EXPECT_EQ(tiles.erase(index), 1u); });
  vision->enterCityEvent.Add([&](int32_t index, Vector2Int) { EXPECT_TRUE(blocks.insert(index).second); });
  vision->exitCityEvent.Add([&](int32_t index, Vector2Int) { EXPECT_EQ(blocks.erase(index), 1u); });
  int32_t told = 0;
  vision->gridPosChangeEvent.Add([&](int32_t, int32_t, int32_t x, int32_t z) {
    told++;
    EXPECT_EQ(Vector2Int(x, z), Center());
  });

  for (Vector2Int cell : {Vector2Int(600, 600), {603, 598}, {0, 0}, {1499, 1499}, {750, 20}, {-400, 700}}) {
    camera->SetCameraToPos(camera->GetWorldByGrid(cell.x, cell.y));
    std::set<int32_t> expected;
    auto [x, z, width, height] = vision->visionRect;
    // The rectangle includes both its ends and can reach over the edge, so it is cut to cells 0 to
    // 1499 before the comparison.
    for (int32_t row = std::max(x, 0); row <= std::min(x + width, 1499); row++)
      for (int32_t col = std::max(z, 0); col <= std::min(z + height, 1499); col++)
        expected.insert(MapUtils::GetIndexFromGrid(row, col));
    EXPECT_EQ(tiles, expected) << cell.x << "," << cell.y;
    for (int32_t tile : tiles) {
      Vector2Int at = MapUtils::GetGridFromIndex(tile);
      // A visible tile needs its city block in view too, found by the block's centre cell.
      EXPECT_TRUE(blocks.contains(MapUtils::GetIndexFromGrid(MapUtils::GetrCityCenteGridPos(at.x, at.y))));
    }
  }
  EXPECT_TRUE(tiles.empty()) << "beyond the map's edge";
  // Six places, one report each, however many cells lie between them.
  EXPECT_EQ(told, 6);
}

}  // namespace Code::Map
