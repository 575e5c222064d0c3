// What comes and goes on the map by itself: effects of a fight, and the clouds over land that is not bought
// yet.
#include "engine/animation/Animator.h"
#include "engine/input/Picker.h"
#include "engine/scene/Object.h"
#include "map/draw/MapArmyBattleEffect.h"
#include "map/draw/MapObjResPool.h"
#include "map/draw/MapPiece.h"
#include "map/draw/MapResController.h"
#include "map/draw/MapSceneFogBlockRender.h"
#include "tests/map/ShownScene.h"

namespace HotFix_Project {

using Engine::Object;

// Steps a scene through time to see how long battle effects and fog clouds stay, and what becomes
// of their objects afterwards. Pass turns seconds into steps of 0.02, which the timed expectations
// rely on. The effect tests count shown and idle objects, while the FogBlock tests follow a cloud
// from Init through Select or UnLock back into MapObjResPool.
class MapEffects : public ShownMapScene {
 protected:
  static void Pass(double seconds) {
    // Rounded, because a quotient that comes out just under 30 would otherwise be cut to 29 steps.
    for (int32_t i = 0; i < std::lround(seconds / 0.02); i++) Step();
  }
};

TEST_F(MapEffects, PlayForTheirTimeAndAreUsedAgain) {
  MapArmyBattleEffect dust("Res/Prefabs/Effects/Map/map_fangzhi_dust.prefab", 1);
  dust.ShowEffect({2, 0, 0});
  Pass(0.5);
  dust.ShowEffect({4, 0, 0});
  EXPECT_EQ(dust.ShownCount(), 2u);
  // Now 1.1 seconds after the first and 0.6 after the second, so with a life of one second the
  // first alone has gone.
  Pass(0.6);
  EXPECT_EQ(dust.ShownCount(), 1u);
  Pass(0.5);
  EXPECT_EQ(dust.IdleCount(), 2u);
  for (int32_t i = 0; i < 10000; i++) {
    dust.ShowEffect({1, 0, 0});
    // A hundred play at once and then get time to end, so 10000 effects make do with the 100
    // objects counted below.
    if (i % 100 == 99) Pass(1.1);
  }
  EXPECT_EQ(dust.ShownCount(), 0u);
  EXPECT_EQ(dust.IdleCount(), 100u);
  // One that is ended while it plays is never shown twice.
  dust.ShowEffect({1, 0, 0});
  dust.Dispose();
  Pass(2);
  EXPECT_EQ(dust.IdleCount() + dust.ShownCount(), 0u);
}

TEST_F(MapEffects, AMissingTemplateShowsNothing) {
  Engine::LogCapture log;
  MapArmyBattleEffect none("Res/Prefabs/Effects/Map/none.prefab", 1);
  none.ShowEffect({0, 0, 0});
  EXPECT_EQ(none.ShownCount(), 0u);
  EXPECT_FALSE(log.lines.empty());
}

class FogBlock : public MapEffects {
 protected:
  static constexpr const char* path = MapResController::BlockEffectCloudPath;
  Object& Cloud() { return *render.TileRenderGo(); }
  bool IsPlaying() { return Cloud().GetBelow<Engine::Animator>()->IsEnabled(); }
  MapSceneFogBlockRender render;
};

TEST_F(FogBlock, StandsOverItsLandsAndRestsUnlessItIsTouched) {
  render.Init({12, {{10, 20}}});
  EXPECT_EQ(Cloud().Position(), Engine::Vector3(26, 0, 37));
  EXPECT_EQ(Cloud().name, "12");
  EXPECT_EQ(Cloud().tag, "FogBlock");
  EXPECT_FALSE(IsPlaying());
  render.Select(true);
  render.Select(false);
  Pass(0.5);
  // Chosen again 0.5 seconds after it was let go: the rest that was due from the first
  // Select(false) must not stop the animation now.
  render.Select(true);
  Pass(2);
  EXPECT_TRUE(IsPlaying());
  render.Select(false);
  render.Select(false);
  Pass(1.1);
  EXPECT_FALSE(IsPlaying());
}

// What lies under it there is not drawn.
TEST_F(FogBlock, LetsNothingThroughWhereItIsSolid) {
  render.Init({12, {{10, 20}}});
  const auto& piece = *Cloud().GetBelow<MapPiece>();
  const Engine::Rect& area = piece.sprite->area;
  const Engine::Image& picture = piece.sprite->texture->Pixels();
  // An empty rectangle would let the loops below pass without reading a pixel.
  ASSERT_LT(piece.solid.x, piece.solid.z);
  int32_t clear = 0;
  // solid holds shares of the sprite's area, with x and y for the low corner and z and w for the
  // high one. y counts from below but picture rows from above, so y 0 reads row height - 1.
  for (float y = area.y + area.height * piece.solid.y; y < area.y + area.height * piece.solid.w; y++)
    for (float x = area.x + area.width * piece.solid.x; x < area.x + area.width * piece.solid.z; x++)
      clear += picture.At(static_cast<int32_t>(x), picture.height - 1 - static_cast<int32_t>(y)).a < 1;
  EXPECT_EQ(clear, 0);
  render.SetLook(CloudLook::Mist);
  EXPECT_EQ(piece.solid, Engine::Vector4(0));
}

TEST_F(FogBlock, GoesWhenItIsBoughtAndServesAgain) {
  render.Init({1, {{10, 20}}});
  Engine::Ref<Object> cloud = &Cloud();
  render.UnLock();
  EXPECT_FALSE(cloud->GetBelow<Engine::Touchable>()->IsEnabled());
  Pass(1.9);
  EXPECT_TRUE(cloud->IsActiveInScene());
  Pass(0.2);
  EXPECT_FALSE(cloud->IsActiveInScene());
  EXPECT_EQ(MapObjResPool::IdleCount(path), 1);

  MapSceneFogBlockRender next;
  next.Init({2, {{30, 20}}});
  EXPECT_EQ(next.TileRenderGo(), cloud);
  EXPECT_TRUE(cloud->IsActiveInScene());
  // What UnLock switched off has to be on again when a pooled cloud is taken, or the next block
  // could not be touched.
  EXPECT_TRUE(cloud->GetBelow<Engine::Touchable>()->IsEnabled());
  next.OnDispose();
  // A second OnDispose must not hand the same cloud in twice, or two blocks could later be given
  // one object.
  next.OnDispose();
  EXPECT_EQ(MapObjResPool::IdleCount(path), 1);
}

TEST_F(FogBlock, ItsCloudFindsHomeWithoutIt) {
  auto shortLived = std::make_unique<MapSceneFogBlockRender>();
  shortLived->Init({1, {{10, 20}}});
  shortLived->UnLock();
  // The block is gone while its cloud still has two seconds to fade, so the way back to the pool
  // must not lead through the block.
  shortLived = nullptr;
  Pass(2.1);
  EXPECT_EQ(MapObjResPool::IdleCount(path), 1);
}

}  // namespace HotFix_Project
