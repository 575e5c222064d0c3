// What flies over the map, the ways of marches, and characters drawn picture by picture.
#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/UpdateManager.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"
#include "map/draw/AutoAnimator.h"
#include "map/draw/MapLineController.h"
#include "map/draw/ParabolaSimulation.h"
#include "map/draw/Trajectory.h"
#include "tests/map/Scene.h"

namespace HotFix_Project {

using Engine::Object;
using Engine::Vector3;

// Checks where things are after a given time: thrown objects, arrows, march lines, batched meshes
// and animated sprites. The flight tests run steps and read positions. The drawing tests call
// drawn, which runs a step and the late update before it collects the draw items, so that changes
// made since the last call are in them. Calling drawn therefore also moves time on.
class MapFlights : public MapScene {
 protected:
  static void Pass(double seconds) {
    for (int32_t i = 0; i < std::lround(seconds / 0.02); i++) Step();
  }
  static std::vector<Engine::DrawItem> drawn() {
    Step();
    UpdateManager::LateUpdate();
    return Engine::CollectDrawItems();
  }
  Object& object = Object::Create("Stone");
};

TEST_F(MapFlights, ThrowThingsInHighArcsFromPointToPoint) {
  auto& flight = object.Add<ParabolaSimulation>();
  flight.enableRotSimulation = false;
  flight.detonateDelay = 0.5f;
  flight.target = {{30, 0, 0}, {30, 0, 15}};
  int32_t arrived = 0;
  flight.TargetOnArriveHandler = [&] { arrived++; };
  flight.StartMove();
  // Up to a height of 10 and down again under a gravity of 9.81 takes 2 * sqrt(2 * 10 / 9.81) =
  // 2.856 seconds.
  EXPECT_NEAR(flight.FlightDuration(), 2.856f, 0.01f);
  EXPECT_NEAR(glm::distance(flight.SamplePosition(0.5f), Vector3(15, 10, 0)), 0, 0.001f);
  Pass(2.9);
  EXPECT_EQ(object.Position(), Vector3(30, 0, 0));
  // That makes 3.2 seconds, while the delay of 0.5 after landing lasts until 3.356, so the second
  // flight has not begun.
  Pass(0.3);
  EXPECT_EQ(object.Position(), Vector3(30, 0, 0)) << "rests where it landed";
  Pass(1);
  EXPECT_GT(object.Position().z, 1);
  // The handler is for the last target; landing at the first one has not called it.
  EXPECT_EQ(arrived, 0);
  Pass(3);
  EXPECT_EQ(object.Position(), Vector3(30, 0, 15));
  EXPECT_EQ(arrived, 1);

  flight.target = {{30, 5, 15}};
  // There is no distance along the ground, so the object stays where it is, yet the arrival is
  // still reported once the delay is over.
  flight.StartMove();  // straight up is no way to throw
  Pass(0.6);
  EXPECT_EQ(object.Position(), Vector3(30, 0, 15));
  EXPECT_EQ(arrived, 2);
}

TEST_F(MapFlights, ShootArrowsThatRiseFallAndArriveOnce) {
  Trajectory arrow(&object);
  int32_t arrived = 0;
  arrow.finishCallBack = [&] { arrived++; };
  arrow.speed = 13;
  // 13 units at a speed of 13 take one second. The first 25 steps of 0.02 lead to the middle of
  // the flight, and the 40 after them run past its end, where the arrow must stay and report a
  // single arrival.
  arrow.Fire({0, 1, 0}, {0, 1, -13});
  EXPECT_NEAR(object.Angles().x, 315, 0.01f) << "its head is up";
  for (int32_t i = 0; i < 25; i++) {
    Step();
    arrow.Update();
  }
  EXPECT_NEAR(object.Position().y, 1 + 1.67f, 0.01f);
  for (int32_t i = 0; i < 40; i++) {
    Step();
    arrow.Update();
  }
  EXPECT_NEAR(glm::distance(object.Position(), Vector3(0, 1, -13)), 0, 0.001f);
  EXPECT_EQ(arrived, 1);
  // Degrees from the z axis towards x: atan2(1, -1) is 135, and the way along negative x gives -90
  // rather than 270.
  EXPECT_FLOAT_EQ(Trajectory::GetAngleToStop({0, 0, 0}, {1, 0, -1}), 135);
  EXPECT_FLOAT_EQ(Trajectory::GetAngleToStop({0, 0, 0}, {-1, 0, 0}), -90);
  EXPECT_EQ(BezierUtil::GetMiddlePosition({0, 0, 0}, {50, 0, 0}), Vector3(25, 10, 0));
  // A quadratic curve at its half is 0.25 * start + 0.5 * middle + 0.25 * end, so x is 0.5 + 0.5 =
  // 1 and y is 0.5 * 2 = 1.
  EXPECT_EQ(BezierUtil::LerpPosition({0, 0, 0}, {1, 2, 0}, {2, 0, 0}, 0.5f), Vector3(1, 1, 0));
}

TEST_F(MapFlights, DrawWaysThatAreCutWhereTheViewEnds) {
  ::Frame::Entrance::CreateEntrance();
  MapLineController lines;
  MapLineViewModel way = lines.GetMapLineViewModel("way");
  way.startPos = {10, 0, 10};
  way.endPos = {10, 0, 1000};
  Engine::LogCapture quiet;  // the lines' materials are no part of this test
  lines.CreateShowLine(way);
  ASSERT_EQ(drawn().size(), 1u);
  // The fields around the view reach to the tile 45.
  const Engine::Vertex corner = drawn()[0].mesh->vertices[2];
  // Tiles are two units wide, so tile 45 lies at 90. From the start at 10 that leaves a length of
  // 80, and divided by the width of 0.2 it gives a texture coordinate of 400.
  EXPECT_NEAR(corner.position.z, 90, 0.001f);
  EXPECT_NEAR(corner.texture.x, 80 / 0.2f, 0.01f) << "its arrows are as long as it is wide";
  EXPECT_EQ(lines.GetMapLineViewModel("way").endPos, way.endPos) << "all of the way is still known";
  lines.SetView({0, 1}, 700);
  EXPECT_NEAR(drawn()[0].mesh->vertices[2].position.z, 120, 0.001f) << "the view has moved on";

  // The same id replaces the line that is shown instead of adding a second one, and removing it
  // twice leaves the count at 0.
  lines.CreateShowLine(way);
  EXPECT_EQ(lines.ShownCount(), 1);
  lines.RemoveShowLine("way");
  lines.RemoveShowLine("way");
  EXPECT_EQ(lines.ShownCount(), 0);
  EXPECT_TRUE(drawn().empty());
}

TEST_F(MapFlights, DrawAllWaysAtOnceWithArrowsThatRunToTheirEnds) {
  ::Frame::Entrance::CreateEntrance();
  MapLineController lines;
  Engine::LogCapture quiet;
  for (int32_t i = 0; i < 500; i++)
    lines.CreateShowLine(
        {.id = Engine::ToText(i), .startPos = {i % 50, 0, 0}, .endPos = {0, 0, 20}, .dir = i % 2 ? 1 : -1});
  const std::vector<Engine::DrawItem> items = drawn();
  // One item for each direction: odd numbers have dir 1 and even ones -1, so a mesh holds 250 ways
  // of four corners.
  ASSERT_EQ(items.size(), 2u);
  for (const Engine::DrawItem& item : items) {
    const std::vector<Engine::Vertex>& band = item.mesh->vertices;
    EXPECT_EQ(band.size(), 250u * 4);
    // The texture moves by the step, so what is seen runs the other way along the numbers of its places.
    const bool growsToTheEnd = band[0].position.z < band[2].position.z;
    EXPECT_EQ(item.values->floats.Get("_Step") > 0, growsToTheEnd);
  }
}

TEST_F(MapFlights, DrawBatchesWhileTheyAreActiveAndThere) {
  struct Stones : BaseBatchRender {
    std::vector<Engine::Matrix> places{3, Engine::Matrix(1)};
    bool isActive = true;
    Stones() {
      mesh = &Engine::Mesh::Quad();
      // Three places in batches of two make two draw items, 2 + 1, so both renders together give
      // four.
      BatchCount = 2;
    }
    bool IsActive() const override { return isActive; }
    const std::vector<Engine::Matrix>& BatchMatrix4x4() const override { return places; }
    const Engine::PropertyBlock* BatchMatBlock() const override { return nullptr; }
  };
  auto stones = std::make_unique<Stones>();
  Stones others;
  for (Stones* batch : {stones.get(), &others}) BatchRenderManager::Instance().AddBathRender(batch);
  EXPECT_EQ(drawn().size(), 4u);
  others.isActive = false;
  EXPECT_EQ(drawn().size(), 2u);
  // It is destroyed without being taken out of the manager first, so its end alone must remove it;
  // a pointer left behind would be used in the next frame.
  stones.reset();
  EXPECT_TRUE(drawn().empty());
  others.isActive = true;
  BatchRenderManager::Instance().Clear();
  EXPECT_TRUE(drawn().empty());
}

TEST_F(MapFlights, PlayThePicturesOfWhatACharacterDoes) {
  using namespace Game::Sprite;
  Object& character = Object::Create("character_archer(Clone)");
  Object& picture = Object::Create("Picture", &Object::Create("Body", &character));
  // Kept inactive until the sprites are in the list, so that the animator does not start with an
  // empty one.
  picture.SetActive(false);
  auto& renderer = picture.Add<Engine::SpriteRenderer>();
  auto& animator = picture.Add<AutoAnimator>();
  for (const char* name :
       {"character_archer_move_left_1", "character_archer_move_left_3", "character_archer_idle_up_1"})
    animator.m_arrSubSprite.push_back(&Engine::Sprite::Create(name, Engine::Texture::White(), {0, 0, 1, 1}));
  picture.SetActive(true);
  std::string seen;
  for (int32_t i = 0; i < 13; i++) {
    Step();
    // Notes the last digit of a picture when it differs from the one noted before. The result 131
    // shows that 3 follows 1 where 2 is missing, and that the row then begins again.
    if (!seen.ends_with(renderer.sprite->name.back())) seen += renderer.sprite->name.back();
  }
  EXPECT_EQ(seen, "131") << "twelve in a second; the missing one is passed over";
  EXPECT_TRUE(animator.HasState(SpriteAnimStateEnum::ANIM_MOVE, SpriteDirectionEnum::W));
  EXPECT_FALSE(animator.HasState(SpriteAnimStateEnum::ANIM_DIE, SpriteDirectionEnum::W));
  animator.SwitchState(SpriteAnimStateEnum::ANIM_STAND, SpriteDirectionEnum::N);
  Step();
  EXPECT_EQ(renderer.sprite->name, "character_archer_idle_up_1");
  Engine::LogCapture log;
  // There is no picture for an attack, so the animator keeps the one it has and logs the call.
  animator.SwitchState(SpriteAnimStateEnum::ANIM_ATTACK, SpriteDirectionEnum::N);
  Step();
  EXPECT_EQ(renderer.sprite->name, "character_archer_idle_up_1");
  EXPECT_TRUE(log.Contains("SwitchState"));
}

}  // namespace HotFix_Project
