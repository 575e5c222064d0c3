// The screens that form armies, in worlds of all kinds.
#include "config/HeroTables.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/AttackEnemyStaminaCache.h"
#include "features/armies/PanelID.h"
#include "features/heroes/HeroCells.h"
#include "features/heroes/PanelID.h"
#include "features/mail/BattleReport.h"
#include "features/officials/PanelID.h"
#include "map/data/MapNodeData.h"
#include "model/GameData.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages/armies.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/map.h"
#include "tests/features/Screen.h"
#include "tools/standins/rules/Rules.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;

class ArmyScreens : public FeatureScreen {
 protected:
  static constexpr int32_t formation = PanelID::ArmyCreatePanel, leaders = PanelID::ChooseArmyHeroPanel;
  static constexpr int32_t militia = 0, guards = 1;  // their rows: as the army has them
  // Finds the row's slider anew at each call, so a redraw of the list in between does no harm. The
  // formation screen has to be open.
  static UIIntInputComponent& SliderOf(int32_t row) {
    auto& soldiers = *Named(formation, "soldierGrid").Get<UIBaseListComponent>();
    return *soldiers.GetItemData(row)->Obj()->GetBelow<UIIntInputComponent>();
  }
  // The text of the first label at or below the named part.
  static std::string Said(int32_t id, const char* part) {
    return Named(id, part).GetBelow<Engine::Label>()->Text();
  }
  // Goes by the hero's id in the row's data, not by the name shown. It throws if no row has him,
  // so a test can't go on with the wrong leader.
  static void TapLeader(const char* heroId) {
    for (const ItemDataPtr& row : Named(leaders, "heroGrid").Get<UIBaseListComponent>()->ItemList())
      if (row->Data().As<ChooseArmyHeroViewModel>()->heroVO->Id == heroId) return Tap(*row->Obj());
    throw std::runtime_error("He isn't offered");
  }
  // The client forgets its armies through an update, the server's world by clearing its map. If
  // just one side did, the two would disagree about who exists.
  void DisbandAll() {
    UpdateState(
        R"({"armyModule": {"armyMap": {"delList": ["guard", "riders", "pilgrims", "challengers"]}}})");
    server.Run([&] { world->player.armyModule->armyMap->datas.Clear(); });
  }
};

