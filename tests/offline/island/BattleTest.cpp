// Marches, the fights at their end, and what follows from them.
#include <set>

#include "engine/draw/SceneText.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "map/draw/MapCityUtils.h"
#include "map/draw/MapPiece.h"
#include "map/flow/MapLeader.h"
#include "map/menus/MapPopupMenuController.h"
#include "tests/offline/island/Island.h"

namespace HotFix_Project::VQD {
namespace {

TEST_F(Island, AFightIsOneExchangeOfBlowsThatMayBeDoubled) {
  Enter();
  // One fight: the soldier's kind, the strength left to the land, the chances of a double blow on
  // either side, and whether the land falls and the soldier survives. The chances are 0 or 10000,
  // so nothing is left to luck.
  struct Case {
    const char* name;
    int32_t soldier;
    int64_t land;
    int32_t doubleBlow, doubleAnswer;  // chances out of 10000
    bool falls, survives;
    double frame = 0.05;
  };
  // A land falls when the blow is at least its strength: 100 doubled beats 150 but not 250. The
  // soldier survives when the answer is less than his own strength: 225 stands a doubled 100, but
  // not a doubled 120, which is 240.
  constexpr int32_t weak = militia, strong = militia + 1;  // 100 and 225
  // A land that falls still answers with all that it had.
  const Case cases[] = {{"the stronger wins", strong, 100, 0, 0, true, true},
                        {"as strong as the land", weak, 100, 0, 0, true, false},
                        {"a double blow is enough", weak, 150, 10000, 0, true, false},
                        {"a double blow is not enough", weak, 250, 10000, 0, false, false},
                        {"a double answer that he survives", strong, 100, 0, 10000, true, true},
                        {"a double answer that he doesn't survive", strong, 120, 0, 10000, true, false},
                        {"a window that gets one picture a second", strong, 100, 0, 0, true, true, 1}};
  int32_t listIndex = firstWildLand;
  for (const Case& fight : cases) {
    SCOPED_TRACE(fight.name);
    SGameConfig::criticalAttack = fight.doubleBlow;
    SGameConfig::criticalEnemyAttack = fight.doubleAnswer;
    PlayerSoldier& soldier = AddSoldier(fight.soldier);
    const NpcLand& home = *soldier.GetPlaceholderLand();
    // Each case has a wild land of its own, as one that fell in an earlier case can't be attacked
    // again.
    NpcLand& land = Land(listIndex++);
    // Taking away all but the wanted number sets the strength exactly, whatever the land's row
    // says. Several tests below use the same step.
    land.TakeDamage(land.CurPower() - fight.land);

    Attack(land);
    EXPECT_EQ(Manager().armyCtrl->MarchCount(), 1);
    Pass(25, fight.frame);
    EXPECT_EQ(land.LandData() != nullptr, fight.falls);
    EXPECT_EQ(!soldier.IsDead(), fight.survives);
    EXPECT_EQ(Save().landList.Contains(Engine::ToText(land.index)), fight.falls);
    // Soldiers are saved under the index of the land they live on, not under that of the land they
    // attack.
    const auto& saved = Save().soldierList.At(Engine::ToText(home.index));
    EXPECT_EQ(saved->hp, fight.survives ? soldier.Power() : 0) << "the beaten wait for their treatment";
    // Nothing is left of the march, and everybody is home.
    EXPECT_TRUE(soldier.CheckIsStandState());
    EXPECT_LT(glm::distance(soldier.Position(), home.Center()), 0.2f);
    EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0);
    EXPECT_EQ(Manager().actorCtrl->ArmyMarchCount(), 0);
    EXPECT_TRUE(land.GetAttackerList().empty());
    EXPECT_EQ(land.CurPower(), fight.falls ? 0 : land.Power()) << "a land that rests heals";
    for (const Engine::Object* defender : Engine::Object::FindAllByTag("NPC"))
      EXPECT_EQ(!fight.falls, defender->IsActiveInScene() &&
                                  land.landPos == MapUtils::WorldPosToGridPos(defender->Position()));
    Dismiss(soldier);
  }
}

TEST_F(Island, WhoHoldsALandWithinReachIsSeenThereWithHisStrength) {
  Enter();
  // Finds the number that stands over a land by its place on the grid, since the labels have no
  // link to their land. An empty answer means that nothing is shown there.
  auto strengthOn = [](const NpcLand& land) -> std::string {
    for (Engine::Object* root : Engine::TheWorld().Roots())
      for (const auto* text : root->GetAllBelow<Engine::SceneText>())
        if (text->object.name == "Number" &&
            MapUtils::WorldPosToGridPos(text->object.Position()) == land.landPos)
          return text->text;
    return "";
  };
  // Collects the names of the plates in sight as a set, so many lands with the same plate count
  // once.
  auto plates = [] {
    std::set<std::string> names;
    for (Engine::Object* root : Engine::TheWorld().Roots())
      for (const auto* piece : root->GetAllBelow<MapPiece>())
        if (piece->object.name == "Plate" && piece->object.IsActiveInScene())
          names.insert(piece->sprite->name);
    return names;
  };
  Pass(1.5);
  NpcLand& land = Land(firstWildLand);
  EXPECT_EQ(strengthOn(land), Engine::ToText(land.Power()));
  EXPECT_EQ(plates(), std::set<std::string>{"strengthUnknown"}) << "there is nobody to march";
  // Any land out of reach will do; the loop simply keeps the last one that it meets.
  const NpcLand* farAway = nullptr;
  for (const auto& [index, other] : Manager().actorCtrl->AllNpcLand())
    if (!MapCityUtils::CanAttackLand(other->landPos.x, other->landPos.y)) farAway = other.Get();
  ASSERT_TRUE(farAway);
  EXPECT_EQ(strengthOn(*farAway), "");
  // Nor does anybody stand on a cloud.
  for (int32_t x = land.landPos.x - 12; x <= land.landPos.x + 12; x++) {
    NpcLand* covered =
        Manager().actorCtrl->GetNpcLandByIndex(MapUtils::GetIndexFromGrid({x, land.landPos.y}));
    if (!covered || !Manager().fogBlockCtrl->IsUnderCloud(covered->landPos)) continue;
    // The tile next to it becomes the player's, which brings the covered land within reach. The
    // cloud is then the one reason left for showing no number. One such land is enough, hence the
    // break.
    Manager().mapCtrl->TestAddLandTile(x - 1, land.landPos.y, true);
    Pass(1.5);
    ASSERT_TRUE(MapCityUtils::CanAttackLand(x, land.landPos.y));
    EXPECT_EQ(strengthOn(*covered), "");
    break;
  }
  // Nor in a lake or on a mountain, which nobody can take.
  const auto& lands = Manager().actorCtrl->AllNpcLand();
  const auto lake = std::ranges::find_if(
      lands, [](const auto& land) { return !Manager().CheckCanClick(land.key, land.value->landPos); });
  ASSERT_NE(lake, lands.end());
  const Engine::Vector2Int water = lake->value->landPos;
  // The cloud is removed and the neighbouring tile taken, so that neither cloud nor distance can
  // explain the missing number, just the water itself.
  Manager().fogBlockCtrl->Del(Manager().fogBlockCtrl->BlockAt(water));
  Manager().mapCtrl->TestAddLandTile(water.x - 1, water.y, true);
  Pass(1.5);
  ASSERT_TRUE(MapCityUtils::CanAttackLand(water.x, water.y));
  EXPECT_EQ(strengthOn(*lake->value), "");
  // The defender himself comes instead, and nobody is left on a land that has fallen.
  PlayerSoldier& soldier = AddSoldier(militia + 3);
  // Negative damage makes a land stronger, here by 900 and below by 2000, so that lands of three
  // difficulties are in sight at once.
  Land(firstWildLand + 1).TakeDamage(-900);
  Land(firstWildLand + 3).TakeDamage(-2000);
  Pass(1.5);
  EXPECT_EQ(plates(), (std::set<std::string>{"strengthEasy", "strengthNormal", "strength"}))
      << "as the menu would say";
  Attack(land);
  Pass(25);
  ASSERT_TRUE(land.LandData());
  EXPECT_EQ(strengthOn(land), "");
  EXPECT_TRUE(soldier.CheckIsStandState());
  // Who has won is still to be compared with the others.
  NpcLand& stronger = Land(firstWildLand + 1);
  const int64_t strength = stronger.Power();
  // A hundred times the soldier's strength on top makes sure that he loses and the land keeps its
  // defender. Once it has rested it is back at its usual strength, which is the number expected
  // below.
  stronger.TakeDamage(-100 * soldier.Power());
  Attack(stronger);
  Pass(25);
  ASSERT_FALSE(stronger.garrisonSoldierList.empty());
  EXPECT_EQ(strengthOn(stronger), Engine::ToText(strength));
}

// Whoever lifts a cloud wants the land below it.
TEST_F(Island, EachLandThatCanBeReachedCanBeWon) {
  Enter();
  const SMapController& map = *Manager().mapCtrl;
  constexpr int32_t clouds = 100;
  // A search from the city over the four neighbours of each land. border holds the lands still to
  // be looked at, reached all that were ever added, by index.
  std::vector<Engine::Vector2Int> border{map.mainCityPos}, withoutGuards;
  std::set<int32_t> reached{MapUtils::GetIndexFromGrid(map.mainCityPos)};
  while (!border.empty()) {
    const Engine::Vector2Int land = border.back();
    border.pop_back();
    for (Engine::Vector2Int way : {Engine::Vector2Int(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
      const Engine::Vector2Int next = land + way;
      const int32_t index = MapUtils::GetIndexFromGrid(next), cloud = Manager().fogBlockCtrl->BlockAt(next);
      // Lands outside the numbered clouds and those that can't be clicked end the way there. The
      // insertion comes last, so just lands that passed the other tests are marked, and it fails
      // for those already seen, without which the search would never end.
      if (cloud < 1 || cloud > clouds || !map.CheckCanClick(index, next) || !reached.insert(index).second)
        continue;
      border.push_back(next);
      if (!map.CheckHaveNpcMeta(index)) withoutGuards.push_back(next - map.mainCityPos);
    }
  }
  // Guards the check below: a search that stopped after a few steps would find nothing without
  // guards either.
  EXPECT_GT(reached.size(), 1000u);
  // The text is put together just when the check fails, so the first element is not read while the
  // list is empty.
  EXPECT_EQ(withoutGuards.size(), 0u) << "the first at " << withoutGuards[0].x << ", " << withoutGuards[0].y;
}

// Whoever trusts a green plate finds no red card, whoever is out, hurt or healed.
TEST_F(Island, TheColourOfAStrengthIsThatOfTheLandsCard) {
  Enter();
  SGameConfig::criticalAttack = SGameConfig::criticalEnemyAttack = 0;
  SGameConfig::maxMarchSoldierCount = 2;
  AddSoldier(militia + 1);
  PlayerSoldier& veteran = AddSoldier(militia + 3);
  NpcLand &goal = Land(firstWildLand), &other = Land(firstWildLand + 1);
  // Twice the veteran's own strength keeps this land from falling to him.
  goal.TakeDamage(goal.CurPower() - 2 * veteran.Power());
  // Compares the plate over the land with the expected one, and with the difficulty that the
  // preview works out for the same land. Without an army there is no card to compare. The preview
  // is cancelled at the end, so that the next check starts without a chosen army.
  auto check = [&](const char* when, const char* expected) {
    SCOPED_TRACE(when);
    std::string plate;
    for (Engine::Object* root : Engine::TheWorld().Roots())
      for (const auto* piece : root->GetAllBelow<MapPiece>())
        if (piece->object.name == "Plate" && piece->object.IsActiveInScene() &&
            MapUtils::WorldPosToGridPos(piece->object.Position()) == other.landPos)
          plate = piece->sprite->name;
    EXPECT_EQ(plate, expected);
    Manager().actorCtrl->PreviewArmy(other.landPos.x, other.landPos.y);
    const char* const cards[] = {"strengthEasy", "strengthNormal", "strength"};
    if (!Manager().actorCtrl->PreviewArmySoldiers().empty()) {
      EXPECT_EQ(plate, cards[static_cast<int32_t>(Manager().actorCtrl->battleDifficulty)]);
    }
    Manager().actorCtrl->CancelPreviewArmyState();
  };
  // 400 is more than the 225 of the weaker soldier, so the colour depends on whether the veteran
  // can go.
  other.TakeDamage(other.CurPower() - 400);
  Pass(1.5);
  check("all are at home", "strengthEasy");
  veteran.StartMarch(&goal, 1);
  Pass(1);
  check("the best is out", "strength");
  SGameConfig::maxMarchSoldierCount = 0;
  Pass(1);
  check("nobody may go", "strengthUnknown");
  SGameConfig::maxMarchSoldierCount = 2;
  // He is put back at home by hand, so that the next check sees the effect of his wounds alone and
  // not of a march.
  veteran.ToStandState();
  veteran.TakeDamage(veteran.CurPower());
  Pass(1.5);
  check("he is hurt", "strength");
  Manager().actorCtrl->TryTreatmentSoldier(veteran.GetPlaceholderLand()->index);
  Pass(15);
  check("he is well again", "strengthEasy");
}

TEST_F(Island, SoldiersAreSeenToGoAroundTheWallAndToFightSideBySide) {
  constexpr int32_t beyondTheCity = firstFreeLand + 8, besideTheCity = firstFreeLand + 4;
  for (int32_t target : {beyondTheCity, besideTheCity}) {
    SCOPED_TRACE(target);
    // Both targets need an untouched island, so the world is thrown away and built again before
    // each round.
    Engine::ResetGlobals();
    Begin();
    Enter();
    SGameConfig::criticalAttack = SGameConfig::criticalEnemyAttack = 0;
    SGameConfig::maxMarchSoldierCount = 3;
    const std::vector<PlayerSoldier*> army = {&AddSoldier(militia), &AddSoldier(militia),
                                              &AddSoldier(militia)};
    NpcLand& land = Land(target);
    land.TakeDamage(land.CurPower() - 1);
    const Engine::Vector3 city = Manager().mapCtrl->mainCityWorldPos;
    for (PlayerSoldier* soldier : army) {
      // All three start on the same spot beside the city, so that they have to find their way
      // around it and apart from each other.
      soldier->MoveModel(city - Engine::Vector3(0, 0, 4));
      soldier->StartMarch(&land, 10);
      land.AddAttackSoldier(soldier);
    }
    for (int32_t i = 0; i < 100; i++) {
      Pass(0.1);
      for (const PlayerSoldier* soldier : army) {
        // The larger of the two distances along x and z tells whether a point lies outside a
        // square around the city: half a step to the side and 4 in front gives 4. The hundredth
        // allows for rounding.
        const Engine::Vector3 fromCity = glm::abs(soldier->SeenAt() - city);
        ASSERT_GE(std::max(fromCity.x, fromCity.z), Footpath::wall - 0.01f) << "after " << i << " steps";
      }
    }
    Pass(0.5);
    // The list starts with the defender and grows by each soldier, so each one is compared with
    // all before him: 1 + 2 + 3 pairs for the four figures.
    std::vector<Engine::Vector3> places = {land.garrisonSoldierList.at(0)->SeenAt()};
    for (const PlayerSoldier* soldier : army) {
      EXPECT_TRUE(soldier->CheckIsAttackState());
      for (Engine::Vector3 other : places) EXPECT_GT(glm::distance(soldier->SeenAt(), other), 0.75f);
      places.push_back(soldier->SeenAt());
    }
  }
}

TEST_F(Island, AnArmyPaysOnceAndGoesHomeWhenTheFirstOneHasWon) {
  Enter();
  SGameConfig::criticalAttack = SGameConfig::criticalEnemyAttack = 0;
  SGameConfig::maxMarchSoldierCount = 3;
  std::vector<PlayerSoldier*> army = {&AddSoldier(militia), &AddSoldier(militia)};
  NpcLand& land = Land(firstWildLand);
  land.TakeDamage(land.CurPower() - 90);
  const int32_t energy = Save().energy;
  // More than one of them has, so that both are sent; but the first one finds it weakened.
  land.TakeDamage(-60);
  Attack(land);
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 2);
  // The whole army costs one point of energy, however many march in it.
  EXPECT_EQ(Save().energy, energy - 1);
  land.TakeDamage(60);
  Pass(30);
  EXPECT_TRUE(land.LandData());
  for (PlayerSoldier* soldier : army) {
    EXPECT_TRUE(soldier->CheckIsStandState());
    EXPECT_TRUE(soldier->Lossless());
  }
  EXPECT_EQ(Manager().actorCtrl->ArmyMarchCount(), 0);
}

TEST_F(Island, WhoWasOutWhenTheGameEndedStandsOnHisLandAgain) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  const int32_t home = soldier.GetPlaceholderLand()->index;
  Attack(Land(firstWildLand));
  Pass(1);
  ASSERT_EQ(Manager().armyCtrl->MarchCount(), 1);
  const int32_t energy = Save().energy;
  Restart();
  Pass(10);
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0);
  EXPECT_EQ(Save().energy, energy) << "the order is paid for";
  // After the restart the old soldier's reference is no longer used: he is looked up again by the
  // index of his land, which is what the save keeps.
  const PlayerSoldier* restored = Manager().actorCtrl->GetNpcLandByIndex(home)->ownerSoldier;
  ASSERT_TRUE(restored);
  EXPECT_TRUE(restored->CheckIsStandState() && restored->Lossless());
  // The march isn't taken up again after the restart, so its goal remains wild although the energy
  // was spent.
  EXPECT_FALSE(Land(firstWildLand).LandData());
}

