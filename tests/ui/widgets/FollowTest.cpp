/*
 * Checks interface parts that follow things in the world, the containers a map's interface hangs
 * in, and the geometry helpers beside them. The follow tests place a target and a camera, run a
 * frame and compare the follower's local position with the projected point plus its offset. The
 * fixture's view is 10.8 world units high for 1080 interface units, which makes the expected
 * numbers easy to work out by hand. The geometry tests need no scene and run through tables of
 * inputs and results.
 */
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/kit/Widget.h"
#include "tests/Screen.h"
#include "ui/widgets/GeometryUtils.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

// A camera that shows one unit of the world as a hundred of the interface, a soldier, and his bubble.
class FollowTest : public TestScreen {
 protected:
  FollowTest() {
    camera.object.tag = "MainCamera";
    camera.cullingMask = ~(1 << interfaceLayer);
    camera.orthographic = true;
    // The orthographic size is half the height of the view, so 5.4 units cover 540 interface
    // units, a hundred for each.
    camera.orthographicSize = 5.4f;
    camera.object.SetPosition({0, 0, -10});
    bubble.target = &soldier;
  }
  // Asks the child and not the bubble itself, since hiding the bubble has to reach what hangs
  // below it.
  bool ShowsText() const { return text.IsActiveInScene(); }

  Camera& camera = Object::Create("Camera").Add<Camera>();
  Object& soldier = Object::Create("Soldier");
  UIFollowTarget& bubble = Add<UIFollowTarget>("Bubble");
  Object& text = Object::Create("Text", &bubble.object);
};

TEST_F(FollowTest, StandsOverItsTargetOnWholePixels) {
  soldier.SetPosition({0.107f, -0.032f, 3});
  bubble.offsetX = -42;
  Frame();
  EXPECT_TRUE(ShowsText());
  // The target lands at 10.7 and -3.2. With the offset of -42 that is -31.3 and -3.2, and both are
  // rounded down, to -32 and -4, not to the nearest pixel or towards zero.
  EXPECT_EQ(bubble.object.LocalPosition(), Vector3(-32, -4, 0));

  // What moves as late as it can is followed all the same.
  Token late = Loop().Add(Stage::LateUpdateList, {[&] { camera.object.SetPosition({1, 0, -10}); }});
  Frame();
  // The camera moves one unit to the right during the late update, which shifts the target by -100
  // in the same frame: -131.3 becomes -132. A follower that ran before the late updates would
  // still stand at -32.
  EXPECT_EQ(bubble.object.LocalPosition(), Vector3(-132, -4, 0));
  // The callback reaches the camera through this fixture, so it is taken out of the loop before
  // the fixture ends.
  Loop().Remove(Stage::LateUpdateList, late);
}

TEST_F(FollowTest, ShowsItselfOnlyWhileTheTargetIsInView) {
  struct Case {
    const char* what;
    Vector3 place;
    bool perspective, disableIfInvisible, isVisible;
  };
  // At 16 to 9 the flat view reaches 5.4 * 16 / 9 = 9.6 units to the side, and a target exactly on
  // that edge counts as out of view. The camera stands at z -10, so -20 is behind it: a flat view
  // shows the bubble there regardless, while a perspective view hides it even when
  // disableIfInvisible is off.
  const Case cases[] = {
      {"in the middle", {0, 0, 0}, false, true, true},
      {"on the right edge", {9.6f, 0, 0}, false, true, false},
      {"far away", {50, 0, 0}, false, true, false},
      {"far away, but kept", {50, 0, 0}, false, false, true},
      {"behind a flat view", {0, 0, -20}, false, true, true},
      {"ahead", {0, 0, 5}, true, true, true},
      {"behind", {0, 0, -20}, true, true, false},
      {"behind, though kept", {0, 0, -20}, true, false, false},
  };
  for (const Case& test : cases) {
    soldier.SetPosition(test.place);
    camera.orthographic = !test.perspective;
    bubble.disableIfInvisible = test.disableIfInvisible;
    Frame();
    EXPECT_EQ(ShowsText(), test.isVisible) << test.what;
    EXPECT_EQ(bubble.Visible(), test.isVisible) << test.what;
  }
  // The target is put back in front of the camera, so that its being inactive is the one thing
  // left to hide the bubble.
  soldier.SetPosition({0, 0, 5});
  soldier.SetActive(false);
  Frame();
  EXPECT_FALSE(ShowsText());
}

