// The screens that form armies, in worlds of all kinds.
#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/ScrollView.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierChoice.h"
#include "features/heroes/PanelID.h"
#include "features/mail/BattleReport.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/messages.h"
#include "tests/features/Screen.h"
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
  static constexpr int32_t formation = PanelID::ArmyCreatePanel;
  static constexpr int32_t guards = 0, militia = 1;  // their rows: the strongest come first
  static UIIntInputComponent& SliderOf(int32_t row) {
    auto& soldiers = *Named(formation, "soldierGrid").Get<UIBaseListComponent>();
    return *soldiers.GetItemData(row)->Obj()->GetBelow<UIIntInputComponent>();
  }
};

TEST_F(ArmyScreens, KeepWhatWasChosenWhileOtherArmiesComeAndGo) {
  EnterWorld();
  Open(formation);
  auto offer = [] { return Named(formation, "fastChooseSoldierBtn").GetBelow<Engine::Label>()->Text(); };
  EXPECT_TRUE(offer().starts_with("The best +")) << offer() << ": it is full, but of militiamen";
  const int32_t others = SliderOf(guards).Value();
  SliderOf(militia).UpdateVaule(120);
  Frame(3);
  EXPECT_EQ(SliderOf(militia).Value(), 120);
  world->Tell([](MPlayerData& changes) {
    StandIns::Part(StandIns::Part(changes.armyModule).armyMap)
        .datas.Set("riders", Schema::New(MArmyData{.id = "riders", .state = 1}));
  });
  ASSERT_TRUE(Until([] { return GameData::Instance().ArmyData->GetSelfArmyVM("riders") != nullptr; }));
  Frame(5);
  EXPECT_EQ(SliderOf(militia).Value(), 120);
  EXPECT_EQ(SliderOf(guards).Value(), others);
  SliderOf(guards).UpdateVaule(100000);
  Frame(3);
  EXPECT_EQ(Named(formation, "armySizeProp").FindChild("Now")->Get<Engine::Label>()->Text(), "340")
      << "120 and all 220 of the others";

  auto power = [] { return Named(formation, "powerValue").Get<Engine::Label>()->Text(); };
  Tap(Named(formation, "clearSoldierBtn"));
  Frame(3);
  EXPECT_EQ(power(), "0");
  Tap(Named(formation, "fastChooseSoldierBtn"));
  Frame(3);
  EXPECT_NE(power(), "0");
  EXPECT_EQ(power(), ResourceUtils::GetResourceShowStr(StrongestArmy().power)) << "as the steward reckons";
  EXPECT_EQ(SliderOf(guards).Value(), 220) << "the strongest go first";
  EXPECT_EQ(offer(), "Fill up");
}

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
  for (int32_t id : {int32_t{PanelID::OfficialListPanel}, formation}) {
    Open(id);
    EXPECT_FALSE(IsOpen(PanelID::MainUIPanel));
    PanelUtils::ClosePanel(id);
    EXPECT_TRUE(Until([] { return IsOpen(PanelID::MainUIPanel); })) << id;
    Frame(30);
  }
}

// Who has no hero is sent there, before it has ever been seen.
TEST_F(ArmyScreens, LeaveTheirVisitorsInTheHall) {
  EnterWorld();
  Open(PanelID::MainUIPanel);
  Open(formation);
  PanelUtils::OpenPanel(PanelID::OfficialListPanel);
  PanelUtils::ClosePanel(formation);
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::OfficialListPanel); }));
  Open(PanelID::TechPanel);
  PanelManager::Instance().AnswerBackKey();
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::TechPanel); }));
  Frame(30);
  EXPECT_TRUE(IsOpen(PanelID::OfficialListPanel));
  EXPECT_FALSE(IsOpen(PanelID::MainUIPanel)) << "it would lie over the hall";
}

// A hero without an army forms one; the order that opened the screen waits for it, and is forgotten on the
// way back.
TEST_F(ArmyScreens, FormAnArmyForWhoeverHasNone) {
  EnterWorld();
  UpdateState(R"({"armyModule": {"armyMap": {"delList": ["guard", "riders", "pilgrims", "challengers"]}}})");
  server.Run([&] { world->player.armyModule->armyMap->datas.Clear(); });
  ArmyManager& manager = ArmyManager::Instance();
  manager.CheckSetOutByEvent(
      {.setoutType = ArmyConfig::ArmySetoutType::DESPOIL, .targetX = 736, .targetY = 744});
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::ChooseArmyHeroPanel); }));
  Frame(30);
  Tap(Named(PanelID::ChooseArmyHeroPanel, "creatArmyBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(formation) && GameData::Instance().ArmyData->GetFirstArmyVM(); }));
  Frame(30);
  EXPECT_TRUE(manager.form.armySetoutContext);
  EXPECT_GT(SliderOf(0).Value(), 0);
  Tap(Named(formation, "returnBtn"));
  EXPECT_TRUE(Until([] { return !IsOpen(formation); }));
  EXPECT_FALSE(manager.form.armySetoutContext);
}

// On a slow link the player has chosen its soldiers before the server has made the army.
TEST_F(ArmyScreens, SendANewArmyAsSoonAsItIsMade) {
  EnterWorld();
  world->pace = 10;
  UpdateState(R"({"armyModule": {"armyMap": {"delList": ["guard", "riders", "pilgrims", "challengers"]}}})");
  server.Run([&] { world->player.armyModule->armyMap->datas.Clear(); });
  ArmyManager::Instance().CheckSetOutByEvent(
      {.setoutType = ArmyConfig::ArmySetoutType::CAMPING, .targetX = 736, .targetY = 744});
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::ChooseArmyHeroPanel); }));
  Frame(30);
  server.HoldAnswers(true);
  Tap(Named(PanelID::ChooseArmyHeroPanel, "creatArmyBtn"));
  ASSERT_TRUE(Until([] { return IsOpen(formation); }));
  Frame(30);
  bool isRefused = false;
  Listen<ME_ShowNotice>([&](const auto&) { isRefused = true; });
  Tap(Named(formation, "saveSoldierBtn"));
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([] {
    ArmyViewModelPtr army = GameData::Instance().ArmyData->GetFirstArmyVM();
    return army && army->ArmyData->state == 1 && !IsOpen(formation);
  }));
  EXPECT_FALSE(isRefused);
}