TEST_F(Island, AConqueredLandPaysInCoinsOrWithAChestOfTwiceAsMuch) {
  Enter();
  SGameConfig::criticalEnemyAttack = 0;
  AddSoldier(militia + 2);
  SaveUtils::GMGold(0);
  int64_t expected = 0;
  // The first round pays r1 in coins at once. The second leaves a chest, so the gold stays at r1
  // until it is opened and is then r1 + 2 * r2. The chance of a chest is 0 or 10000, so each round
  // is certain.
  for (bool isChest : {false, true}) {
    SGameConfig::criticalReward = isChest ? 10000 : 0;
    NpcLand& land = Land(firstWildLand + isChest);
    const int64_t reward = land.landNpcMeta->reward;
    Attack(land);
    Pass(20);
    ASSERT_TRUE(land.LandData());
    EXPECT_EQ(Manager().dropCtrl->HasChest(land.index), isChest);
    if (!isChest) expected += reward;
    EXPECT_EQ(SaveUtils::ShownGold(), expected);
    if (!isChest) continue;
    // Whoever is put on the land opens it.
    AddSoldier(militia);
    Manager().dropCtrl->TryOpenChestById(land.index);
    Pass(5);
    EXPECT_EQ(SaveUtils::ShownGold(), expected + 2 * reward);
  }
}