// The army starts with 260 militia and 100 guards, 360 in all, which is also as many as the leader
// can take. The steps build on each other: each starts from the sliders as the one before left
// them.
TEST_F(ArmyScreens, KeepWhatWasChosenWhileOtherArmiesComeAndGo) {
  EnterWorld();
  Open(formation);
  // The strength of the army as the server knows it. It must not move while sliders do, unlike the
  // figure that chosen() reads.
  auto army = [] { return Said(formation, "powerValue"); };
  auto chosen = [] {
    return Named(formation, "totalPowerProp").FindChild("Value")->Get<Engine::Label>()->Text();
  };
  const std::string power = army();
  EXPECT_EQ(chosen(), power);
  EXPECT_EQ(SliderOf(guards).Value(), 100);
  SliderOf(militia).UpdateVaule(120);
  Frame(3);
  EXPECT_EQ(SliderOf(militia).Value(), 120);
  // News of another army makes the screen hear of armies while 120 is chosen. If it filled its
  // rows from the record again, the militia would jump back to 260.
  world->Tell([](MPlayerData& changes) {
    StandIns::Part(StandIns::Part(changes.armyModule).armyMap)
        .datas.Set("riders", Schema::New(MArmyData{.id = "riders", .state = 1}));
  });
  ASSERT_TRUE(Until([] { return GameData::Instance().ArmyData->GetSelfArmyVM("riders") != nullptr; }));
  Frame(5);
  EXPECT_EQ(SliderOf(militia).Value(), 120);
  EXPECT_EQ(SliderOf(guards).Value(), 100);
  // Far more than there are: the slider stops at the 220 guards available. With the 120 militia
  // that makes 340, still below the limit of 360.
  SliderOf(guards).UpdateVaule(100000);
  Frame(3);
  EXPECT_EQ(Named(formation, "armySizeProp").FindChild("Count/Now")->Get<Engine::Label>()->Text(), "340")
      << "120 and all 220 of the others";
  EXPECT_EQ(army(), power) << "as it stands";
  EXPECT_NE(chosen(), power);

  Tap(Named(formation, "clearSoldierBtn"));
  Frame(3);
  EXPECT_EQ(chosen(), "0");
  // An army of nobody isn't saved, so the screen has to stay.
  Tap(Named(formation, "saveSoldierBtn"));
  Frame(60);
  EXPECT_TRUE(IsOpen(formation)) << "nobody would go";
  // Filling goes row by row: the militia alone reach 360, so nothing is left for the guards.
  Tap(Named(formation, "fastChooseSoldierBtn"));
  Frame(3);
  EXPECT_EQ(SliderOf(militia).Value() + SliderOf(guards).Value(), 360);
  EXPECT_EQ(SliderOf(guards).Value(), 0) << "the first ones fill it";
  Frame(30);
  std::string told;
  // Listens from here on, so that told holds what the second touch brings about.
  Listen<ME_ShowNotice>([&](const auto& notice) { told = notice.content; });
  Tap(Named(formation, "fastChooseSoldierBtn"));
  EXPECT_EQ(told, "Nobody else can go.");

  Tap(Named(formation, "clearHeroBtn"));
  Frame(3);
  EXPECT_EQ(chosen(), "0") << "nobody leads them";
  Frame(30);
  // Choosing a leader again starts from the army's record, not from the 360 that were chosen
  // before he was taken away.
  Tap(Named(formation, "fastChooseHeroBtn"));
  Frame(3);
  EXPECT_EQ(SliderOf(militia).Value(), 260) << "as the army has them";
}

// With the link closed the touch can't reach the server. The screen must neither close as if it
// had been saved nor fall back to the army's 260.
TEST_F(ArmyScreens, KeepWhatWasChosenWhenItCannotBeSent) {
  EnterWorld();
  Open(formation);
  SliderOf(militia).UpdateVaule(120);
  Frame(3);
  Game::Net::NetworkManager::Instance().Close();
  Tap(Named(formation, "saveSoldierBtn"));
  Frame(60);
  ASSERT_TRUE(IsOpen(formation));
  EXPECT_EQ(SliderOf(militia).Value(), 120);
}

TEST_F(ArmyScreens, GiveBackTheMainScreenAlsoAfterAVisitToTheHall) {
  EnterWorld();
  Open(PanelID::MainUIPanel);
  // The cast gives both elements one type, without which the type of the braced list couldn't be
  // deduced.
  for (int32_t id : {int32_t{PanelID::OfficialListPanel}, formation}) {
    Open(id);
    EXPECT_FALSE(IsOpen(PanelID::MainUIPanel));
    PanelUtils::ClosePanel(id);
    // Waits, because the main screen needn't be back in the frame in which the panel closes.
    EXPECT_TRUE(Until([] { return IsOpen(PanelID::MainUIPanel); })) << id;
    Frame(30);
  }
}

// Who has no hero is sent there, before it has ever been seen.
TEST_F(ArmyScreens, LeaveTheirVisitorsInTheHall) {
  EnterWorld();
  Open(PanelID::MainUIPanel);
  Open(formation);
  // The hall is asked for while the formation screen is still open, and that one closes right
  // after, with no frame in between. Its closing would normally bring the main screen back, which
  // must not happen here.
  PanelUtils::OpenPanel(PanelID::OfficialListPanel);
  PanelUtils::ClosePanel(formation);
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::OfficialListPanel); }));
  Open(PanelID::TechPanel);
  // Leaving a panel that was opened from the hall leads back to the hall, not past it to the main
  // screen.
  PanelManager::Instance().AnswerBackKey();
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::TechPanel); }));
  Frame(30);
  EXPECT_TRUE(IsOpen(PanelID::OfficialListPanel));
  EXPECT_FALSE(IsOpen(PanelID::MainUIPanel)) << "it would lie over the hall";
}