TEST_F(ArmyScreens, LeadToTheTrainingWhoeverHasNobodyForHisHero) {
  EnterWorld();
  UpdateState(R"({"soldierModule": {"soldierMap": {"delList": [101, 103]}},
                  "armyModule": {"armyMap": {"datas": {"guard": {"soldiers": {"delList": [101, 103]}}}}}})");
  Open(formation);
  EXPECT_TRUE(Named(formation, "noSoldierTips").IsActiveInScene());
  Tap(Named(formation, "saveSoldierBtn"));
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::OfficialListPanel) && !IsOpen(formation); }));
}

TEST_F(ArmyScreens, PromiseTheStrengthThatTheReportCounts) {
  EnterWorld();
  const ArmyGameData& armies = *GameData::Instance().ArmyData;
  const ArmyViewModelPtr army = armies.GetSelfArmyVM("guard");
  const auto promised = static_cast<double>(armies.CalculateFightNum(*army, {}));
  StandIns::Fight(*world, MArmyData(*army->ArmyData), 736, 744);
  const auto told = Engine::Json::Parse(world->battles.begin()->second);
  const BattleReport report(Schema::FromJson<Client::BattleJsonObject>(told));
  EXPECT_NEAR(report.mine.power, promised, 6) << "each kind is rounded, and so are its losses";
}

TEST_F(ArmyScreens, OpenForWhoeverHasNothingAndForWhoeverHasAll) {
  for (const char* name : {"bare", "empty", "extreme"}) {
    SCOPED_TRACE(name);
    EnterWorld(name);
    SampleGame::Thing("hero");
    for (int32_t id :
         {PanelID::HeroListPanel, PanelID::HeroDetailPanel, PanelID::HeroStarUpPanel, PanelID::HeroSkillPop,
          PanelID::HeroEquipPop, PanelID::ResolvePanel, PanelID::BuyExpPanel, PanelID::ArmyChoosePanel,
          PanelID::ChooseArmyHeroPanel, PanelID::ArmyCreatePanel, PanelID::SoldierManage}) {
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

TEST_F(ArmyScreens, CountEverySoldierAndKeepTheView) {
  EnterWorld();
  UpdateState(
      R"({"soldierModule": {"soldierMap": {"delList": [103, 201, 302], "datas": {"101": {"count": 500}}},
                                    "woundedSoldierMap": {"delList": [103, 302], "datas": {"101": {"count": 20}}}},
                  "armyModule": {"armyMap": {"delList": ["riders", "pilgrims", "challengers"], "datas": {
                    "guard": {"soldiers": {"delList": [103], "datas": {"101": 300}}}}}}})");
  Open(PanelID::SoldierManage);
  auto said = [](const char* label) {
    return Named(PanelID::SoldierManage, label).Get<Engine::Label>()->Text();
  };
  EXPECT_EQ(said("AllCount"), "821") << "with their hero";
  EXPECT_TRUE(said("Expedition").starts_with("300/")) << said("Expedition");

  auto& places = *Named(PanelID::SoldierManage, "ListGrid").Get<UIBaseListComponent>();
  auto isFolded = [&](int32_t place) {
    auto* parts = places.GetItemData(place)->Obj()->Get<Engine::TemplateParts>();
    return !parts->GetSingleData("HideWidget")->IsActive();
  };
  Tap(*places.GetItemData(0)->Obj()->FindChild("Head"));
  ASSERT_TRUE(isFolded(0));
  places.scrollView->MoveRelative({0, 60, 0});
  const float before = places.scrollView->object.LocalPosition().y;
  UpdateState(R"({"soldierModule": {"soldierMap": {"datas": {"101": {"count": 1501}}}}})");
  Frame(5);
  EXPECT_EQ(said("AllCount"), "1822");
  EXPECT_TRUE(isFolded(0));
  EXPECT_EQ(places.scrollView->object.LocalPosition().y, before);
}

// Whatever the player has learnt makes each of his soldiers worth more.
TEST_F(ArmyScreens, SayWhatMakesSoldiersStronger) {
  struct Case {
    const char* properties;
    const char* gain;
  };
  for (const Case& one :
       {Case{"{}", "+0%"}, {R"({"10060": 0.5, "10061": 0.5})", "+20%"}, {R"({"10063": 1})", "+50%"}}) {
    UpdateState(R"({"propModule": {"propMap": {"delList": [10060, 10061, 10063]}}})");
    UpdateState(R"({"propModule": {"propMap": {"datas": )" + std::string(one.properties) + "}}}");
    const auto& militia = *Game::Meta::MetaSoldier::Get(101);
    float power = GameData::Instance().ArmyData->PowerUnder("", militia);
    EXPECT_EQ(Engine::FormatNumber(power / static_cast<float>(militia.power) - 1, "+0.##%;-0.##%;+0%"),
              one.gain);
  }
}

}  // namespace
}  // namespace HotFix_Project