// The button of a land's menu can always be touched.
TEST_F(Island, OrdersAreRefusedWithoutCostAndSayWhatIsMissing) {
  Enter();
  std::string told;
  HearNotices(told);
  auto text = [](const char* key, std::initializer_list<Engine::FormatArgument> values = {}) {
    return Engine::FormatLeniently(MetaDemo_Key::GetStrByKey(key), values);
  };
  NpcLand& land = Land(firstWildLand);
  const int32_t energy = Save().energy;
  // Gives an order and returns what the player is told about it. The text is emptied first, so
  // that an empty answer means that the order was accepted.
  auto order = [&](NpcLand& goal) {
    told.clear();
    Attack(goal);
    return told;
  };
  EXPECT_EQ(order(land), text("tipVisitCondition", {land.landNpcMeta->condition}));
  AddSoldier(militia);
  // With a soldier at hand the next obstacle is the energy. The steps remove one obstacle after
  // the other, so each expected text belongs to exactly one reason.
  SaveUtils::SaveActionPoint(0);
  EXPECT_EQ(order(land), text("tipNoEnergy"));
  EXPECT_EQ(Manager().actorCtrl->ArmyMarchCount(), 0) << "nobody counts as being out";
  SaveUtils::SaveActionPoint(energy);
  const int32_t needed = Land(25).landNpcMeta->condition;
  EXPECT_EQ(order(Land(25)), text("tipVisitCondition", {needed}));
  SGameConfig::maxMarchSoldierCount = 0;
  EXPECT_EQ(order(land), text("tipNoSoldier"));
  SGameConfig::maxMarchSoldierCount = 2;
  // None of the refusals so far has cost anything. The order after this one is the first to be
  // accepted and takes one point.
  EXPECT_EQ(Save().energy, energy);
  EXPECT_EQ(order(land), "");
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 1);
  EXPECT_EQ(Save().energy, energy - 1);
  // The same land again, while the first army is still on its way to it.
  EXPECT_EQ(order(land), text("tips001"));
  Setting().marchCountLimit = 1;
  EXPECT_EQ(order(land), text("tips002")) << "how many are out comes before where they go";
  EXPECT_EQ(Save().energy, energy - 1);
}