TEST_F(FollowTest, KeepsAPartAboveTheThingFromNearAndFar) {
  text.SetLocalPosition({7, 30, 0});
  auto& part = text.Add<FollowHeight>();
  part.height = 2;
  part.smallest = 0.75f;
  for (float unit : {100, 10, 200})
    for (int32_t offset : {0, 40}) {
      // Picks the zoom at which one world unit covers the given number of interface units: 540 /
      // 10 = 54 shows much of the world, 540 / 200 = 2.7 little.
      camera.orthographicSize = 540 / unit;
      bubble.offsetY = offset;
      Frame();
      // The part keeps its own place of (7, 30) and is raised by two world units, to 230, 50 and
      // 430 for the three zooms. The bubble's offset must not leak into this.
      EXPECT_EQ(text.LocalPosition(), Vector3(7, 30 + 2 * unit, 0)) << unit;
      // At 10 per unit the scale stops at the smallest value allowed, 0.75. At 100 and at 200 it
      // is 1, so coming nearer doesn't enlarge the part.
      EXPECT_EQ(text.LocalScale().x, unit < 50 ? 0.75f : 1) << unit;
    }
}

TEST_F(FollowTest, APartIsAsLargeBesideTheThingInANarrowWindow) {
  text.Add<FollowHeight>().height = 1;
  bubble.offsetY = 40;
  // Gives the world length of 100 units of text and the text's height above the bubble for a
  // window size. The root has to rescale after the device changes, and frames must run before
  // anything is measured.
  auto sizes = [&](int32_t width, int32_t height) {
    TheDevice().screenWidth = width;
    TheDevice().screenHeight = height;
    root.UpdateScale();
    Frame(2);
    return std::pair(glm::length(text.PointToWorld({100, 0, 0}) - text.Position()),
                     text.Position().y - bubble.object.Position().y);
  };
  const auto wide = sizes(1920, 1080), narrow = sizes(800, 1000);
  EXPECT_NEAR(narrow.first, wide.first, 0.01f * wide.first);
  EXPECT_NEAR(narrow.second, wide.second, 0.01f * wide.second) << "and as high above it";
}

TEST_F(FollowTest, BeginsWithAnyTargetThatComes) {
  Object& flag = Add<Widget>("Flag").object;
  // The layer is set to 0 beforehand, so that finding the interface layer later shows it was
  // changed.
  flag.layer = 0;
  Object& cloth = Object::Create("Cloth", &flag);
  UIFollowTarget& follower = UIComponentUtils::AddFollowTargetComponent(flag, nullptr, &root.object);
  Frame();
  EXPECT_FALSE(follower.IsEnabled()) << "there is nothing to follow";
  soldier.SetPosition({1, 1, 0});
  // A second call on the same object returns the follower it already has and gives it the new
  // target.
  EXPECT_EQ(&UIComponentUtils::AddFollowTargetComponent(flag, &soldier, nullptr), &follower);
  // ForceUpdate places the flag without waiting for a frame. The soldier at (1, 1) comes out at
  // (100, 100).
  follower.ForceUpdate();
  EXPECT_EQ(flag.LocalPosition(), Vector3(100, 100, 0));
  EXPECT_EQ(flag.layer, interfaceLayer);
  EXPECT_TRUE(cloth.IsActiveInScene());
  // Losing the target has to switch the follower off, just as starting without one did.
  DestroyNow(&soldier);
  Frame(2);
  EXPECT_FALSE(follower.IsEnabled());
}

