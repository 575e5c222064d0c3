// The save on the device, and the energy that comes back with time.
#include "config/RewardKinds.h"
#include "engine/base/Json.h"
#include "gateway/login/LoginMgr.h"
#include "map/flow/MapDebugUtils.h"
#include "offline/guide/NewAccountModeUtils.h"
#include "schema/RecordJson.h"
#include "tests/offline/save/Player.h"
#include "ui/dialogs/AlertPanel.h"

namespace HotFix_Project::VQD {
namespace {

using Engine::Json;

// In milliseconds, like the times in the save: an hour is 3,600,000 and a day 86,400,000.
constexpr int64_t second = 1000, hour = 3600 * second, day = 24 * hour;

TEST_F(Player, ANewOneIsSavedAtOnceAndFoundAgain) {
  EXPECT_FALSE(LogIn());
  EXPECT_EQ(SaveUtils::ShownGold(), 1000);
  // The whole text is compared, so a field that is added, renamed or moved shows up here. Energy
  // 30 and gold 1000 come from the settings row that Player fills in.
  EXPECT_EQ(Stored(),
            R"({"adPlayCount":0,"cityLevel":1,"playerLevel":1,"officleLastTime":0,"playerExp":0,"energy":30,)"
            R"("gold":1000,"material_1":0,"shipDialogueList":[],"soldierList":{},"landList":{},"resList":{},)"
            R"("chestList":{},"guideLandList":[],"unlockFogBlock":{"45":1,"46":2,"55":3,"56":4},)"
            R"("villageTapCount":0,"caveTapCount":0,"goldMineTapCount":0,"check":{}})");
  EXPECT_FALSE(LogIn()) << "the program ended before the island was there: the gateway may know more";

  Data().AddChest(17, 60);
  SaveUtils::Train(nullptr, 80);
  Frame(1);
  // Until this is set the stored save still counts as that of a new player, as the second login
  // above shows. From here on LogIn returns true.
  Data().SaveOfficleLastTime();
  const Json before = Schema::ToJson(Record());
  // Empties what the game shows, so that the 920 below, 1000 less 80, can only come from the
  // stored save.
  PlayerGameInfo::Instance().UpdatePlayerData(EmptyPlayer());
  EXPECT_TRUE(LogIn());
  EXPECT_EQ(Schema::ToJson(Record()).Write(), before.Write());
  EXPECT_EQ(SaveUtils::ShownGold(), 920);
}

TEST_F(Player, NothingIsWrittenBeforeTheSaveWasRead) {
  LogIn();
  Data().AddChest(17, 60);
  Data().SaveOfficleLastTime();
  const std::string before = Stored();
  // The player is set but LoginCallBack has not run yet. In between, neither a reconnection nor a
  // forced save nor a frame may write over the stored text.
  SimulationDataCenter::Instance().SetPlayer(1, "42");
  SimulationDataCenter::Instance().SaveSer().ReconnectSuccess();
  Data().ForceSave();
  Frame();
  EXPECT_EQ(Stored(), before);
  EXPECT_TRUE(SimulationDataCenter::Instance().LoginCallBack());
}

TEST_F(Player, AWrongCounterNeverBecomesTheSave) {
  LogIn();
  auto& shown = PlayerGameInfo::Instance().PlayerData()->currencyModule->currencyMap->datas;
  // The expected gold goes on from the record: 1000 - 80 = 920, then 920 + 30 = 950, then 950 + 5
  // = 955. Counting from the shown 7 would give 37 after the second change.
  const std::pair<std::function<void()>, int64_t> changes[] = {{[] { SaveUtils::Train(nullptr, 80); }, 920},
                                                               {[] { SaveUtils::AdsReward(30); }, 950},
                                                               {[] { SaveUtils::Drop(5); }, 955}};
  for (const auto& [change, gold] : changes) {
    shown[static_cast<int32_t>(GameCurrencyEnum::CURRENCY_DOLLAR)] = 7;
    change();
    EXPECT_EQ(Record().gold, gold);
  }
}

// Each server has an island of its own. One that was begun without a server goes on at the first, and who has
// no link plays where he played last.
TEST_F(Player, HasAnIslandAtEachServerAndFindsItAgain) {
  constexpr int32_t none = MapDebugUtils::withoutServer;
  struct Start {
    int32_t server;
    int64_t gold;
    bool isFirstLogin;
  };
  // Each start finds some gold and spends 80 of it. The first leaves 920, with which 401 goes on;
  // it leaves 840, which the start without a server finds, as 401 was played last. 402 begins anew
  // with 1000, and the next start without a server finds its 920. Meanwhile 401 still has the 680
  // that it was left with.
  const Start starts[] = {{none, 1000}, {401, 920, true}, {none, 840}, {401, 760},
                          {402, 1000},  {none, 920},      {401, 680},  {402, 840}};
  for (const Start& start : starts) {
    SCOPED_TRACE(start.server);
    Logic::LoginMgr::Instance().isFirstLogin = start.isFirstLogin;
    SimulationDataCenter::Instance().isPlaying = false;  // the program starts
    MapDebugUtils::SimulationLogin(start.server, "42", start.server == none);
    EXPECT_EQ(Record().gold, start.gold);
    SaveUtils::Train(nullptr, 80);
    Frame(1);
    Data().SaveOfficleLastTime();
  }
}

TEST_F(Player, NoOtherSaveComesUnderAnIslandThatStands) {
  MapDebugUtils::SimulationLogin(MapDebugUtils::withoutServer, "42", true);
  SaveUtils::Train(nullptr, 80);
  // Compares the object and not only its gold: data that was loaded anew could hold the same 920
  // and still be another island.
  const PlayerGameData* played = &Data();
  MapDebugUtils::SimulationLogin(401, "42", false);
  ASSERT_EQ(&Data(), played);
  EXPECT_EQ(Record().gold, 920);
  EXPECT_EQ(Json::Parse(Engine::ThePreferences().GetText("VQD_401_42"))["gold"].AsInt(), 920)
      << "from now on it is this server's";
}

TEST_F(Player, WhatHappensTogetherIsWrittenTogether) {
  LogIn();
  // Lets the login's own writing finish, so that a change of the text after this can only come
  // from the two actions below.
  Frame();
  const std::string before = Stored();
  SaveUtils::Train(nullptr, 300);
  Data().AddChest(5, 20);
  EXPECT_EQ(Stored(), before);
  Frame();
  const Json after = Json::Parse(Stored());
  EXPECT_EQ(after["gold"].AsInt(), 700);
  EXPECT_EQ(after["chestList"]["5"]["reward"].AsInt(), 20);
}

TEST_F(Player, ADamagedSaveIsKeptAsideAndMissingPartsReadAsEmpty) {
  // Texts that break off and valid JSON that is no object are treated alike: the player starts
  // with 1000, and the text goes to a key of its own.
  const char* damaged[] = {"", "{", "[]", "17", "{\"gold\":12"};
  for (const char* text : damaged) {
    SCOPED_TRACE(text);
    Engine::LogCapture log;
    Engine::ThePreferences().SetText(key, text);
    EXPECT_FALSE(LogIn());
    EXPECT_EQ(Record().gold, 1000);
    EXPECT_EQ(Engine::ThePreferences().GetText("VQD_1_42_damaged"), text);
    // Otherwise the copy from this round could pass for the copy of the next.
    Engine::ThePreferences().Remove("VQD_1_42_damaged");
  }
  // One unknown key, one land that is null and no chestList at all. The null land is dropped,
  // which leaves one land, and the missing list reads as empty.
  Engine::ThePreferences().SetText(
      key,
      R"({"later":[1],"gold":77,"officleLastTime":5,"landList":{"9":null,"8":{"metaId":3,"landIndex":8}}})");
  EXPECT_TRUE(LogIn());
  EXPECT_EQ(Record().gold, 77);
  EXPECT_EQ(Record().landList.Count(), 1u);
  EXPECT_TRUE(Record().chestList.Empty());
}

TEST_F(Player, APauseGivesWholePointsOfEnergy) {
  LogIn();
  struct Case {
    int32_t before;
    double seconds;
    int32_t after;
  };
  // A point takes 180 seconds and the limit is 30. So 359 seconds give one point and 400 give two.
  // 5000 would give 27, of which only one fits. 1e14 seconds would be over 5e11 points, more than
  // an int32_t holds, so the limit has to apply before the number is narrowed. A negative time
  // takes nothing away.
  const Case cases[] = {{10, 179, 10},         {10, 359, 11},  {10, 400, 12}, {29, 5000, 30},
                        {35, 0, 30 /* cut */}, {10, 1e14, 30}, {10, -50, 10}};
  for (const Case& pause : cases) {
    Data().SaveActionPoint(pause.before);
    Data().CalcPhysicalStrength(pause.seconds);
    EXPECT_EQ(Record().energy, pause.after) << pause.before << " after " << pause.seconds;
  }
}

TEST_F(Player, EnergyComesBackWhileTheGameRunsUntilThereIsEnough) {
  LogIn();
  // Two points below the limit. After 179 seconds none has come, after 181 one has, and 2000 more
  // would bring eleven but stop at 30.
  Data().SaveActionPoint(28);
  Data().EnergyRecoverTimer();
  auto pass = [](int32_t seconds) {
    for (int32_t i = 0; i < seconds; i++) Frame(1);
  };
  // A picture a second is all that many systems take from a window that nobody sees.
  pass(179);
  EXPECT_EQ(Record().energy, 28);
  pass(2);
  EXPECT_EQ(Record().energy, 29);
  pass(2000);
  EXPECT_EQ(Record().energy, 30);
  // Falls below the limit again after a long time at it. The 180 seconds have to start here, so
  // 170 are not enough for a point.
  Data().SaveActionPoint(29);
  pass(170);
  EXPECT_EQ(Record().energy, 29) << "nothing was counted while there was enough";
}

TEST_F(Player, TheTimeAwayGivesEnergyAndEachStartNewVideos) {
  struct Case {
    const char* name;
    int64_t last, now;
    int32_t energy, videos;
    int32_t before = 5;
  };
  // 0 is the first of January 1970; the game begins with 3 videos seen.
  const Case cases[] = {{"an hour of the same day", 9 * hour, 10 * hour, 25, 0},
                        {"from January to February", 31 * day - hour / 2, 31 * day + hour / 2, 25, 0},
                        {"from December to January", 365 * day - hour / 2, 365 * day + hour / 2, 25, 0},
                        {"years", day, 2000 * day, 30, 0},
                        {"less than none, from a gateway", 9 * hour, 10 * hour, 20, 0, -1'000'000},
                        {"a clock that went back a day", 3001 * day, 3000 * day, 5, 3}};
  for (const Case& away : cases) {
    SCOPED_TRACE(away.name);
    Engine::LogCapture log;
    // The extra second puts the hour just past its twentieth point: 3601 / 180 is still 20 whole
    // points.
    Engine::Time().UseManual(away.now + second);
    LogIn();
    // Set after the login, which fills the record from the save, and before the check that reads
    // these values. An hour turns 5 into 25. From -1,000,000 it gives 20, so a negative count is
    // taken as 0.
    Record().officleLastTime = away.last;
    Record().energy = away.before;
    Record().adPlayCount = 3;
    Data().CheckResetAdPlayCount();
    EXPECT_EQ(Record().energy, away.energy);
    EXPECT_EQ(Record().adPlayCount, away.videos);
  }
}

// A closed lid, a phone in the pocket, a window that nobody sees: each second gives its energy, and only once.
TEST_F(Player, AnHourCountsOnceHoweverItPasses) {
  // Only the first half of a start. enter does the rest, so that the steps below can let time pass
  // between the two.
  auto logIn = [] {
    LogIn();
    Record().energy = 0;
  };
  auto enter = [] {
    Data().CheckResetAdPlayCount();
    Data().EnergyRecoverTimer();
  };
  // 3600.5 seconds are 20 whole points. Starting from 0, an hour that is lost gives 0 and one that
  // is counted twice gives 30, the limit, so 20 proves that it counted once.
  auto sleep = [] { Engine::Time().Advance(3600.5); };
  // Sets the calendar onwards instead of advancing the clock, so the hour shows only in the date.
  auto sleepByTheCalendar = [] {
    Engine::Time().UseManual(Engine::Time().UtcMilliseconds() + hour + second);
  };
  auto setClockBack = [] { Engine::Time().UseManual(Engine::Time().UtcMilliseconds() - day); };
  auto frame = [] { Frame(); };
  // The same hour in 3601 frames of one second each, instead of in one leap.
  auto play = [] {
    for (int32_t i = 0; i <= 3600; i++) Frame(1);
  };
  auto pause = [] { SimulationDataCenter::Instance().ApplicationPause(true); };
  auto goOn = [] { SimulationDataCenter::Instance().ApplicationPause(false); };
  auto end = [] { Data().SaveOfficleLastTime(); };
  const std::pair<const char*, std::vector<void (*)()>> ways[] = {
      {"a laptop", {sleep, frame}},
      {"one whose steady clock sleeps, too", {sleepByTheCalendar, frame}},
      {"one that sets its clock back", {sleep, frame, setClockBack, frame}},
      {"a game that ends as it wakes", {sleep, end}},
      {"a phone", {pause, sleep, goOn}},
      {"a hidden window", {pause, play, goOn}},
      {"one that is closed after a sleep", {pause, sleep, frame, end}},
      {"one that is shown after a sleep", {pause, sleep, frame, goOn}},
      {"a login", {logIn, sleep, enter}},
      {"a login in a phone's pocket", {logIn, pause, sleep, goOn, enter}},
      {"a login in a hidden window", {logIn, pause, play, enter, goOn}}};
  // With the shorter limit a frame of one second is longer than the longest delta, with the other
  // it is not. The energy may not depend on that.
  for (const float longestFrame : {1.0f / 3, 1.1f}) {
    Engine::Time().maximumDelta = longestFrame;
    for (const auto& [name, steps] : ways) {
      SCOPED_TRACE(name);
      logIn();
      enter();
      // The count is already a second old when the energy is set to 0. That second and the hour
      // stay below 21 points, which would take 3780 seconds.
      Frame(1);
      Record().energy = 0;
      for (const auto& step : steps) step();
      EXPECT_EQ(Record().energy, 20) << longestFrame;
      Frame();
      EXPECT_EQ(Record().energy, 20) << longestFrame;
    }
  }
}

TEST_F(Player, LeavesASaveBehindForGood) {
  LogIn();
  // Answers the alert with OK as soon as it is asked for, as no panel is there to be tapped.
  Frame::ModuleEventManager::AddEvent(
      Frame::ClassKey<ME_AlertPopup>(),
      [](const Frame::Notification& heard) {
        (*std::any_cast<const ME_AlertPopup*>(&heard.body))->openData->onOk();
      },
      "test");
  for (int32_t i = 0; i < 5; i++) NewAccountModeUtils::OptWorldMapBtn();
  for (int32_t i = 0; i < 5; i++) NewAccountModeUtils::OptPlayerHeadBtn();
  for (int32_t i = 0; i < 2; i++) NewAccountModeUtils::OptLandBtn();
  ASSERT_EQ(Stored(), "");
  // Spending, a frame and a pause would each have a reason to save. None may bring the deleted
  // save back; only the next login begins a new one.
  SaveUtils::Train(nullptr, 10);
  Frame();
  SimulationDataCenter::Instance().ApplicationPause(true);
  Frame();
  EXPECT_EQ(Stored(), "");
  LogIn();
  EXPECT_NE(Stored(), "");
}

}  // namespace
}  // namespace HotFix_Project::VQD