TEST_F(Island, WhoLivesNearestMarchesTheStrongerFirstAndNoMoreThanItTakes) {
  Enter();
  NpcLand& land = Land(firstWildLand);
  struct Settler {
    int32_t kind, place;  // in the rings
  };
  struct Case {
    const char* name;
    std::vector<Settler> settlers;
    int64_t power;  // of the land
    int32_t most;   // marches at a time
    std::vector<int32_t> army;
    BattleDifficulty difficulty;
  };
  // The land lies to the left below; 9 is its neighbour, 10 and 8 are as far as each other from it.
  constexpr int32_t spearman = militia + 2;  // 506
  const int32_t places[] = {8, 9, 10, 11};
  // Distance on the grid from the attacked land, in a straight line.
  auto distance = [&](int32_t place) {
    return glm::distance(Engine::Vector2(Land(place).landPos), Engine::Vector2(land.landPos));
  };
  std::vector<int32_t> byDistance(std::begin(places), std::end(places));
  // Which of the places is near and which far is worked out from the map, and the assertion below
  // makes sure that they really differ. The cases mean nothing if both soldiers live equally far
  // away.
  std::ranges::stable_sort(byDistance, {}, distance);
  const int32_t near = byDistance.front(), far = byDistance.back();
  ASSERT_LT(distance(near), distance(far));
  // Strengths are 100 and 506. Against 60 the near one suffices. Against 500 the far one would do
  // alone, but the near one is chosen first and both go. Against 400 with one march allowed the
  // near one goes alone and would lose.
  const Case cases[] = {
      {"the nearest is enough", {{militia, near}, {spearman, far}}, 60, 3, {militia}, BattleDifficulty::Easy},
      {"the nearest goes first",
       {{militia, near}, {spearman, far}},
       500,
       3,
       {militia, spearman},
       BattleDifficulty::Normal},
      {"and alone would lose", {{militia, near}, {spearman, far}}, 400, 1, {militia}, BattleDifficulty::Hard},
      {"nobody is there", {}, 400, 3, {}, BattleDifficulty::Hard}};
  for (const Case& test : cases) {
    SCOPED_TRACE(test.name);
    SGameConfig::maxMarchSoldierCount = test.most;
    for (auto [kind, place] : test.settlers) Manager().actorCtrl->PutOnLand(AddSoldier(kind), Land(place));
    Pass(0.2);
    land.TakeDamage(land.CurPower() - test.power);
    Manager().actorCtrl->PreviewArmy(land.landPos.x, land.landPos.y);
    std::vector<int32_t> army;
    for (const auto& soldier : Manager().actorCtrl->PreviewArmySoldiers())
      army.push_back(soldier->soldierInfo->meta->id);
    EXPECT_EQ(army, test.army);
    EXPECT_EQ(Manager().actorCtrl->battleDifficulty, test.difficulty);
    // The soldiers are kept in a variable of their own while the loop dismisses them, so that the
    // walk doesn't run over a list that shrinks beneath it.
    const auto all = Manager().actorCtrl->AllPlayerSoldier();
    for (const auto& [uid, soldier] : all) Dismiss(*soldier);
  }
}