TEST_F(FollowTest, ContainersOfAMapAreFoundOrMadeOnce) {
  Object& info = Add<Widget>("InfoContainer", {300, 0}).object;
  Object& tips = Object::Create("TipContainer");
  Object& first = Add<HUDRoot>("HUDRoot").object;
  Add<HUDRoot>("Another");
  // Of the two roots the first is taken, and the tip container is found by name although it lies
  // outside it. The scale root doesn't exist yet, so it is made under the info container, at its
  // origin and on the interface layer.
  const HUDRoot::Containers& found = HUDRoot::Get();
  EXPECT_EQ(found.go, &first);
  EXPECT_EQ(found.tipContainer, &tips);
  EXPECT_EQ(found.menuScaleRoot->Parent(), &info);
  EXPECT_EQ(found.menuScaleRoot->layer, interfaceLayer);
  EXPECT_EQ(found.menuScaleRoot->LocalPosition(), Vector3(0));
  EXPECT_TRUE(found.mainCityUIScaleRoot);
}

TEST(Geometry, CutsALineToWhatARectangleShows) {
  struct Case {
    Vector4 line;
    bool isSeen;
    Vector4 left;
  };
  const Case cases[] = {
      {{-10, 5, 10, 5}, true, {0, 5, 4, 5}},    // through it
      {{10, 5, -10, 5}, true, {4, 5, 0, 5}},    // the other way
      {{2, 20, 2, 3}, true, {2, 10, 2, 3}},     // from above into it
      {{-1, 4, 1, 2}, true, {0, 3, 1, 2}},      // askew over an edge
      {{1, 1, 2, 2}, true, {1, 1, 2, 2}},       // inside
      {{4, 10, 4, 10}, true, {4, 10, 4, 10}},   // a point on the corner
      {{5, 5, 5, 5}, false, {5, 5, 5, 5}},      // a point outside
      {{0, 2, 0, 8}, false, {0, 2, 0, 8}},      // along an edge
      {{-3, 0, 1, -4}, false, {-3, 0, 1, -4}},  // past a corner
      {{-9, 1, -2, 1}, false, {-9, 1, -2, 1}},  // ends before it
  };
  // The cases show a rectangle from 0 to 4 across and 0 to 10 up. CheckRectPos has to run before
  // lines are cut.
  RectLine screen{4, 10, 0, 0};
  screen.CheckRectPos();
  for (const Case& test : cases) {
    // The four numbers are changed in place, so a copy is handed over. The line from (-1, 4) to
    // (1, 2) drops one for each step right and enters at (0, 3). An unseen line comes back as it
    // was, and one running along an edge counts as unseen.
    Vector4 line = test.line;
    EXPECT_EQ(screen.UpdateShowLineInfo(line.x, line.y, line.z, line.w), test.isSeen);
    EXPECT_LT(distance(line, test.left), 1e-5f) << line.x << " " << line.y << " " << line.z << " " << line.w;
  }
}

TEST(Geometry, DistancesAndAngles) {
  // Height is ignored: 3 across and 4 deep make 5, whatever the 99 between the two heights.
  EXPECT_EQ(Vector3Utils::XOZDistance({1, 100, 1}, {4, 0, 5}), 5);
  // The radius itself still counts as inside, as the point is exactly 5 away.
  EXPECT_TRUE(Vector3Utils::IsInRaduisRange({0, 0, 0}, {0, 3, 4}, 5));
  EXPECT_FALSE(Vector3Utils::IsInRaduisRange({0, 0, 0}, {0, 3, 4}, 4.9f));
  EXPECT_FLOAT_EQ(Vector3Utils::Angle({2, 0, 0}, {0, 0, -3}), 90);
  EXPECT_FLOAT_EQ(Vector3Utils::Angle({2, 0, 0}, {-1, 0, 0}), 180);
  // A vector without length has no direction, and the answer is then 90 degrees instead of an
  // invalid number.
  EXPECT_FLOAT_EQ(Vector3Utils::Angle({0, 0, 0}, {1, 0, 0}), 90);
}

}  // namespace HotFix_Project
