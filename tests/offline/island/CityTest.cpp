// What gold buys and where it comes from: training, fog, the city hall, chests.
#include <set>

#include "engine/draw/Renderer.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/camera/MapCameraController.h"
#include "map/draw/MapPiece.h"
#include "map/flow/MapLeader.h"
#include "tests/offline/island/Island.h"

namespace HotFix_Project::VQD {
namespace {

// A draw raises the recruit above trainLevel by a weighted step, with rolls from 1 to 10000. With
// weights {1, 2000} and {2, 4000}, rolls 1 to 2000 give one level more, 2001 to 6000 give two, and
// the rest stay at trainLevel. In the first table the {0, 7000} entry takes no rolls ahead of {1,
// 3000}, so roll 3000 still gives level 3. At training level 12 even a winning roll gives 12.
TEST_F(Island, TrainingDrawsALevelFromItsTable) {
  Enter();
  struct Case {
    int32_t training, roll, level;
  };
  using Weights = decltype(Setting().trainRandom);
  auto expect = [](Weights weights, std::initializer_list<Case> cases) {
    Setting().trainRandom = weights;
    for (const Case& draw : cases) {
      SGameConfig::trainLevel = draw.training;
      NextRoll(draw.roll);
      EXPECT_EQ(MetaDemo_Soldier::Get(Manager().trainCtrl->NextSoldierId())->level, draw.level) << draw.roll;
      // The price belongs to the recruit just drawn, so this has to follow the NextSoldierId()
      // call above, which changes both the recruit and what he costs.
      EXPECT_EQ(SGameConfig::trainNeedResCount,
                MetaDemo_Soldier::Get(Manager().trainCtrl->curTrainSoldierId)->cost);
    }
  };
  expect({{0, 7000}, {1, 3000}}, {{2, 1, 3}, {2, 3000, 3}, {2, 3001, 2}, {2, 10000, 2}, {12, 1, 12}});
  expect({{1, 2000}, {2, 4000}}, {{2, 2000, 3}, {2, 2001, 4}, {2, 6000, 4}, {2, 6001, 2}});
}

TEST_F(Island, TrainingNeedsRoomAndGold) {
  Enter();
  STrainController& training = *Manager().trainCtrl;
  const int32_t room = Manager().actorCtrl->GetWaitPlaceholderNpcLandCount();
  // Two recruits are trained under the queue limit and the loop further down starts at 2, so with
  // fewer than three places it would test nothing.
  ASSERT_GE(room, 3);
  // CheckCanTrain is asked first because a successful TrainOneSoldier takes gold and a place in
  // the queue, after which the answer could differ. The two must agree in each situation below.
  auto train = [&] {
    float time;
    int32_t ahead;
    const bool can = training.CheckCanTrain();
    const bool does = training.TrainOneSoldier(time, ahead, nullptr);
    EXPECT_EQ(can, does);
    return does;
  };
  const int64_t price = SGameConfig::trainNeedResCount;
  // One coin short of the price is the nearest case that must still be refused.
  SaveUtils::GMGold(price - 1);
  EXPECT_FALSE(train());
  SaveUtils::GMGold(price * 100);
  SGameConfig::trainCountLimit = 2;
  EXPECT_TRUE(train());
  EXPECT_TRUE(train());
  EXPECT_FALSE(train()) << "the queue is full";
  // 100 prices less two recruits leaves 98. The refused third attempt must cost nothing, both in
  // the gold on display and in the save.
  EXPECT_EQ(SaveUtils::ShownGold(), price * 98);
  EXPECT_EQ(Save().gold, price * 98);
  // With the queue limit out of the way and gold for 98 more, free land is the one thing left that
  // can stop training. Nobody has come out yet, so those still in training must already count
  // against the land.
  SGameConfig::trainCountLimit = 100;
  for (int32_t i = 2; i < room; i++) EXPECT_TRUE(train());
  EXPECT_FALSE(train()) << "no land is free for another one";
  // Recruits are trained one after another, so the whole queue takes room times needTime. The half
  // second is slack for the last one.
  Pass(room * SGameConfig::needTime + 0.5);
  EXPECT_EQ(Save().soldierList.Count(), room);
  EXPECT_EQ(training.curTrainQueueCount, 0);
  EXPECT_FALSE(training.trainingState);
}

TEST_F(Island, WhoWasInTrainingWhenTheGameEndedComesOutLater) {
  Enter();
  Pass(0.5);
  STrainController& training = *Manager().trainCtrl;
  SaveUtils::GMGold(1000);
  float time;
  int32_t ahead;
  for (int32_t i = 0; i < 3; i++) ASSERT_TRUE(training.TrainOneSoldier(time, ahead, nullptr));
  const int64_t gold = Save().gold;
  Pass(SGameConfig::needTime + 0.2);
  ASSERT_EQ(Save().soldierList.Count(), 1u);
  // The id is copied before Restart, because the recruit in training now has to be the same one
  // who comes out afterwards, not a new draw.
  const int32_t next = Manager().trainCtrl->curTrainSoldierId;

  Restart();
  EXPECT_EQ(Save().gold, gold) << "they are paid for";
  // One recruit of three was out before the restart, so a single needTime must bring the second.
  // His training may start over, but he isn't paid for again.
  Pass(0.5 + SGameConfig::needTime + 0.2);
  ASSERT_EQ(Save().soldierList.Count(), 2u);
  int32_t latest = 0;
  // This keeps the last entry of the list, so it counts on the newest soldier being listed last.
  for (const auto& [land, soldier] : Save().soldierList) latest = soldier->metaId;
  EXPECT_EQ(latest, next);
  Pass(5);
  EXPECT_EQ(Save().soldierList.Count(), 3u);
  // A second restart with nobody left in training shows that recruits who have come out are struck
  // from the saved queue. Otherwise the count would go beyond 3.
  Restart();
  Pass(5);
  EXPECT_EQ(Save().soldierList.Count(), 3u) << "once";
}

TEST_F(Island, TheGateTellsHowManyAreStillInTraining) {
  Enter();
  Pass(0.5);
  SaveUtils::GMGold(1000);
  const auto train = [] {
    // The window is looked up at each click, since these clicks happen on both sides of a Restart
    // and a kept reference would point to the earlier window.
    const Engine::Ref<Engine::Object>& button = MapCityBaseInfoWindow::selfCityWindow()->trainingBtn;
    Engine::TouchEvents::Of(*button).Click(*button);
  };
  train();
  train();
  Restart();
  Pass(0.6);
  train();
  train();
  std::string told = MapCityBaseInfoWindow::selfCityWindow()->queueNumLbl->Text() + ",";
  for (int32_t i = 0; i < 4; i++) {
    Pass(SGameConfig::needTime);
    told += MapCityBaseInfoWindow::selfCityWindow()->queueNumLbl->Text() + ",";
  }
  // Two recruits left over from before the restart and two new ones make 4. Each needTime takes
  // one off, and at zero the label is empty instead of "0", hence the two commas at the end.
  EXPECT_EQ(told, "4,3,2,1,,");
}

TEST_F(Island, TheRecruitAtTheGateIsDrawnAnewAtEachStart) {
  Enter();
  Pass(0.5);
  SaveUtils::GMGold(0);
  // With training level 1, roll 1 falls within the 3000 for one level more and gives 2, while
  // 10000 gives 1. Coming back to 1 at the end shows that the offer follows the new roll and isn't
  // kept from the start before.
  for (auto [roll, level] : {std::pair(1, 2), {10000, 1}, {1, 2}}) {
    Restart([] { Setting().trainRandom = {{0, 7000}, {1, 3000}}; });
    NextRoll(roll);
    Pass(15);
    const MetaDemo_Soldier& offered = *MetaDemo_Soldier::Get(Manager().trainCtrl->curTrainSoldierId);
    EXPECT_EQ(offered.level, level) << "also for who can't pay";
    EXPECT_EQ(SGameConfig::trainNeedResCount, offered.cost);
  }
}

TEST_F(Island, FogIsBoughtBlockByBlockFromTheEdgeOfTheKnown) {
  // Ids run row by row through a field of 10 by 10. Block 10 ends the first row and 11 begins the
  // second, so they are no neighbours although their numbers are. Diagonals don't count, and the
  // bought block itself isn't offered.
  const std::pair<std::vector<int32_t>, std::vector<int32_t>> neighbours[] = {
      {{45}, {35, 44, 46, 55}}, {{10}, {9, 20}}, {{11}, {1, 12, 21}}, {{100}, {90, 99}}};
  for (const auto& [bought, open] : neighbours) {
    std::vector<int32_t> found;
    for (int32_t id = 1; id <= 100; id++)
      if (FogBlockUtils::CanUnLockFogBlock(id, [&](int32_t other) { return other == bought[0]; }))
        found.push_back(id);
    EXPECT_EQ(found, open) << bought[0];
  }
}

TEST_F(Island, EachBlockOfFogCostsMoreThanTheLastOne) {
  Enter();
  MapSceneFogBlockController& fog = *Manager().fogBlockCtrl;
  auto buy = [&](int32_t id) {
    fog.ClickFogBlock(id);
    fog.OnUnlockClick();
    return !fog.IsUnderCloud(id);
  };
  int64_t gold = 10'000;
  SaveUtils::GMGold(gold);
  EXPECT_FALSE(buy(12)) << "nobody knows the way there";
  // Four blocks are open from the start.
  int32_t price = 5;
  // The order matters: 44 borders on 45, which is open from the start, 43 on 44, and 33 on 43.
  // Block 32 then borders on 33, so further down only the missing coin can refuse it.
  for (int32_t id : {44, 43, 33}) {
    EXPECT_TRUE(buy(id)) << id;
    gold -= MetaWarFog::Get(price)->cost;
    EXPECT_EQ(SaveUtils::ShownGold(), gold);
    // The save keeps the running number of the purchase, here 5, 6 and 7, which is also the row of
    // the price table. The increment comes last so that the cost above is read for the same
    // number.
    EXPECT_EQ(Save().unlockFogBlock.Get(Engine::ToText(id)), price++);
  }
  SaveUtils::GMGold(MetaWarFog::Get(price)->cost - 1);
  EXPECT_FALSE(buy(32));
  EXPECT_EQ(Save().unlockFogBlock.Count(), 7);
}

TEST_F(Island, CloudsThinNextToOpenLandAndNoneStaysThatWasBlownAway) {
  Enter();
  MapSceneFogBlockController& fog = *Manager().fogBlockCtrl;
  auto looks = [&] {
    std::map<std::string, size_t> count;
    for (Engine::Object* cloud : Engine::Object::FindAllByTag("FogBlock"))
      if (cloud->IsActiveInScene()) count[cloud->GetBelow<MapPiece>(true)->sprite->name]++;
    return count;
  };
  Pass(1.5);
  // 100 blocks less the four open ones make 96. Buying 44 takes it out of the mist and turns three
  // clouds into mist: 84 - 3 = 81 and 12 - 1 + 3 = 14, together 95.
  EXPECT_EQ(looks(), (std::map<std::string, size_t>{{"cloud", 84}, {"mist", 12}}));
  SaveUtils::GMGold(10'000);
  fog.ClickFogBlock(44);
  fog.OnUnlockClick();
  Pass(0.5);
  EXPECT_GT(looks()["cloud"], 81u) << "they drift away before one's eyes";
  Pass(3);
  EXPECT_EQ(looks(), (std::map<std::string, size_t>{{"cloud", 81}, {"mist", 14}}));
}

TEST_F(Island, AVillageGathersGoldOnceItsLandIsThePlayers) {
  Enter();
  NpcLand* village = nullptr;
  for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
    if (const auto* meta = Manager().resPointCtrl->GetResPointMeta(index); meta && !land->LandData())
      village = village ? village : land.Get();
  ASSERT_TRUE(village);
  // A copy, because the figures are still needed after the restarts below. For the same reason the
  // land is known by its index from then on and not by the village pointer.
  const MetaIslandResource meta = *Manager().resPointCtrl->GetResPointMeta(village->index);
  bool isCollected = false;
  auto tap = [&] {
    Manager().resPointCtrl->TryClickResPoint(village->index, isCollected);
    return isCollected;
  };
  Pass(20);
  EXPECT_FALSE(tap());
  const int32_t free = Manager().actorCtrl->GetWaitPlaceholderNpcLandCount();
  village->TakeDamage(village->CurPower());
  Manager().mapCtrl->OccupiedLandSuccess(village);
  EXPECT_EQ(Manager().actorCtrl->GetWaitPlaceholderNpcLandCount(), free) << "no soldier stands on it";
  const int32_t seconds = SGameConfig::showResPointBtnTime + Setting().gatheringTimeLimit;
  const int64_t gold = Save().gold;
  Pass(1.5);
  Pass(seconds);
  EXPECT_TRUE(tap());
  // Gold is gathered by the second, so where the tap falls between two ticks may shift the result
  // by one second's output.
  EXPECT_NEAR(Save().gold - gold, (seconds + 1) * meta.output, meta.output);
  EXPECT_FALSE(tap()) << "it is empty now";

  Engine::Time().Advance(8 * 3600);  // the machine sleeps, with the game open
  Pass(1.5);
  const int64_t evening = Save().gold;
  EXPECT_TRUE(tap());
  // However long the gap, a village holds no more than timeLimit seconds of output, and eight
  // hours are beyond that.
  EXPECT_EQ(Save().gold - evening, meta.timeLimit * meta.output);

  // The village is left with gold waiting in it, so that the save holds something to carry over
  // the restart.
  Pass(seconds + 1.5);
  const int32_t index = village->index;
  SaveUtils::SaveLand(village->Record());
  SaveUtils::ForceSave();
  Pass(0.1);
  Restart();
  Pass(2);
  auto tapAgain = [&] {
    Manager().resPointCtrl->TryClickResPoint(index, isCollected);
    return isCollected;
  };
  EXPECT_FALSE(tapAgain()) << "the villagers count it first";
  Pass(seconds);
  const int64_t before = Save().gold;
  EXPECT_TRUE(tapAgain());
  // About one span of seconds was gathered before the restart and another after it. More than two
  // spans in one tap is possible only if the first was kept.
  EXPECT_GT(Save().gold - before, 2 * seconds * meta.output) << "with what waited when the game was closed";

  // It is killed as soon as the player is back, or a little later.
  for (const bool isBrief : {true, false}) {
    const double emptied = Engine::Time().RealTime(), back = emptied + 1800;
    Pass(0.1);
    // The first start already has half an hour of absence to credit, and the second follows five
    // seconds later. If the first credit were lost or given twice, the total would miss the time
    // since the last tap by far more than the five seconds allowed.
    Restart([back] { Engine::Time().Advance(back); }, isBrief);
    if (!isBrief) Pass(2);
    Restart([back] { Engine::Time().Advance(back + 5); });
    Pass(seconds + 2);
    const int64_t morning = Save().gold;
    EXPECT_TRUE(tapAgain());
    const double passed = Engine::Time().RealTime() - emptied;
    EXPECT_NEAR(Save().gold - morning, passed * meta.output, 5 * meta.output)
        << "each second once; " << isBrief;
  }

  constexpr int32_t night = 24 * 3600;
  // A laptop that sleeps, a phone, and a program that is ended in the moment in which it wakes.
  for (const auto& [isPaused, isEnded] : {std::pair(false, false), {true, false}, {false, true}}) {
    SimulationDataCenter& game = SimulationDataCenter::Instance();
    if (isPaused) game.ApplicationPause(true);
    Engine::Time().Advance(night);
    if (isPaused) game.ApplicationPause(false);
    // An ended program saves at once, with no time passing after the clock has jumped. The other
    // two get a tenth of a second to notice the jump.
    isEnded ? game.SaveSer().Save() : Pass(0.1);
    Restart();
    Pass(seconds + 2);
    const int64_t noon = Save().gold;
    EXPECT_TRUE(tapAgain());
    EXPECT_EQ(Save().gold - noon, meta.timeLimit * meta.output) << isPaused << isEnded;
  }

  // A gateway's copy may say any number.
  for (const auto& [saved, start] : {std::pair(INT64_MAX, night), {INT64_MIN, 2 * night}}) {
    // Adding the time away to INT64_MAX would overflow. Whatever was saved, the village must be
    // ready to tap again after the usual wait.
    Save().resList.Get(Engine::ToText(index))->cumulativeTime = saved;
    SimulationDataCenter::Instance().playerGameData->SaveNow();
    Restart([later = start] { Engine::Time().Advance(later); });
    Pass(seconds + 2);
    EXPECT_TRUE(tapAgain()) << saved;
  }
}

TEST_F(Island, CoinsBelongToThePlayerBeforeTheyArrive) {
  Enter();
  MapDropController& drops = *Manager().dropCtrl;
  SaveUtils::GMGold(100);
  drops.AddChestDrop(Land(firstWildLand).index, {}, 10);
  EXPECT_EQ(Save().chestList.Count(), 1);
  Pass(1.5);
  Engine::Chance().next = {0};  // four coins: 2, 2, 2 and 4
  drops.TryOpenChestById(Land(firstWildLand).index);
  // The second opening finds no chest. If it paid again, the save would hold 120 and not 110.
  drops.TryOpenChestById(Land(firstWildLand).index);
  EXPECT_TRUE(Save().chestList.Empty());
  EXPECT_EQ(SaveUtils::ShownGold(), 100);
  EXPECT_EQ(Save().gold, 110);
  Pass(1.45);
  EXPECT_EQ(SaveUtils::ShownGold(), 102) << "the first coin is there";
  // Whoever spends or gains meanwhile loses none.
  SaveUtils::Train(nullptr, 50);
  // The whole 110 can be spent although most of the coins are still in the air: 110 - 50 = 60, and
  // the village's 5 make 65. The display starts from 102 - 50 = 52 and gets the 8 coins still
  // flying and the same 5, so both meet at 65.
  EXPECT_EQ(Save().gold, 60);
  drops.CollectGoldByRes({}, MapResType::Village, 5);
  EXPECT_EQ(Save().gold, 65);
  Pass(5);
  EXPECT_EQ(SaveUtils::ShownGold(), 65);
  EXPECT_EQ(Save().gold, 65);
  EXPECT_EQ(drops.GoldInFlight(), 0);
}

// What a damaged save, the gateway or the developers' console says may be any number.
TEST_F(Island, GoldAndTheCityHallStandNumbersOfAnySize) {
  Enter();
  MapDropController& drops = *Manager().dropCtrl;
  SaveUtils::GMGold(INT64_MAX);
  // The most that can be shown is read back instead of written here as a number. Gains on top of
  // it must neither wrap around nor raise the display.
  const int64_t most = SaveUtils::ShownGold();
  EXPECT_GT(most, 0);
  drops.AddChestDrop(Land(firstWildLand).index, {}, INT64_MAX);
  drops.CollectGoldByRes({}, MapResType::Village, 500);
  drops.TryOpenChestById(Land(firstWildLand).index);
  EXPECT_GE(Save().gold, most);
  Pass(8);
  EXPECT_EQ(SaveUtils::ShownGold(), most);
  SaveUtils::GMGold(INT64_MIN);
  EXPECT_EQ(SaveUtils::ShownGold(), 0);

  MapMainBuildingController& hall = *Manager().mainBuildingCtrl;
  for (auto [level, shown] :
       {std::pair(INT32_MIN, 1), {-1, 1}, {INT32_MAX, MetaDemo_Building::Last()->level}}) {
    // Init takes the level from the city data, so the hall is disposed of first and built again
    // for each number. Levels below 1 count as 1, and those beyond the table as its last.
    hall.Dispose();
    Scene().MainCityData->UpdateLevel(level);
    hall.Init(Scene().MainCityData);
    EXPECT_EQ(hall.curLevel, shown);
    EXPECT_NE(hall.CurBuildingName(), "Base");
  }
}

TEST_F(Island, TheCityHallGrowsWithLandAndGold) {
  Enter();
  MapMainBuildingController& hall = *Manager().mainBuildingCtrl;
  const MetaDemo_Building& second = *MetaDemo_Building::Get(2);
  EXPECT_EQ(hall.GetLevelUpCount(), second.territory - Manager().mapCtrl->mapCityData->LandCount());
  SaveUtils::GMGold(second.cost - 1);
  hall.TryLevelUp();
  EXPECT_EQ(hall.curLevel, 1);
  SaveUtils::GMGold(second.cost + 7);
  // No land has been taken in this test, so gold alone decides here. The missing land shows in
  // GetLevelUpCount and in whether the button is there.
  hall.TryLevelUp();
  EXPECT_EQ(hall.curLevel, 2);
  EXPECT_EQ(SaveUtils::ShownGold(), 7);
  EXPECT_EQ(Save().cityLevel, 2);
  ASSERT_TRUE(MapCityBaseInfoWindow::selfCityWindow());
  EXPECT_EQ(MapCityBaseInfoWindow::selfCityWindow()->levelLabel->Text(), "2");
  EXPECT_EQ(SGameConfig::trainLevel, second.train);
  EXPECT_EQ(SGameConfig::mergeLevel, second.merge);
  EXPECT_EQ(SGameConfig::maxMarchSoldierCount, second.battleUnit);
  SaveUtils::GMGold(100'000'000);
  // The hall is at level 2 already, so these are more calls than levels left. Those beyond the
  // last level must change nothing.
  for (int32_t i = 0; i < MetaDemo_Building::Count(); i++) hall.TryLevelUp();
  EXPECT_TRUE(hall.IsMaxLevel());
  EXPECT_EQ(hall.GetLevelUpCount(), 0);
}

TEST_F(Island, EachCityHallLooksItsOwnWay) {
  Enter();
  constexpr float withinWalls = 2.63f;  // from the city's middle
  std::set<std::string> looks;
  auto look = [&] {
    std::string pieces;
    const Engine::Object& city = *Engine::Object::FindInScene("CityHall");
    for (const MapPiece* piece : city.GetAllBelow<MapPiece>()) {
      pieces += piece->sprite->name + " ";
      if (piece->object.name.starts_with("Wall")) continue;
      const Engine::Bounds seen = piece->WorldBounds();
      // Distance from the middle plus half the width gives the piece's outer edge on either side.
      // A piece 1.5 away and 2 wide reaches 2.5 and fits, while at 1.7 it would reach 2.7 and
      // fail.
      EXPECT_LT(std::abs(seen.center.x - city.Position().x) + seen.extents.x, withinWalls)
          << piece->object.name << " stands in the wall";
    }
    const auto& portraits = *Engine::Resources::Load<Engine::Atlas>("Res/Atlas/Interface");
    EXPECT_TRUE(portraits.Find(MapMainBuildingController::LookOf(Manager().mainBuildingCtrl->curLevel)));
    // The names of all the sprites joined together stand for one look. insert reports false when
    // the same string was there before, so true means that no earlier level looked like this.
    return looks.insert(pieces).second;
  };
  SaveUtils::GMGold(100'000'000);
  EXPECT_TRUE(look());
  for (int32_t level = 2; level <= MetaDemo_Building::Count(); level++) {
    Manager().mainBuildingCtrl->TryLevelUp();
    EXPECT_TRUE(look()) << level;
  }
  Restart();
  EXPECT_FALSE(look()) << "it stays as it was";
}

TEST_F(Island, TheCityHallSaysWhatTheNextOneTakesUntilItsButtonIsThere) {
  Enter();
  const MapCityBaseInfoWindow& bar = *MapCityBaseInfoWindow::selfCityWindow();
  auto said = [] {
    const MapCityData& city = *Manager().mapCtrl->mapCityData;
    MapLandNodeData* ground = GameData::Instance().MapSceneData->GetMapLandTileDataByPos(city.X, city.Y);
    return TheMapLeader().TellNode(*ground).levelUpNeedDes;
  };
  // There is gold for the next level from the start, so while the button is hidden below, it is
  // for want of land.
  SaveUtils::GMGold(MetaDemo_Building::Get(2)->cost);
  const int32_t missing = Manager().mainBuildingCtrl->GetLevelUpCount();
  ASSERT_GT(missing, 1);
  for (int32_t taken = 0; taken < missing; taken++) {
    EXPECT_EQ(said(), Engine::Format("[74EB2D]Lv.2[-] {0}: {1}",
                                     {MetaDemo_Key::GetStrByKey("landInfo001"), missing - taken}));
    EXPECT_FALSE(bar.levelUpBtn->IsActive()) << taken;
    // Each round takes another land, since the same one twice wouldn't lower the number still
    // missing.
    Manager().mapCtrl->OccupiedLandSuccess(&Land(firstWildLand + taken));
    Pass(1);
  }
  EXPECT_EQ(said(), Engine::Format("{0}: {1}", {MetaDemo_Key::GetStrByKey("buildCanUpgrade"),
                                                MetaDemo_Building::Get(2)->cost}));
  EXPECT_TRUE(bar.levelUpBtn->IsActive());
  SaveUtils::GMGold(100'000'000);
  // From level 1, Count() - 1 rises lead exactly to the last level.
  for (int32_t i = 1; i < MetaDemo_Building::Count(); i++) Manager().mainBuildingCtrl->TryLevelUp();
  EXPECT_EQ(said(), MetaDemo_Key::GetStrByKey("buildLevelMax"));
}

TEST_F(Island, StandsAsItWasLeft) {
  Enter();
  PlayerSoldier& soldier = AddSoldier(militia);
  // Lands are remembered by index, because the objects behind Land() are made anew by Restart.
  const int32_t home = soldier.GetPlaceholderLand()->index;
  const int32_t conquered = Land(firstWildLand).index;
  // Rolls go up to 10000, so this makes the reward certain and the chest doesn't depend on luck.
  SGameConfig::criticalReward = 10000;  // a chest
  Attack(Land(firstWildLand));
  Pass(20);
  ASSERT_TRUE(Land(firstWildLand).LandData());
  const int32_t lands = Manager().mapCtrl->mapCityData->LandCount();

  Restart();
  EXPECT_EQ(Manager().mapCtrl->mapCityData->LandCount(), lands);
  EXPECT_TRUE(Manager().actorCtrl->GetNpcLandByIndex(conquered)->LandData());
  ASSERT_TRUE(Manager().actorCtrl->GetNpcLandByIndex(home)->ownerSoldier);
  EXPECT_TRUE(Manager().dropCtrl->HasChest(conquered));
  // Nothing was bought here, so the fog must be as at the beginning: 45 open and its neighbour 44
  // still covered.
  EXPECT_FALSE(Manager().fogBlockCtrl->IsUnderCloud(45));
  EXPECT_TRUE(Manager().fogBlockCtrl->IsUnderCloud(44));
}

}  // namespace
}  // namespace HotFix_Project::VQD