// Whoever comes home while it is open stays there.
TEST_F(Island, TheMenuOfALandTellsWhoMarchesAndTheOrderSendsThem) {
  Enter();
  PlayerSoldier &weak = AddSoldier(militia), &strong = AddSoldier(militia + 3);
  NpcLand &land = Land(firstWildLand), &far = Land(firstWildLand + 7);
  land.TakeDamage(land.CurPower() - 150);
  SGameConfig::maxMarchSoldierCount = 2;
  // The strong one is away when the menu opens, so the weak one with his 100 is chosen against
  // 150, which is hard.
  strong.StartMarch(&far, 1);
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  // Used twice, before and after the strong one's return, to show that the card stays the same. A
  // failed assertion in here leaves just this function, not the whole test.
  auto expectCard = [&] {
    const auto menu = TheMapLeader().TellTarget(land.landPos);
    ASSERT_TRUE(menu);
    EXPECT_EQ(menu->power, land.landNpcMeta->power) << "of the land's row";
    EXPECT_EQ(menu->army, std::vector<std::string>{weak.soldierInfo->asset});
    EXPECT_EQ(menu->difficulty, static_cast<int32_t>(BattleDifficulty::Hard));
  };
  expectCard();
  strong.ToStandState();
  Pass(1);
  expectCard();
  // The order has to send the army that the card showed, although a better one could be put
  // together by now.
  Manager().ClickAttackTarget(land.index, land.landPos);
  ASSERT_EQ(Manager().armyCtrl->MarchCount(), 1);
  EXPECT_TRUE(Manager().armyCtrl->GetArmyMarchData().Contains(weak.uid));
}