// Who hasn't picked anybody goes on to where armies are chosen, and from there back.
TEST_F(ArmyScreens, FormAnArmyForWhoeverHasNone) {
  EnterWorld();
  // Without any army the order below can't pick one, so it has to lead to the choice of a leader.
  DisbandAll();
  ArmyManager& manager = ArmyManager::Instance();
  manager.CheckSetOutByEvent(
      {.setoutType = ArmyConfig::ArmySetoutType::DESPOIL, .targetX = 736, .targetY = 744});
  ASSERT_TRUE(Until([] { return IsOpen(leaders); }));
  Frame(30);
  // Touched with nobody picked: this must make no army, but go on to the list of armies.
  Tap(Named(leaders, "creatArmyBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::ArmyChoosePanel) && !IsOpen(leaders); }));
  Frame(30);
  EXPECT_FALSE(GameData::Instance().ArmyData->GetFirstArmyVM()) << "nobody was picked";
  // The first place has no army yet, so it leads back to the leaders.
  Tap(*Named(PanelID::ArmyChoosePanel, "armyGrid").Get<UIBaseListComponent>()->GetItemData(0)->Obj());
  ASSERT_TRUE(Until([] { return IsOpen(leaders); }));
  Frame(30);
  TapLeader("brand");
  TapLeader("rowan");
  // The hero touched last is not the one who leads in the end: the new army must be rowan's.
  TapLeader("brand");  // who serves in the hall stays there
  Tap(Named(leaders, "creatArmyBtn"));
  // The screen and the new army's record may arrive in either order, so both are awaited.
  ASSERT_TRUE(Until([] { return IsOpen(formation) && GameData::Instance().ArmyData->GetFirstArmyVM(); }));
  Frame(30);
  EXPECT_EQ(GameData::Instance().ArmyData->GetFirstArmyVM()->ArmyData->heroId, "rowan");
  // The order given at the start has survived the way through three screens. Saving would send the
  // army there.
  EXPECT_TRUE(manager.form.armySetoutContext);
  // Soldiers are already proposed for the new army, although none have been saved.
  EXPECT_GT(SliderOf(0).Value(), 0);
  Tap(Named(formation, "returnBtn"));
  constexpr int32_t armies = PanelID::ArmyChoosePanel;
  ASSERT_TRUE(Until([] { return IsOpen(armies) && !IsOpen(formation); }));
  // Going back gives the order up. If it stayed, an army formed later would march to a land that
  // nobody has asked for since.
  EXPECT_FALSE(manager.form.armySetoutContext);

  // The same way without an order.
  PanelUtils::ClosePanel(armies);
  ASSERT_TRUE(Until([] { return !IsOpen(armies); }));
  Open(armies);
  // The army exists now, but was left without being saved, and so its row opens the formation
  // screen rather than that of the leaders.
  Tap(*Named(armies, "armyGrid").Get<UIBaseListComponent>()->GetItemData(0)->Obj());
  ASSERT_TRUE(Until([] { return IsOpen(formation) && !IsOpen(armies); }));
  Frame(30);
  Tap(Named(formation, "returnBtn"));
  EXPECT_TRUE(Until([] { return IsOpen(armies) && !IsOpen(formation); }));
}

// An army that could go is touched while no goal is known: a notice explains what to do, and the
// list stays open.
TEST_F(ArmyScreens, SayWhereAnArmyIsToldItsGoal) {
  EnterWorld();
  std::string told;
  Listen<ME_ShowNotice>([&](const auto& notice) { told = notice.content; });
  Open(PanelID::ArmyChoosePanel);
  Tap(*Named(PanelID::ArmyChoosePanel, "armyGrid").Get<UIBaseListComponent>()->GetItemData(0)->Obj());
  EXPECT_TRUE(told.starts_with("Where to?")) << told;
  EXPECT_TRUE(IsOpen(PanelID::ArmyChoosePanel));
}

TEST_F(ArmyScreens, LeaveALandToWhoeverHasTakenItMeanwhile) {
  EnterWorld();
  MapFakeNodeData land;
  land.x = 736;
  land.y = 744;
  constexpr int32_t armies = PanelID::ArmyChoosePanel;
  // The taken land comes first because the army stays at home then. In the second round it does
  // march, and it would no longer be free for another try.
  for (const bool isTaken : {true, false}) {
    // The goal describes the land as it was when the list opened, so that a change of owner can be
    // noticed when an army is picked.
    Open(armies, ArmyConfig::ArmyEventData{.setoutType = ArmyConfig::ArmySetoutType::ATTACK,
                                           .targetX = land.x,
                                           .targetY = land.y,
                                           .goal = MapGoal(land)});
    // Somebody else's land appears at the same place while the list is open.
    if (isTaken)
      server.Push(GcLandEnterEyeshot{
          .land = Schema::New(MSceneLandData{
              .id = "lost", .ownerId = 8, .cityId = "enemy", .type = 1, .x = land.x, .y = land.y})});
    Frame(5);
    Tap(*Named(armies, "armyGrid").Get<UIBaseListComponent>()->GetItemData(0)->Obj());
    EXPECT_TRUE(Until([] { return !IsOpen(armies); }));
    Frame(30);
    const ArmyViewModelPtr army = GameData::Instance().ArmyData->GetFirstArmyVM();
    // A state that was never told counts as 0, at home; 1 is on the march. The list closes in both
    // rounds, so the state alone tells whether an order was carried out.
    EXPECT_EQ(army->ArmyData->state.value_or(0), isTaken ? 0 : 1);
  }
}

// The way back decides as the button does: whoever is picked leads from now on, also if he does already.
TEST_F(ArmyScreens, ChangeTheLeaderOnlyWhenOneIsPicked) {
  EnterWorld();
  std::string asked;
  // Takes the place of the server's own answer: it notes who was asked for and changes nothing.
  // The army's leader therefore stays the same through all six rounds.
  server.Answer<CgArmyEdit>([&](const CgArmyEdit& request) {
    asked += request.heroId + " ";
    return StandIns::GameServer::Reply{GcArmyEdit{}};
  });
  for (const char* way : {"creatArmyBtn", "returnBtn"})
    for (const char* hero : {"", "osric", "tilda"}) {
      Open(leaders, ArmyParamVO{.officaleId = "91"});
      if (*hero) TapLeader(hero);
      Tap(Named(leaders, way));
      ASSERT_TRUE(Until([] { return IsOpen(formation) && !IsOpen(leaders); }));
      PanelUtils::ClosePanel(formation);
      Frame(30);
    }
  // Six rounds, but four requests: each way sends none for the empty name and one for either hero,
  // in the order of the loops.
  EXPECT_EQ(asked, "osric tilda osric tilda ");
}

// On a slow link nobody can be chosen for an army that the server has not made yet.
TEST_F(ArmyScreens, ShowANewArmyAsSoonAsItIsMade) {
  EnterWorld();
  world->pace = 10;
  DisbandAll();
  ArmyManager::Instance().CheckSetOutByEvent(
      {.setoutType = ArmyConfig::ArmySetoutType::CAMPING, .targetX = 736, .targetY = 744});
  ASSERT_TRUE(Until([] { return IsOpen(leaders); }));
  Frame(30);
  TapLeader("rowan");
  // Held back just before the touch that asks for the army, so that the request goes out but its
  // answer waits.
  server.HoldAnswers(true);
  Tap(Named(leaders, "creatArmyBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(formation); }));
  Frame(30);
  EXPECT_TRUE(Named(formation, "topLeft").IsActive()) << "who is to lead it";
  // Saving has to do nothing as long as the army is missing.
  Tap(Named(formation, "saveSoldierBtn"));
  Frame(30);
  ASSERT_TRUE(IsOpen(formation));
  server.HoldAnswers(false);
  // A size other than 0 is the sign that the screen has taken over the new army without being
  // opened again.
  ASSERT_TRUE(Until([] { return Said(formation, "armySizeProp") != "0"; }));
  Frame(5);
  Tap(Named(formation, "saveSoldierBtn"));
  // State 1 shows that the camping order from the beginning was remembered and sent after saving.
  EXPECT_TRUE(Until([] {
    ArmyViewModelPtr army = GameData::Instance().ArmyData->GetFirstArmyVM();
    return army && army->ArmyData->state == 1 && !IsOpen(formation);
  }));
}

// An archer takes the place of whoever leads infantry, who then comes back.
TEST_F(ArmyScreens, LetWhoeverWasPickedLeadBeforeTheServerHasAnswered) {
  EnterWorld();
  const ArmyViewModelPtr army = GameData::Instance().ArmyData->GetFirstArmyVM();
  auto leader = [] {
    return Named(formation, "nameLv").FindChild("Texts/Name")->Get<Engine::Label>()->Text();
  };
  // Opens the formation, goes to the leaders, picks one and comes back with the answer still held.
  // An ASSERT in here leaves the lambda alone, which is why callers wrap it in
  // ASSERT_NO_FATAL_FAILURE. Callers also have to release the answers.
  auto pick = [this](const char* hero) {
    Open(formation);
    Tap(Named(formation, "selectHero"));
    ASSERT_TRUE(Until([] { return IsOpen(leaders) && !IsOpen(formation); }));
    Frame(30);
    TapLeader(hero);
    server.HoldAnswers(true);
    Tap(Named(leaders, "creatArmyBtn"));
    ASSERT_TRUE(Until([] { return IsOpen(formation) && !IsOpen(leaders); }));
    Frame(30);
  };
  ASSERT_NO_FATAL_FAILURE(pick("tilda"));
  EXPECT_EQ(leader(), "Wenna Fletcher");
  // Also after another look at who there is.
  Tap(Named(formation, "selectHero"));
  ASSERT_TRUE(Until([] { return IsOpen(leaders) && !IsOpen(formation); }));
  Frame(30);
  Tap(Named(leaders, "returnBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(formation) && !IsOpen(leaders); }));
  Frame(30);
  EXPECT_EQ(leader(), "Wenna Fletcher");
  // Chosen for the new leader while the army's record still names the old one. The answer must not
  // overwrite it.
  SliderOf(0).UpdateVaule(7);
  server.HoldAnswers(false);
  ASSERT_TRUE(Until([&] { return army->ArmyData->heroId == "tilda"; }));
  Frame(5);
  EXPECT_EQ(SliderOf(0).Value(), 7) << "as it was chosen meanwhile";
  EXPECT_EQ(Said(formation, "powerValue"),
            Named(formation, "totalPowerProp").FindChild("Value")->Get<Engine::Label>()->Text())
      << "hers, no longer his";
  PanelUtils::ClosePanel(formation);
  Frame(60);

  ASSERT_NO_FATAL_FAILURE(pick("osric"));
  SliderOf(militia).UpdateVaule(9);
  // Saved while the change of leader is unanswered: both requests wait at the server, and the army
  // must end up with osric and with 9 militia.
  Tap(Named(formation, "saveSoldierBtn"));
  Frame(30);
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return army->ArmyData->soldiers->datas.Get(101) == 9; }));
  EXPECT_EQ(army->ArmyData->heroId, "osric");

  // From here on each change of leader is refused, for both of the picks that follow.
  server.Answer<CgArmyEdit>([](const CgArmyEdit&) { return StandIns::GameServer::Reply{BizReqError{}}; });
  ASSERT_NO_FATAL_FAILURE(pick("tilda"));
  server.HoldAnswers(false);
  // The name goes back to the leader in the army's record, without the screen being opened again.
  EXPECT_TRUE(Until([&] { return leader() == "Osric Oakhand"; })) << "she was refused";

  // The refusal may come before the screen does.
  ASSERT_NO_FATAL_FAILURE(pick("tilda"));
  PanelUtils::ClosePanel(formation);
  Frame(60);
  // Now the refusal arrives while the formation is closed. When it opens again, nothing may be
  // left of the pick.
  server.HoldAnswers(false);
  Frame(5);
  Open(formation);
  EXPECT_EQ(leader(), "Osric Oakhand");
}

// The client's forecast and the report of a fight are calculated apart, and players compare the
// two figures.
TEST_F(ArmyScreens, PromiseTheStrengthThatTheReportCounts) {
  EnterWorld();
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  const ArmyViewModelPtr army = armies.GetSelfArmyVM("guard");
  const auto promised = static_cast<double>(armies.CalculateFightNum(*army, {}));
  // Fights with a copy of the record, so that losses don't change the army whose strength was
  // promised.
  StandIns::Fight(*world, MArmyData(*army->ArmyData), 736, 744);
  const auto told = Engine::Json::Parse(world->battles.begin()->second);
  const BattleReport report(Schema::FromJson<Client::BattleJsonObject>(told));
  EXPECT_NEAR(report.mine.power, promised, 6) << "each kind is rounded, and so are its losses";
}

// Each panel is opened in each of the three worlds and has to get by without an error in the log.
TEST_F(ArmyScreens, OpenForWhoeverHasNothingAndForWhoeverHasAll) {
  for (const char* name : {"bare", "empty", "extreme"}) {
    SCOPED_TRACE(name);
    EnterWorld(name);
    SampleGame::Thing("hero");
    for (int32_t id :
         {PanelID::HeroListPanel, PanelID::HeroDetailPanel, PanelID::HeroStarUpPanel, PanelID::HeroSkillPop,
          PanelID::HeroEquipPop, PanelID::ResolvePanel, PanelID::BuyExpPanel, PanelID::ArmyChoosePanel,
          PanelID::ChooseArmyHeroPanel, PanelID::ArmyCreatePanel, PanelID::SoldierManage}) {
      // A new capture for each panel, so that an error is reported under the id of the panel that
      // caused it.
      Engine::LogCapture log;
      PanelUtils::OpenPanel(id);
      Frame(40);
      PanelUtils::ClosePanel(id);
      Frame(40);
      for (const auto& line : log.lines)
        if (line.kind == Engine::LogKind::Error) ADD_FAILURE() << id << ": " << line.text;
    }
  }
}

// The city has 500 soldiers and 20 wounded, and the army's 300 are among the 500 while it is at
// home. With its hero that makes 500 + 20 + 1 = 521.
TEST_F(ArmyScreens, CountEverySoldier) {
  EnterWorld();
  UpdateState(
      R"({"soldierModule": {"soldierMap": {"delList": [103, 201, 302], "datas": {"101": {"count": 500}}},
                                    "woundedSoldierMap": {"delList": [103, 302], "datas": {"101": {"count": 20}}}},
                  "armyModule": {"armyMap": {"delList": ["riders", "pilgrims", "challengers"], "datas": {
                    "guard": {"soldiers": {"delList": [103], "datas": {"101": 300}}}}}}})");
  Open(PanelID::SoldierManage);
  EXPECT_EQ(Said(PanelID::SoldierManage, "AllCount"), "521")
      << "the army at home is in the city, but for its hero";
  PanelUtils::ClosePanel(PanelID::SoldierManage);
  Frame(60);
  // On the march the 300 are counted on top: 500 + 20 + 300 + 1 = 821.
  UpdateState(R"({"armyModule": {"armyMap": {"datas": {"guard": {"state": 1}}}}})");
  Open(PanelID::SoldierManage);
  EXPECT_EQ(Said(PanelID::SoldierManage, "AllCount"), "821") << "with their hero";
  EXPECT_TRUE(Said(PanelID::SoldierManage, "Expedition").starts_with("300/"));

  auto& places = *Named(PanelID::SoldierManage, "ListGrid").Get<UIBaseListComponent>();
  // A touch on a place's head folds it: the part with its rows is hidden.
  Tap(*places.GetItemData(0)->Obj()->FindChild("Head"));
  EXPECT_FALSE(
      places.GetItemData(0)->Obj()->Get<Engine::TemplateParts>()->GetSingleData("HideWidget")->IsActive());
}

// What was folded has to outlast a new login, and for the right place: the first army stays
// folded, the second open.
TEST_F(ArmyScreens, KeepOneOfTwoArmiesFoldedAfterALostLink) {
  EnterWorld();
  UpdateState(R"({"armyModule": {"armyMap": {"datas": {"second": {"id": "second", "heroId": "tilda"}}}}})");
  Open(PanelID::SoldierManage);
  auto& places = *Named(PanelID::SoldierManage, "ListGrid").Get<UIBaseListComponent>();
  // Looks the row up at each call, because the login may have redrawn the list.
  auto isFolded = [&](int32_t place) {
    const auto& parts = *places.GetItemData(place)->Obj()->Get<Engine::TemplateParts>();
    return !parts.GetSingleData("HideWidget")->IsActive();
  };
  Tap(*places.GetItemData(1)->Obj()->FindChild("Head"));
  LogInAgain();
  EXPECT_TRUE(isFolded(1));
  EXPECT_FALSE(isFolded(2));
}

TEST_F(ArmyScreens, SayWhatMakesSoldiersStronger) {
  EnterWorld();
  Open(formation);
  auto& soldiers = *Named(formation, "soldierGrid").Get<UIBaseListComponent>();
  ChooseSoldierViewVO& row = *ArmyManager::Instance().SoldierViewVOList[militia];
  // Both factors above 1 are exact as binary fractions, so no rounding gets into the text: 1.125
  // is 12.5% more, 1.5 is 50%. The first element names the pair's type for the others.
  for (const auto& [factor, told] : {std::pair(1.0f, ""), {1.125f, "+12.5%"}, {1.5f, "+50%"}}) {
    row.power = static_cast<float>(row.meta->power) * factor;
    soldiers.Refresh(-1);
    Frame(3);
    const Engine::Object& gain =
        *soldiers.GetItemData(militia)->Obj()->Get<Engine::TemplateParts>()->GetSingleData("powerProp");
    // Without a gain the part is hidden, and its label may still hold an older text, so hidden
    // counts as empty.
    EXPECT_EQ(gain.IsActive() ? gain.GetBelow<Engine::Label>()->Text() : "", told);
  }
}

TEST_F(ArmyScreens, SayWhenTheCityHasNobodyForTheirLeader) {
  EnterWorld();
  // The militia are at 0 in both rounds, so a single soldier of the other kind decides whether the
  // hint shows.
  for (const char* count : {"1", "0"}) {
    UpdateState(R"({"soldierModule": {"soldierMap": {"datas": {"101": {"count": 0}, "103": {"count": )" +
                std::string(count) + "}}}}}");
    Open(formation);
    EXPECT_EQ(Named(formation, "noSoldierTips").IsActive(), *count == '0');
    PanelUtils::ClosePanel(formation);
    Frame(60);
  }
}

// A price holds for 60 seconds, the last moment included. Reading it then doesn't prolong it: a
// hundredth of a second later it is gone.
TEST_F(ArmyScreens, RememberThePriceOfAMarchForAMinute) {
  AttackEnemyStaminaCache costs;
  EXPECT_FALSE(costs.TryGetStamina(7));
  costs.SaveStamina(7, 15);
  Engine::Time().Advance(60);
  EXPECT_EQ(costs.TryGetStamina(7), 15);
  EXPECT_FALSE(costs.TryGetStamina(8));
  Engine::Time().Advance(0.01);
  EXPECT_FALSE(costs.TryGetStamina(7));
}

}  // namespace
}  // namespace HotFix_Project
