/*
 * Checks the helpers for object trees, cameras, debug lines, interface parts that follow the
 * world, map numbers and colours. Tests build objects in the engine's world, call a helper and
 * compare positions or values; where an effect comes with a frame, they run the loop before they
 * look. The fixture puts the clock on manual, so that results do not depend on real time, and
 * resets the engine's globals at the end, so that objects of one test do not reach the next.
 */
#include <gtest/gtest.h>

#include "Code/Framework/log/DebugDraw.h"
#include "Code/Framework/scene/CameraUtil.h"
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "Code/Framework/texts/ColorUtil.h"
#include "Code/Framework/utilities/CommonUtil.h"
#include "Code/Framework/utilities/MathUtil.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/scene/Loop.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {
namespace {

using namespace Engine;

class SceneUtilities : public testing::Test {
 protected:
  SceneUtilities() { Time().UseManual(); }
  ~SceneUtilities() override { ResetGlobals(); }
  // The limit of 1e-3 holds for the distance as a whole and not for each axis. The point is
  // printed because the distance alone would not tell where it landed.
  static void ExpectNear(Vector3 actual, Vector3 expected) {
    EXPECT_NEAR(glm::distance(actual, expected), 0, 1e-3) << actual.x << " " << actual.y << " " << actual.z;
  }
};

TEST_F(SceneUtilities, ObjectsAreFoundInTheOrderOfTheTree) {
  Object& root = Object::Create("root");
  Object& first = Object::Create("first", &root);
  Object& deep = Object::Create("wanted", &first);
  Object& direct = Object::Create("wanted", &root);
  // The deep search finishes one branch before it looks at the next, so it finds the grandchild
  // under first although the other match stands nearer to the root. With false only direct
  // children count, and the root itself is not a candidate.
  EXPECT_EQ(SceneObjectUtils::FindChildByName(&root, "wanted", true), &deep);
  EXPECT_EQ(SceneObjectUtils::FindChildByName(&root, "wanted", false), &direct);
  EXPECT_EQ(SceneObjectUtils::FindChildByName(&root, "root", true), nullptr);
  Ref<Object> kept = &deep;
  // The children leave the tree at once, while their destruction is checked only after a frame.
  CommonUtil::ClearChildren(&root);
  EXPECT_EQ(root.ChildCount(), 0);
  Loop().RunFrame();
  EXPECT_FALSE(kept);
}

TEST_F(SceneUtilities, AParentIsPutInBetween) {
  Object& root = Object::Create("root");
  Object& child = Object::Create("child", &root);
  root.SetLocalPosition({1, 0, 0});
  child.SetLocalPosition({2, 0, 0});
  child.SetLocalScale(3);
  Object& between = Object::Create("between");
  // The child stands at x = 1 + 2 = 3 in the world. The new parent takes over its place and its
  // scale of 3, and the child's own scale drops to 1, so the child looks the same as before.
  SceneObjectUtils::SetParentToCurrentPos(&child, &between);
  EXPECT_EQ(child.Parent(), &between);
  EXPECT_EQ(between.Parent(), &root);
  ExpectNear(child.Position(), {3, 0, 0});
  ExpectNear(between.LocalScale(), Vector3(3));
  ExpectNear(child.LocalScale(), Vector3(1));
}

TEST_F(SceneUtilities, TheScreenMeetsTheGround) {
  Camera& camera = Object::Create().Add<Camera>();
  camera.object.SetPosition({5, 10, 0});
  // Turned by 90 degrees about x the camera looks straight down, so the middle of its screen meets
  // the ground y = 0 right below it, at {5, 0, 0}.
  camera.object.SetAngles({90, 0, 0});
  using ::Frame::Utils::GameCameraUtils;
  ExpectNear(GameCameraUtils::GetCameraCenter(camera), {5, 0, 0});
  Vector3 corner = GameCameraUtils::GetCameraUpperRight(camera);
  ExpectNear(GameCameraUtils::GetWorldPos(camera, Vector2(camera.WorldToScreen(corner))), corner);
  // The corner lies on the very edge of the view, where rounding could put it just outside; the
  // margin of 0.01 absorbs that. Doubled, it lies well beyond the edge.
  EXPECT_TRUE(GameCameraUtils::ViewPortContainsPos(&camera, corner, 0.01f));
  EXPECT_FALSE(GameCameraUtils::ViewPortContainsPos(&camera, corner * 2.0f, 0.01f));
  bool isReverse = false;
  // At y = 20 the point is above a camera that stands at y = 10 and looks down, so it is behind
  // the camera, which isReverse has to report.
  CameraUtil::GetScreenPosEx(camera, camera, {5, 20, 0}, isReverse);
  EXPECT_TRUE(isReverse);
  camera.object.SetAngles({-90, 0, 0});  // up to the sky
  // With no ground ahead the two helpers differ: GetCameraCenter falls back to zero, while
  // GetWorldPos still gives the point of the ground under the camera.
  ExpectNear(GameCameraUtils::GetCameraCenter(camera), Vector3(0));
  ExpectNear(GameCameraUtils::GetWorldPos(camera, Vector2(camera.WorldToScreen({5, 20, 0}))), {5, 0, 0});
}

TEST_F(SceneUtilities, DevelopersDrawOnTheGroundForOneFrame) {
  // Recovers the ends of the drawn lines from their matrices: an item is a unit length along z, so
  // z = -0.5 and z = 0.5 map to its start and its end.
  auto shown = [] {
    std::vector<std::pair<Vector3, Vector3>> lines;
    for (const DrawItem& item : CollectDrawItems())
      lines.emplace_back(TransformPoint(item.toWorld, {0, 0, -0.5f}),
                         TransformPoint(item.toWorld, {0, 0, 0.5f}));
    return lines;
  };
  DebugDrawUtil::DrawRect({5, 9, 5}, 2, 4, ColorUtil::RED);
  auto lines = shown();
  ASSERT_EQ(lines.size(), 4u);
  // The centre is {5, 9, 5}, width 2 and depth 4: x runs from 5 - 1 to 5 + 1 and z from 5 - 2 to 5
  // + 2. The height 9 is dropped, because the lines lie on the ground. The modulo below joins the
  // last corner to the first.
  const Vector3 corners[] = {{4, 0, 3}, {6, 0, 3}, {6, 0, 7}, {4, 0, 7}};
  for (size_t i = 0; i < 4; i++) {
    ExpectNear(lines[i].first, corners[i]);
    ExpectNear(lines[i].second, corners[(i + 1) % 4]);
  }
  Loop().RunFrame();
  EXPECT_TRUE(shown().empty());

  DebugDrawUtil::DrawCircle({1, 2, 3}, 10, ColorUtil::RED);
  lines = shown();
  // The height of the centre is dropped here too, so distances are taken from {1, 0, 3}. The check
  // after the loop makes sure that the ring is closed.
  for (const auto& [from, to] : lines) EXPECT_NEAR(glm::distance(from, Vector3(1, 0, 3)), 10, 1e-3);
  ExpectNear(lines.back().second, lines.front().first);
}

// Over what stands in the world, through the cameras of the interface.
TEST_F(SceneUtilities, PartsOfTheInterfaceFollowTheWorld) {
  Camera& camera = Object::Create().Add<Camera>();
  camera.object.tag = "MainCamera";
  UIManager& manager = UIManager::Create();
  Object &castle = Object::Create("castle"), &bubble = Object::Create("bubble");
  Object::Create("text", &bubble);
  castle.SetPosition({1, 1, 10});
  UIComponentUtils::AddFollowTargetComponent(bubble, &castle, &manager.sceneLayer->object);
  // The follower gets its place during a frame, so one has to run before positions are compared.
  Loop().RunFrame();
  EXPECT_EQ(bubble.layer, manager.sceneLayer->object.layer);
  EXPECT_TRUE(bubble.Child(0)->IsActive());
  Vector3 seen = manager.uiCamera->WorldToViewport(bubble.Position());
  // Two cameras are involved, one for the bubble and one for the castle, so positions can be
  // compared only as parts of the view. The depth is cut off by Vector2 because it differs between
  // them.
  EXPECT_NEAR(glm::distance(Vector2(seen), Vector2(camera.WorldToViewport(castle.Position()))), 0, 2e-3);
  LogCapture log;
  UIComponentUtils::AddFollowTargetComponent(bubble, nullptr, nullptr);
  EXPECT_TRUE(log.Contains("anchor is null!"));
}

TEST_F(SceneUtilities, ShakesStartLate) {
  Camera& camera = Object::Create().Add<Camera>();
  CameraUtil::ShakeScreen(&camera, 0.5f, 1, 1, 0, 0.2f);
  std::vector<bool> moved;
  for (int i = 0; i < 8; i++) {
    Time().Advance(0.1);
    Loop().RunFrame();
    moved.push_back(camera.object.Position() != Vector3(0));
  }
  // Frames come at 0.1, 0.2 and so on. The delay of 0.2 covers the first two, the shake of 0.5
  // moves those from 0.3 to 0.6, and at 0.7 the camera is back in its place.
  EXPECT_EQ(moved, (std::vector<bool>{false, false, true, true, true, true, false, false}));
}

TEST_F(SceneUtilities, NumbersOfTheMap) {
  struct Case {
    float value;
    int32_t rounded;
  };
  // Halves go away from zero on both sides, so -0.5 gives -1, unlike rounding to the even number
  // or adding a half and cutting off.
  for (auto [value, rounded] :
       std::initializer_list<Case>{{2.5f, 3}, {-2.5f, -3}, {0.49f, 0}, {-0.5f, -1}, {0, 0}})
    EXPECT_EQ(MathUtil::RoundToInt(value), rounded);
  Vector2 size(200, 100);
  constexpr float pi = glm::pi<float>();
  // Points are measured from the middle of the 200 by 100 rectangle, so x ends at 100 and y at 50
  // on either side. At pi / 4 the ray meets the edge y = 50 first, at x = 50. The angle -3 * pi /
  // 2 is the direction of pi / 2 and checks angles beyond half a turn.
  const std::pair<float, Vector2> edges[] = {{0, {100, 0}},       {pi / 2, {0, 50}},      {pi, {-100, 0}},
                                             {-pi / 2, {0, -50}}, {-3 * pi / 2, {0, 50}}, {pi / 4, {50, 50}}};
  for (auto [angle, edge] : edges)
    ExpectNear(Vector3(MathUtil::FindPointOnRectangle(size / 2.0f, size, angle), 0), Vector3(edge, 0));

  // The offsets depend on whether the column is odd. Among the first six neighbours the side
  // columns lie at y and y - 1 for the even column 4, but at y and y + 1 for the odd column 5. The
  // last two indices give the remaining corners of the square around the tile.
  auto neighbours = [](int32_t x, int32_t y) {
    std::vector<std::pair<int32_t, int32_t>> found;
    for (int32_t i = 0; i < 8; i++)
      found.emplace_back(x + ::Frame::Utils::GameCommonUtils::GetTileOffsetVal(x % 2, i, 0),
                         y + ::Frame::Utils::GameCommonUtils::GetTileOffsetVal(x % 2, i, 1));
    return found;
  };
  EXPECT_EQ(neighbours(4, 7), (std::vector<std::pair<int32_t, int32_t>>{
                                  {5, 7}, {4, 8}, {3, 7}, {3, 6}, {4, 6}, {5, 6}, {3, 8}, {5, 8}}));
  EXPECT_EQ(neighbours(5, 7), (std::vector<std::pair<int32_t, int32_t>>{
                                  {6, 8}, {5, 8}, {4, 8}, {4, 7}, {5, 6}, {6, 7}, {4, 6}, {6, 6}}));

  Object& object = Object::Create();
  // The three scales and the three angles all differ, so axes that were mixed up while taking the
  // matrix apart would show.
  MathUtil::SetTransformFromMatrix(object, PoseMatrix({1, 2, 3}, FromEuler({10, 20, 30}), {1, 2, 3}));
  ExpectNear(object.LocalAngles(), {10, 20, 30});
  ExpectNear(object.LocalScale(), {1, 2, 3});
}

TEST_F(SceneUtilities, ColorsAndTheirCodes) {
  // Ranks from 1 to 19 have a colour; 0 and 20 are the first values outside and get the empty one.
  EXPECT_EQ(ColorUtil::GetGovernorRankColor(0), ColorUtil::GovernorAreaEmptyColor);
  EXPECT_EQ(ColorUtil::GetGovernorRankColor(1), ColorUtil::CreateColor(0xFFD700, 1));
  EXPECT_EQ(ColorUtil::GetGovernorRankColor(19), ColorUtil::CreateColor(0, 255, 255, 1));
  EXPECT_EQ(ColorUtil::GetGovernorRankColor(20), ColorUtil::GovernorAreaEmptyColor);
  EXPECT_EQ(ColorExtensions::ToUICode({1, 0, 0, 1}), "ff0000ff");
  // The first colour code decides which colour is exchanged, and all its occurrences change. Other
  // tags and other colours stay. In the next check g is no hexadecimal digit, so nothing counts as
  // a code.
  EXPECT_EQ(ColorExtensions::ChangeBBcode("[b][00ff00]a[-] [00ff00]b [0000ff]", "[FF0000]"),
            "[b][FF0000]a[-] [FF0000]b [0000ff]");
  EXPECT_EQ(ColorExtensions::ChangeBBcode("[00ff0g]", "x"), "[00ff0g]");
}

}  // namespace
}  // namespace HotFix_Project