TEST_F(Island, TheMenuOfALandWaitsForSomebodyToComeHomeWhenAllAreOut) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia + 3);
  NpcLand &land = Land(firstWildLand), &far = Land(firstWildLand + 7);
  land.TakeDamage(land.CurPower() - 150);
  soldier.StartMarch(&far, 1);
  MapManager::Instance().popupMenuCtrl->ShowMenuLogic(land.landPos.x, land.landPos.y, land.index);
  // Counts the visible heads in the menu's army, one for each soldier who would march.
  auto heads = [] {
    return std::ranges::count_if(Engine::Object::FindInScene("Versus")->FindChild("Army")->Children(),
                                 &Engine::Object::IsActive);
  };
  Pass(0.5);
  EXPECT_EQ(heads(), 0);
  // Unlike a menu that already has an army, an empty one is filled as soon as somebody is at home
  // again.
  soldier.ToStandState();
  Pass(0.1);
  EXPECT_EQ(heads(), 1);
  EXPECT_EQ(TheMapLeader().TellTarget(land.landPos)->difficulty,
            static_cast<int32_t>(BattleDifficulty::Easy));
  Manager().ClickAttackTarget(land.index, land.landPos);
  EXPECT_TRUE(Manager().armyCtrl->GetArmyMarchData().Contains(soldier.uid));
}

