/*
 * Checks a camera's conversions between world, viewport and screen, where its rays meet the
 * ground, which camera counts as the main one, and the order in which draw items come out of
 * sorting. The tests share one camera on a screen of 1000 by 500, and the fixture resets the
 * globals afterwards, so that tags and objects do not reach the next test.
 */
#include <gtest/gtest.h>

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

class Cameras : public testing::Test {
 protected:
  Cameras() : camera(Object::Create("Camera").Add<Camera>()) {
    TheDevice().screenWidth = 1000;
    TheDevice().screenHeight = 500;
  }
  ~Cameras() override { ResetGlobals(); }
  Camera& camera;
};

template <class Vector>
void ExpectClose(Vector found, Vector expected) {
  EXPECT_NEAR(glm::distance(found, expected), 0, 2e-3);
}

}  // namespace

TEST_F(Cameras, PointsGoToTheScreenAndBack) {
  camera.object.SetPosition({3, 10, -5});
  camera.object.SetLocalAngles({40, 25, 0});
  for (bool orthographic : {false, true}) {
    for (Rect viewport : {Rect{0, 0, 1, 1}, Rect{0.5f, 0.25f, 0.5f, 0.75f}}) {
      camera.orthographic = orthographic;
      camera.viewport = viewport;
      for (Vector3 screen : {Vector3(500, 250, 12), Vector3(10, 490, 3), Vector3(770, 60, 40)}) {
        Vector3 world = camera.ScreenToWorld(screen);
        ExpectClose(camera.WorldToScreen(world), screen);
        // The same as what the chip makes of it.
        Vector4 drawn = camera.Projection() * camera.View() * Vector4(world, 1);
        // Dividing by w gives coordinates from -1 to 1, and half of that plus 0.5 gives the
        // viewport's 0 to 1: -1 becomes 0, and 0 becomes 0.5.
        ExpectClose(Vector2(drawn) / drawn.w / 2.0f + 0.5f, Vector2(camera.WorldToViewport(world)));
        // And on the ray through the point.
        Ray ray = camera.ScreenRay(Vector2(screen));
        // The cross product of parallel vectors is zero, wherever along the ray the point lies.
        ExpectClose(glm::cross(Normalized(world - ray.origin), ray.direction), Vector3(0));
      }
    }
  }
}

TEST_F(Cameras, RaysMeetTheGroundWhereOneLooks) {
  camera.object.SetPosition({0, 10, -10});
  camera.object.SetLocalAngles({45, 0, 0});
  Ray ray = camera.ScreenRay({500, 250});
  // From ten up and ten back, looking down by 45 degrees, the middle of the screen meets the
  // ground at the origin.
  ExpectClose(ray.At(Plane{}.Hit(ray)), Vector3(0));
  EXPECT_GT(camera.ScreenRay({600, 250}).direction.x, 0);
  EXPECT_LT(camera.WorldToViewport({0, 10, -20}).z, 0);  // behind it
}

TEST_F(Cameras, TheMainOneIsTheFirstThatIsLive) {
  EXPECT_EQ(Camera::Main(), nullptr);
  camera.object.tag = "MainCamera";
  Camera& other = Object::Create().Add<Camera>();
  other.object.tag = "MainCamera";
  other.depth = -1;
  EXPECT_EQ(Camera::Main(), &camera);
  // The lower depth puts the later camera first in the list, yet does not make it the main one.
  EXPECT_EQ(Camera::All(), (std::vector<Camera*>{&other, &camera}));
  camera.SetEnabled(false);
  EXPECT_EQ(Camera::Main(), &other);
}

TEST_F(Cameras, ItemsAreDrawnInTheirOrder) {
  constexpr int32_t solid = 2000, transparent = 3000;
  struct Row {
    const char* name;
    int32_t queue, sortingLayer, order;
    float distance;
    int32_t layer = 0;
  };
  const Row rows[] = {
      {"late queue", transparent + 1, -5, -5, 9},
      {"near glass", transparent, 0, 0, 2},
      {"far glass", transparent, 0, 0, 5},
      {"far glass again", transparent, 0, 0, 5},
      {"far wall", solid, 0, 0, 5},
      {"near wall", solid, 0, 0, 2},
      {"higher order", transparent, 0, 1, 9},
      {"higher layer", transparent, 1, 0, 9},
      {"unseen", solid, 0, 0, 1, 7},
  };
  std::vector<DrawItem> items;
  for (const Row& row : rows) {
    DrawItem item;
    item.mesh = &Mesh::Quad();
    item.queue = row.queue;
    item.sortingLayer = row.sortingLayer;
    item.order = row.order;
    item.toWorld[3].z = row.distance;
    item.layer = row.layer;
    items.push_back(item);
  }
  camera.cullingMask = ~(1 << 7);
  std::vector<std::string> names;
  // The sorted pointers lead into items, so their distance from its start is also the index of the
  // row.
  for (const DrawItem* item : SortDrawItems(items, camera)) names.push_back(rows[item - items.data()].name);
  // Solid things come near first, transparent ones far first, and equals keep their order. The
  // queue outweighs layer and order: the late one has -5 for both and is still last.
  EXPECT_EQ(names, (std::vector<std::string>{"near wall", "far wall", "far glass", "far glass again",
                                             "near glass", "higher order", "higher layer", "late queue"}));
}
