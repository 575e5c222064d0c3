// What a player sees of a fight on a server's map, and of what he finds there.
#include <set>

#include "engine/animation/Animator.h"
#include "engine/draw/Particles.h"
#include "engine/scene/World.h"
#include "features/world/MapArmyController.h"
#include "features/world/MapBattles.h"
#include "map/draw/ActorAnimController.h"
#include "map/grid/MapUtils.h"
#include "schema/messages/battle.h"
#include "tests/features/ServerMap.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

// Puts one army, "march", into the player's state and walks it two cells before a test body runs.
// The tests then hand server messages straight to MapServerView, let frames pass, and judge by
// which figures and particles are active in the scene, not by stored data. Frame counts matter:
// they decide whether a check lands inside a fight or after it.
class Battles : public ServerMap {
 protected:
  Battles() {
    UpdateState(R"({"armyModule": {"armyMap": {"datas": {
        "march": {"id": "march", "state": 1, "heroMetaId": 1001, "soldiers": {"datas": {"101": 50}}}}}}})");
    March({734, 744}, {736, 744});
    Frame(100);
  }
  static void March(Engine::Vector2Int from, Engine::Vector2Int to) {
    ServerMap::March({.heroMetaId = 1001, .speed = 9}, from, to);
  }
  // Figures switched off in the scene don't count, so 0 can also mean that a fight isn't drawn.
  static size_t Fighters() {
    size_t count = 0;
    for (const auto* figure : Engine::TheWorld().FindComponents<ActorAnimController>())
      count += figure->AnimState() == ActorAnimController::State::attack && figure->object.IsActiveInScene();
    return count;
  }
  // What rises from the place: a star, a skull, gold.
  static bool Shows(const std::string& sign) {
    return std::ranges::any_of(Engine::TheWorld().FindComponents<Engine::ParticleSystem>(),
                               [&](const auto* particles) {
                                 return particles->sprite && particles->sprite->name.ends_with(sign) &&
                                        particles->object.IsActiveInScene();
                               });
  }
};

// Cut down to whole frames. The first test looks a quarter of it after the stroke, amid the fight,
// and again at 1.25 of it, when the fight has to be over.
constexpr auto fight = static_cast<int32_t>(MapBattles::length * 50);  // in frames

TEST_F(Battles, AreFoughtBeforeAnybodyHearsHowTheyEnded) {
  for (const bool win : {true, false}) {
    SCOPED_TRACE(win);
    March({734, 744}, {736, 744});
    Frame(100);
    MapServerView::Receive(GcBattleStroke{.armyId = "march", .win = win, .x = 736, .y = 744});
    // The way home has to wait for the fight: a quarter into it, all figures are still expected at
    // blows.
    March({736, 744}, {734, 744});  // a server that doesn't wait sends it home at once
    Frame(fight / 4);
    EXPECT_EQ(Fighters(), 6) << "a leader and two soldiers, and three who defend the land";
    const char* how = win ? "star" : "skull";
    // Just this round's sign is asked for, so a star left from the round won can't disturb the
    // round lost.
    EXPECT_FALSE(Shows(how));
    Frame(fight);
    EXPECT_EQ(Fighters(), 0);
    EXPECT_TRUE(Shows(how));
  }
}

// Ways are straight, and cross walls and lakes.
TEST_F(Battles, AreReachedThroughADoorAndByShip) {
  const Engine::Vector3 hall = MapUtils::GridPosToWorldPos(734, 744, true);
  // The lake lies on the straight way: 4 of the 6 steps in x take 2 of the 3 in y, which leads
  // from 734, 744 through 730, 742.
  const Engine::Vector2Int lake(730, 742), shore(728, 741);
  std::vector<uint8_t> terrain(2 * 1500 * 1500);
  terrain[2 * static_cast<size_t>(MapUtils::GetIndexFromGrid(lake))] = 16;
  scene.UpdateMapData(terrain);
  March({734, 744}, shore);
  const Engine::Object& army = *Engine::Object::FindInScene("march");
  auto isAboard = [] { return Engine::Object::FindInScene("Ferry") != nullptr; };
  float besideTheDoor = 0;
  bool hasSailed = false;
  const Engine::Vector3 end = MapUtils::GridPosToWorldPos(shore.x, shore.y, true);
  // Ends on arrival or after 500 frames; the last check tells which.
  for (int32_t frame = 0; frame < 500 && glm::distance(army.Position(), end) > 0.1f; frame++) {
    Frame();
    const Engine::Vector3 way = army.Position() - hall;
    // Sideways drift counts while the army is between 2.4 and 2.9 from its starting cell along x,
    // on either side, and the greatest is kept.
    if (std::abs(way.x) > 2.4f && std::abs(way.x) < 2.9f)
      besideTheDoor = std::max(besideTheDoor, std::abs(way.z));
    hasSailed |= isAboard();
  }
  EXPECT_LT(besideTheDoor, 0.2f);
  EXPECT_TRUE(hasSailed);
  EXPECT_FALSE(isAboard());
  EXPECT_LT(glm::distance(army.Position(), end), 0.1f);
}

// Whoever was out of sight goes on with what he does, and doesn't stand around.
TEST_F(Battles, AndMarchesLookTheSameAfterAGlanceFromHighAbove) {
  March({734, 744}, {754, 750});
  auto lookFrom = [](float distance) {
    auto& vision = MapManager::Instance().cameraCtrl->CameraVision();
    // The step is worked out from the present distance, so the same call serves from whatever
    // height came before.
    vision.OnZoom((distance - vision.visionDistanceXFov) / vision.zommSpeed);
    vision.CameraPosChange();
    Frame(5);
  };
  auto clips = [] {
    // A multiset keeps equal names apart, so a missing soldier is noticed even if another plays
    // the same clip.
    std::multiset<std::string> names;
    for (const auto* figure : Engine::TheWorld().FindComponents<ActorAnimController>())
      if (figure->object.IsActiveInScene() && figure->Anim()->Current())
        names.insert(figure->Anim()->Current()->name);
    return names;
  };
  lookFrom(1000);
  const auto before = clips();
  // Without this, two empty sets would also count as equal at the end.
  EXPECT_EQ(before.size(), 3);
  lookFrom(3900);
  EXPECT_TRUE(clips().empty());
  lookFrom(1000);
  EXPECT_EQ(clips(), before);
}

TEST_F(Battles, OutOfSightAreOverAtOnce) {
  MapManager::Instance().cameraCtrl->MoveToTarget({1034, 344}, false);
  Frame(100);
  MapServerView::Receive(GcBattleStroke{.armyId = "march", .win = true, .x = 736, .y = 744});
  Frame(20);
  EXPECT_EQ(Fighters(), 0);
  // Asks whether the particles are active in the scene, not whether the camera sees them.
  EXPECT_TRUE(Shows("star"));
}

TEST_F(Battles, AFindHasItsMomentToo) {
  MapServerView::Receive(GcMapDrop{.x = 735, .y = 746, .currency = {{10, 800}}});
  Frame(20);
  EXPECT_TRUE(Shows("gold"));
}

}  // namespace
}  // namespace HotFix_Project