TEST_F(Island, AnOrderSendsNobodyWhoWasChosenForAnotherLand) {
  Enter();
  SGameConfig::maxMarchSoldierCount = 1;
  PlayerSoldier &one = AddSoldier(militia), &other = AddSoldier(militia);
  NpcLand &land = Land(firstWildLand), &far = Land(firstWildLand + 12);
  Manager().actorCtrl->PutOnLand(one, Land(firstFreeLand));
  Manager().actorCtrl->PutOnLand(other, Land(firstFreeLand + 2));
  const PlayerSoldier* nearest = Manager().actorCtrl->GetFormationByPower(land, 1).at(0);
  // If the same soldier were chosen for both lands, the test would pass without proving anything,
  // so the two choices must differ first.
  ASSERT_NE(Manager().actorCtrl->GetFormationByPower(far, 1).at(0), nearest);
  // The preview picks an army for the far land. The order for the other land must not take it over
  // but choose anew.
  Manager().actorCtrl->PreviewArmy(far.landPos.x, far.landPos.y);
  Manager().ClickAttackTarget(land.index, land.landPos);
  EXPECT_TRUE(Manager().armyCtrl->GetArmyMarchData().Contains(nearest->uid));
}

TEST_F(Island, TheDeadGoForGoodWhenTheRulesSaySo) {
  Setting().soldierDeathMode = true;
  Enter();
  SGameConfig::criticalAttack = 0;
  // A Ref becomes empty when its soldier is destroyed, so it can be asked after the fight, when a
  // plain reference would no longer be valid.
  const Engine::Ref<PlayerSoldier> soldier = &AddSoldier(militia);
  NpcLand& home = *soldier->GetPlaceholderLand();
  NpcLand& land = Land(firstWildLand);
  // 500 against his 100: he loses and falls.
  land.TakeDamage(land.CurPower() - 500);
  const int32_t freeLands = Manager().actorCtrl->GetWaitPlaceholderNpcLandCount();
  Attack(land);
  Pass(15);
  EXPECT_FALSE(soldier);
  EXPECT_FALSE(home.ownerSoldier);
  // The land where he lived takes a new soldier again, so the number of free places rises by one.
  EXPECT_EQ(Manager().actorCtrl->GetWaitPlaceholderNpcLandCount(), freeLands + 1);
  EXPECT_TRUE(Save().soldierList.Empty());
  EXPECT_TRUE(Manager().actorCtrl->AllPlayerSoldier().Empty());
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0);
}

TEST_F(Island, SoldiersTakeLandsByThemselvesUntilThePlayerHasEnough) {
  Setting().autoAttackLimit = 16;  // 12 to start with, the city, and 3 more
  Enter();
  ASSERT_EQ(Manager().mapCtrl->LandMode(), MapOccupiedLandMode::Auto);
  AddSoldier(militia + 2);
  AddSoldier(militia + 2);
  // No order is given: the soldiers start by themselves. A fourth conquest would bring the count
  // to 17, and the mode changes as soon as the limit of 16 is reached.
  Pass(90);
  EXPECT_EQ(Manager().mapCtrl->LandMode(), MapOccupiedLandMode::Initiative);
  EXPECT_EQ(Manager().mapCtrl->mapCityData->LandCount(), 16);
  for (int32_t i = 0; i < 3; i++) EXPECT_TRUE(Land(firstWildLand + i).LandData()) << "one after the other";
  EXPECT_EQ(Manager().armyCtrl->MarchCount(), 0) << "now they wait for orders";
  for (const auto& [uid, soldier] : Manager().actorCtrl->AllPlayerSoldier())
    EXPECT_TRUE(soldier->CheckIsStandState());
}

