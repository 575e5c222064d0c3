// Soldiers in the player's hand.
#include "map/camera/MapCameraController.h"
#include "map/draw/MapPiece.h"
#include "map/flow/MapLeader.h"
#include "tests/offline/island/Island.h"

namespace HotFix_Project::VQD {
namespace {

// Picks soldiers up and puts them down by calling the controller that a finger would reach, and
// checks who stands where afterwards. A drag runs through start, move and end in that order, and
// its outcome is read from the lands and from the save, not from what the calls return. Further
// tests find out whom a finger means by a ray from the camera, and how a drag gets on with chests
// and with marches that start by themselves.
class Merge : public Island {
 protected:
  // The end of a drag returns true even where the soldier isn't taken and goes back, so these
  // assertions say nothing about the outcome.
  static void Drag(const NpcLand& from, const NpcLand& to) {
    SynthesisController& hand = *Manager().synthesisCtrl;
    ASSERT_TRUE(hand.TryStartDragSoldier(from.index));
    ASSERT_TRUE(hand.TryDragSoldier(to.index, to.Center()));
    ASSERT_TRUE(hand.TryEndDragSoldier(to.index, to.Center()));
  }
  static int32_t IdOn(const NpcLand& land) {
    return land.ownerSoldier ? land.ownerSoldier->soldierInfo->meta->id : 0;
  }
};

TEST_F(Merge, TwoOfAKindBecomeOneAndOthersChangePlaces) {
  Enter();
  // The order has to be that of the lands in `places` below, which is indexed with it.
  enum Place { Other, Free, Home, City, Wild, Village };
  struct Case {
    const char* name;
    int32_t dragged, other;
    Place to;
    int32_t ceiling;                  // the best that the city hall allows
    int32_t idThere, idWhereItStood;  // afterwards
    const char* told = nullptr;       // why not
  };
  constexpr int32_t rider = 201, best = 112;
  // In the first case 101 is dropped on another 101 with a ceiling of 12: 102 stands there
  // afterwards, and 0, nobody, where the dragged one stood. Where 101 is dropped on 201 they
  // change places, so 201 stands on the dragged one's land.
  const Case cases[] = {
      {"they merge", militia, militia, Other, 12, militia + 1, 0},
      {"the city hall is too small", militia, militia, Other, 1, militia, militia, "tipsMerge001"},
      {"different ones", militia, rider, Other, 12, militia, rider},
      {"different levels", militia, militia + 1, Other, 12, militia, militia + 1},
      {"nothing is better than the best", best, best, Other, 13, best, best, "tipsMerge002"},
      {"to a free land", militia, rider, Free, 12, militia, 0},
      {"to its own land", militia, rider, Home, 12, militia, militia},
      {"to the city's ground", militia, rider, City, 12, 0, militia, "tipCantStandThere"},
      {"to a village", militia, rider, Village, 12, 0, militia, "tipStandsNobodyThere"},
      {"to a land that isn't the player's", militia, rider, Wild, 12, 0, militia, "tipCantStandThere"},
  };
  NpcLand* village = nullptr;
  for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
    if (!village && Manager().mapCtrl->IsMapResPoint(index)) village = land;
  ASSERT_TRUE(village);
  // The village is made the player's first, so that a soldier is refused there because it is a
  // village and not because it belongs to somebody else.
  Manager().mapCtrl->OccupiedLandSuccess(village);
  std::string told;
  HearNotices(told);
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    SGameConfig::mergeLevel = test.ceiling;
    PlayerSoldier& dragged = AddSoldier(test.dragged);
    PlayerSoldier& other = AddSoldier(test.other);
    NpcLand& from = *dragged.GetPlaceholderLand();
    NpcLand& otherLand = *other.GetPlaceholderLand();
    NpcLand* freeLand = &Land(firstFreeLand);
    // Searched only after both soldiers have their places, since either of them may have been
    // given the first free land.
    for (int32_t i = firstFreeLand; freeLand->ownerSoldier; i++) freeLand = &Land(i);
    NpcLand* const places[] = {&otherLand, freeLand, &from, &Land(0), &Land(firstWildLand), village};
    NpcLand& to = *places[test.to];

    Drag(from, to);
    EXPECT_EQ(IdOn(to), test.idThere);
    EXPECT_EQ(IdOn(from), test.idWhereItStood);
    EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0);
    if (test.told) {
      EXPECT_EQ(told, MetaDemo_Key::GetStrByKey(test.told));
    }
    // The save says the same, and everybody stands where he belongs.
    for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier()) {
      const NpcLand& land = *soldier->GetPlaceholderLand();
      EXPECT_EQ(land.ownerSoldier, soldier);
      EXPECT_LT(glm::distance(soldier->Position(), land.Center()), 0.01f);
      // Records are stored by the land's index, so a soldier who moved without his record would be
      // missed here. Comparing the counts below finds a record left behind by one who merged.
      const auto* saved = Save().soldierList.Find(Engine::ToText(land.index));
      ASSERT_TRUE(saved);
      EXPECT_EQ((*saved)->metaId, soldier->soldierInfo->meta->id);
    }
    EXPECT_EQ(Save().soldierList.Count(), Manager().actorCtrl->AllPlayerSoldier().Count());
    // A copy, because Dismiss takes soldiers out of the controller's own list while this loop
    // runs. The next case then begins with nobody on the island.
    auto all = Manager().actorCtrl->AllPlayerSoldier();
    for (const auto& [uid, soldier] : all) Dismiss(*soldier);
  }
}

TEST_F(Merge, TheHurtDontMerge) {
  Enter();
  SGameConfig::mergeLevel = 12;
  PlayerSoldier& dragged = AddSoldier(militia);
  PlayerSoldier& other = AddSoldier(militia);
  // One point of damage is enough to prevent the merge. Otherwise they would fit: the same kind
  // and level, below the ceiling.
  other.TakeDamage(1);
  NpcLand& from = *dragged.GetPlaceholderLand();
  NpcLand& to = *other.GetPlaceholderLand();
  std::string told;
  HearNotices(told);
  Drag(from, to);
  EXPECT_EQ(told, MetaDemo_Key::GetStrByKey("tipMergeHurt"));
  // Compared by address, since both have the same id and a change of places couldn't be told from
  // standing still.
  EXPECT_EQ(from.ownerSoldier, &other);
  EXPECT_EQ(to.ownerSoldier, &dragged);
}

TEST_F(Merge, AFingerMeansWhomItIsOnThoughAHatMayCoverHisFeet) {
  Enter();
  // The three stand on lands 10, 11 and 12. The last of these is wild and has to be conquered
  // before somebody is put there.
  Manager().mapCtrl->OccupiedLandSuccess(&Land(firstWildLand));
  constexpr int32_t rider = 202, column = firstWildLand - 2;
  std::vector<PlayerSoldier*> soldiers;
  for (int32_t id : {militia, rider, militia}) soldiers.push_back(&AddSoldier(id));
  for (size_t i = 0; i < soldiers.size(); i++) Manager().actorCtrl->PutOnLand(*soldiers[i], Land(column + i));
  const Engine::Camera& eye = *UIManager::GetInst()->MainCamera();
  MapManager::Instance().cameraCtrl->SetCameraToPos(Land(column).landPos.x, Land(column).landPos.y);
  Pass(1);
  for (const PlayerSoldier* soldier : soldiers) {
    const Engine::Bounds body = soldier->rootTr->GetBelow<MapPiece>(true)->WorldBounds();
    // Below the middle of the body by 30 percent of its half height, where the hat of a neighbour
    // may lie over it.
    const Engine::Vector3 belt = body.center - MapPiece::up * body.extents.y * 0.3f;
    const auto meant = TheMapLeader().FindFigure(eye.ScreenRay(eye.WorldToScreen(belt)));
    EXPECT_EQ(meant, soldier->GetPlaceholderLand()->landPos);
  }
  // So does the chest behind the last one.
  const NpcLand& behind = Land(column + 3);
  Manager().dropCtrl->AddChestDrop(behind.index, behind.Center(), 70);
  Pass(2);
  Engine::Object& chest = *Engine::Object::FindInScene("ChestContainer/" + Engine::ToText(behind.index));
  const Engine::Vector3 lock = chest.GetBelow<MapPiece>(true)->WorldBounds().center;
  const Engine::Ray ray = eye.ScreenRay(eye.WorldToScreen(lock));
  EXPECT_TRUE(TheMapLeader().FindFigure(ray)) << "his hat covers it";
  // The same ray has just found a soldier. With the chest given as the object that was touched it
  // must find none, so that the tap is left to the chest.
  EXPECT_FALSE(TheMapLeader().FindFigure(ray, {.object = &chest, .distance = 1000}));
}

TEST_F(Merge, ASoldierOpensTheChestOnWhichHeIsPut) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  NpcLand& land = Land(firstFreeLand + 1);
  ASSERT_FALSE(land.ownerSoldier);
  Manager().dropCtrl->AddChestDrop(land.index, land.Center(), 700);
  Pass(2);
  // Read right before the drag, and no time passes until the gold is compared, so the difference
  // is the chest's 700 and nothing earned meanwhile.
  const int64_t before = Save().gold;
  Drag(*soldier.GetPlaceholderLand(), land);
  EXPECT_EQ(Save().chestList.Count(), 0);
  EXPECT_EQ(Save().gold, before + 700);
}

TEST_F(Merge, ASoldierInTheHandStartsNoMarch) {
  // Begin sets this limit to 0, which keeps soldiers from marching without an order. This test
  // needs them to go by themselves.
  Setting().autoAttackLimit = 100;
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia + 2);
  NpcLand& home = *soldier.GetPlaceholderLand();
  ASSERT_TRUE(Manager().synthesisCtrl->TryStartDragSoldier(home.index));
  Pass(3);
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0);
  // He is put back on his own land, which changes nothing but that he is free to go. Within a
  // second he marches, after three in the hand without a march.
  Manager().synthesisCtrl->TryEndDragSoldier(home.index, home.Center());
  Pass(1);
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 1) << "it goes when it is put down";
  EXPECT_FALSE(Manager().synthesisCtrl->TryStartDragSoldier(home.index)) << "and can't be picked up then";
}

}  // namespace
}  // namespace HotFix_Project::VQD