TEST_F(Island, ATreatmentCostsAShareOfTheSoldierRoundedUp) {
  Setting().soldierHealRate = 0.3f;
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  const NpcLand& home = *soldier.GetPlaceholderLand();
  soldier.TakeDamage(soldier.CurPower());
  ASSERT_TRUE(soldier.IsDead());
  // One coin less than the treatment costs. The refused attempt must leave the soldier untreated;
  // with 100 coins it succeeds and leaves 76.
  SaveUtils::GMGold(23);
  Manager().actorCtrl->TryTreatmentSoldier(home.index);
  EXPECT_FALSE(soldier.IsTreatmenting()) << "24 are needed";
  SaveUtils::GMGold(100);
  EXPECT_TRUE(Manager().actorCtrl->TryTreatmentSoldier(home.index));
  Engine::Object* answers = Engine::Object::FindInScene("FloatLabelContainer");
  const size_t told = answers ? answers->Children().size() : 0;
  // Asking again during the treatment also returns true but takes no more coins, as the 76 below
  // show. It just adds a label that the count above makes visible.
  EXPECT_TRUE(Manager().actorCtrl->TryTreatmentSoldier(home.index)) << "it is paid once";
  EXPECT_GT(answers ? answers->Children().size() : 0, told) << "and he hears how long it takes";
  EXPECT_EQ(SaveUtils::ShownGold(), 76);
  // The save already holds the full strength while the soldier in the world is still down. Whoever
  // leaves the game during the treatment doesn't lose what he has paid.
  EXPECT_EQ(Save().soldierList.At(Engine::ToText(home.index))->hp, 100) << "what is paid for is saved";
  EXPECT_TRUE(soldier.IsDead());
  Pass(Setting().soldierHealTime + 0.2);
  EXPECT_TRUE(soldier.Lossless());
  // There is nothing to heal on a healthy soldier, so the call now says false.
  EXPECT_FALSE(Manager().actorCtrl->TryTreatmentSoldier(home.index));
}

TEST_F(Island, APlacedSoldiersPowerRisesOverHimAndWhatHisTreatmentCostsUnlessItIsFree) {
  // Looks for a floating label with exactly this text. No container in the scene counts as no
  // label.
  auto says = [](const std::string& text) {
    const Engine::Object* labels = Engine::Object::FindInScene("FloatLabelContainer");
    return labels && std::ranges::any_of(labels->GetAllBelow<Engine::Label>(),
                                         [&](const auto* label) { return label->Text() == text; });
  };
  Enter();
  for (const auto& [rate, price] : {std::pair(0.0f, "Gold -0"), {0.3f, "Gold -24"}}) {
    Setting().soldierHealRate = rate;
    PlayerSoldier& soldier = AddSoldier(militia);
    EXPECT_TRUE(says("Power +100"));
    soldier.TakeDamage(soldier.CurPower());
    Manager().actorCtrl->TryTreatmentSoldier(soldier.GetPlaceholderLand()->index);
    ASSERT_TRUE(soldier.IsTreatmenting());
    // At a rate of 0 the treatment starts all the same, but no "Gold -0" may rise. At 0.3 the
    // price of 24 has to be seen.
    EXPECT_EQ(says(price), rate > 0) << price;
  }
  // A soldier who comes back from the save is placed like a new one, so his strength rises over
  // him again.
  Restart();
  EXPECT_TRUE(says("Power +100"));
}

TEST_F(Island, ATreatmentIsKeptWhereverTheSoldierIsPut) {
  Enter();
  PlayerSoldier &soldier = AddSoldier(militia), &other = AddSoldier(militia + 1);
  SaveUtils::GMGold(1000);
  struct Move {
    const char* name;
    NpcLand& land;
  };
  // The second goal is the land where the other soldier lives, so that the two have to change
  // places. It is looked up before anybody moves.
  const Move moves[] = {{"to a free land", Land(firstFreeLand + 2)},
                        {"in another one's place", *other.GetPlaceholderLand()}};
  for (const Move& move : moves) {
    SCOPED_TRACE(move.name);
    soldier.TakeDamage(soldier.CurPower());
    ASSERT_TRUE(Manager().actorCtrl->TryTreatmentSoldier(soldier.GetPlaceholderLand()->index));
    Manager().actorCtrl->PutOnLand(soldier, move.land);
    // The paid strength has to follow the soldier: it is expected under the index of his new land,
    // before the treatment has ended.
    EXPECT_EQ(Save().soldierList.At(Engine::ToText(move.land.index))->hp, soldier.Power());
    // The treatment runs to its end, so that the next move starts with a soldier who can be hurt
    // and treated again.
    Pass(Setting().soldierHealTime + 0.2);
  }
}

}  // namespace
}  // namespace HotFix_Project::VQD
