// The officials' hall in the stand-in server's world: each post does its work, and every way out gives back
// the map.
#include <ranges>
#include <set>

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "config/HeroTables.h"
#include "config/StoryTables.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Lighting.h"
#include "engine/kit/Bindings.h"
#include "features/armies/ArmyGameData.h"
#include "features/armies/PanelID.h"
#include "features/armies/SoldierGameData.h"
#include "features/bag/BagGameData.h"
#include "features/bag/PanelID.h"
#include "features/guide/GuideWay.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "map/flow/MapLeader.h"
#include "map/menus/MapPopupMenuItems.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using enum CommonOfficial::OfficialFunctionType;

class OfficialsHall : public FeatureScreen {
 protected:
  explicit OfficialsHall(const std::string& world = "world") {
    mapCamera.tag = "MainCamera";
    mapCamera.Add<Engine::Camera>();
    EnterWorld(world);
    Listen<ME_ShowNotice>([this](const auto& notice) { told.push_back(notice.content); });
    Listen<ME_OpenCloseUI>([this](const auto& event) {
      if (event.panelId == PanelID::OfficialListPanel) isMapTold = event.operateType == OpenOrClose::CLOSE;
    });
  }

  // A part of a screen by the name that its template gives it.
  static Engine::Object& Named(int32_t panelId, const char* name) {
    BaseUIPanel* shown = PanelManager::Instance().GetShowPanel(panelId);
    auto* parts =
        shown && shown->PanelObject() ? shown->PanelObject()->Get<Engine::TemplateParts>() : nullptr;
    Engine::Object* part = parts ? parts->GetSingleData(name) : nullptr;
    if (!part) throw std::runtime_error("Panel " + std::to_string(panelId) + " has no " + name);
    return *part;
  }
  static void TapPart(int32_t panelId, const char* name) { Tap(Named(panelId, name)); }
  // Whoever or whatever stands at that place of the hall itself.
  static void TapPlace(const char* name) {
    Engine::Vector3 chest = OfficaleRoomUtils::PlaceOf(name)->Position() + Engine::Vector3(0, 1.2f, 0);
    Engine::Input().Press(Engine::Vector2(OfficaleRoomUtils::OfficialCamera()->WorldToScreen(chest)));
    Frame();
    Engine::Input().Release();
    Frame(60);
  }
  static void TapRow(int32_t panelId, const char* list, const std::function<bool(const Datum&)>& isRow) {
    for (const ItemDataPtr& row : Named(panelId, list).Get<UIBaseListComponent>()->ItemList())
      if (row->Data() && isRow(row->Data())) {
        return Tap(*row->Obj());
      }
    throw std::runtime_error("The list has no such row");
  }
  static int64_t Gold() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  }
  static OfficialGameData& Posts() { return *GameData::Instance().OfficialData; }

  Engine::Object& mapCamera = Engine::Object::Create("MapCamera");
  std::vector<std::string> told;
  bool isMapTold = false;
};

TEST_F(OfficialsHall, LetsEachPostDoItsWork) {
  const SoldierGameData& soldiers = *GameData::Instance().SoldierData;
  const HeroGameData& heroes = *GameData::Instance().HeroData;
  int64_t before = 0;
  struct Work {
    const char* what;
    OfficialPanelOpenData post;
    std::function<int64_t()> amount;
    std::function<void()> act;
    int64_t gain, grows = 0;  // the latter by itself meanwhile
  };
  auto isKind = [](int32_t id) {
    return [id](const Datum& row) {
      auto* soldier = row.As<SoldierViewModel>();
      auto* wounded = row.As<TreatmentCardViewModel>();
      return (soldier && soldier->meta->id == id) || (wounded && wounded->meta->id == id);
    };
  };
  const Work works[] = {
      {"levy", {Collection}, Gold, [] { TapPart(PanelID::CollectionPanel, "collectionBtn"); }, 31400, 40},
      {"treat",
       {Treatment},
       [&] { return soldiers.GetAllWoundSoldierCount(); },
       [&] {
         TapRow(PanelID::TreatmentSubPanel, "dataGrid", isKind(101));
         ASSERT_TRUE(Until([] { return IsOpen(PanelID::TreatmentPopupPanel); }));
         TapPart(PanelID::TreatmentPopupPanel, "trainBtn");
       },
       -50},
      {"train",
       {Train},
       [&] { return soldiers.GetAllSoldierCount(); },
       [&] {
         PanelUtils::OpenPanel(PanelID::SoldierTrainPopupPanel, std::make_shared<SoldierViewModel>(103));
         ASSERT_TRUE(Until([] { return IsOpen(PanelID::SoldierTrainPopupPanel); }));
         TapPart(PanelID::SoldierTrainPopupPanel, "trainBtn");
       },
       30},
      {"recruit",
       {Recruit, OpenState::RecruitPanel},
       [&] { return heroes.GetSelfHeroCount(); },
       [] { TapPart(PanelID::RecruitSubPanel, "recruitBtn"); },
       1},
      {"appoint",
       {Train, OpenState::OpenAppointment},
       [] { return Posts().GetOfficerInfoByOfficialType(Train)->heroId == "hugo"; },
       [] {
         TapRow(PanelID::OfficialAppointmentSubPanel, "dataGrid",
                [](const Datum& row) { return row.As<HeroViewModel>()->Id == "hugo"; });
         TapPart(PanelID::OfficialAppointmentSubPanel, "confirmBtn");
       },
       1},
  };
  for (const Work& work : works) {
    SCOPED_TRACE(work.what);
    Open(PanelID::OfficialListPanel, work.post);
    before = work.amount();
    told.clear();
    work.act();
    EXPECT_TRUE(Until([&] { return work.amount() != before; }));
    EXPECT_NEAR(work.amount() - before, work.gain, work.grows);
    Frame(100);
    for (int32_t id :
         {PanelID::TreatmentPopupPanel, PanelID::SoldierTrainPopupPanel, PanelID::OfficialListPanel})
      PanelUtils::ClosePanel(id);
    Frame(60);
  }
}

// Who taps ten times wants it ten times, however fast he is; only a double tap is meant once.
TEST_F(OfficialsHall, TrainsAsOftenAsItIsAskedTo) {
  struct Case {
    int32_t taps, framesBetween, trainings;
  };
  Open(PanelID::SoldierTrainPopupPanel, std::make_shared<SoldierViewModel>(103));
  for (const Case& test : {Case{2, 5, 1}, Case{2, 25, 2}, Case{10, 5, 10}}) {
    SCOPED_TRACE(std::to_string(test.taps) + " taps, " + std::to_string(test.framesBetween) +
                 " frames between");
    told.clear();
    for (int32_t tap = 0; tap < test.taps; tap++) {
      TapPart(PanelID::SoldierTrainPopupPanel, "trainBtn");
      Frame(test.framesBetween);
    }
    EXPECT_TRUE(Until([&] { return std::ssize(told) >= test.trainings; }));
    Frame(150);
    EXPECT_EQ(std::ssize(told), test.trainings) << "and no more than that";
  }
}

TEST_F(OfficialsHall, ShowsThePostThatItMarks) {
  auto marked = [] {
    auto& posts = *Named(PanelID::OfficialListPanel, "officaleItems").Get<UIBaseListComponent>();
    return posts.SelectData().As<OfficialeViewModel>()->OfficialType();
  };
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Treatment});
  EXPECT_EQ(marked(), Treatment);
  TapRow(PanelID::OfficialListPanel, "officaleItems",
         [](const Datum& row) { return row.As<OfficialeViewModel>()->OfficialType() == Train; });
  Frame(5);
  EXPECT_EQ(marked(), Train);
  PanelUtils::OpenPanel(PanelID::SoldierTrainPopupPanel, std::make_shared<SoldierViewModel>(103));
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::SoldierTrainPopupPanel); }));
  Frame(30);
  TapPart(PanelID::SoldierTrainPopupPanel, "returnBtn");
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::SoldierTrainPopupPanel); }));
  Frame(5);
  EXPECT_EQ(marked(), Train) << "not the one that the hall was opened with";
  EXPECT_TRUE(IsOpen(PanelID::ArmyTrainingSubPanel));

  // Who leaves his post leaves the wounded without a window; whoever wants the post filled may move somebody.
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  Frame(60);
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Treatment});
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"4": {"heroId": ""}}}}})");
  TapRow(PanelID::TreatmentSubPanel, "dataGrid", [](const Datum&) { return true; });
  Frame(30);
  EXPECT_FALSE(IsOpen(PanelID::TreatmentPopupPanel));
  EXPECT_EQ(told.back(), "Nobody holds this post. Appoint a hero first.");
  UpdateState(R"({"heroModule": {"heroMap": {"delList": ["mira", "hugo", "rowan", "tilda", "wat"]}}})");
  TapRow(PanelID::OfficialListPanel, "officaleItems",
         [](const Datum& row) { return row.As<OfficialeViewModel>()->OfficialType() == Treatment; });
  Frame(5);
  EXPECT_TRUE(IsOpen(PanelID::OfficialAppointmentSubPanel));
  // A server may send its whole lists anew, and the heroes with them.
  EXPECT_TRUE(Until([] {
    UpdateState(R"({"heroModule": {"heroMap": {"delList": ["mira", "hugo", "rowan", "tilda", "wat", "hob",
                                                           "wenna", "brand", "isolde"]}},
                    "officialModule": {"officialMap": {"delList": [1, 2, 3, 4, 5]}}})");
    PanelUtils::OpenPanel(PanelID::OfficialListPanel, OfficialPanelOpenData{Treatment});
    Frame(5);
    return Named(PanelID::OfficialListPanel, "talkLbl").Get<Engine::Label>()->Text().starts_with("Heal:");
  }));
}

// The most rested stands first.
TEST_F(OfficialsHall, IsShownTheSamePostWhateverItsPlace) {
  constexpr int32_t toTraining = 30, toLevy = 38;
  auto pointedAt = [](int32_t step) -> std::string {
    const Engine::Object* post = GuideWay::ButtonOf(*Game::Meta::MetaGuide::Get(step));
    return post ? post->FindChild("Head/Name")->Get<Engine::Label>()->Text() : "none";
  };
  for (const char* vigour : {R"({"3": {"stamina": 90}, "4": {"stamina": 5}, "5": {"stamina": 5}})",
                             R"({"3": {"stamina": 5}, "4": {"stamina": 5}, "5": {"stamina": 90}})"}) {
    SCOPED_TRACE(vigour);
    UpdateState(R"({"officialModule": {"officialMap": {"datas": )" + std::string(vigour) + "}}}");
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train});
    EXPECT_EQ(pointedAt(toTraining), "Train");
    EXPECT_EQ(pointedAt(toLevy), "Levy");
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
}

class NewLord : public OfficialsHall {
 protected:
  NewLord() : OfficialsHall("empty") {}

  void HaveHeroes(int32_t count) {
    const HeroGameData& heroes = *GameData::Instance().HeroData;
    while (heroes.GetSelfHeroCount() < count) {
      const int32_t before = heroes.GetSelfHeroCount();
      NetManager::Instance().Send(CgRecruit{.single = true});
      ASSERT_TRUE(Until([&] { return heroes.GetSelfHeroCount() > before; }));
    }
  }
  // Under the hero who is offered first.
  void FormArmy() {
    constexpr int32_t leaders = PanelID::ChooseArmyHeroPanel, army = PanelID::ArmyCreatePanel;
    Open(leaders, ArmyParamVO{.officaleId = "91"});
    TapPart(leaders, "creatArmyBtn");
    ASSERT_TRUE(Until(
        [] { return GameData::Instance().ArmyData->GetFirstArmyVM() && IsOpen(army) && !IsOpen(leaders); }));
    PanelUtils::ClosePanel(army);
    Frame(60);
  }
};

// He has no army yet: what counts is the one that he would form.
TEST_F(NewLord, SeesHowHisFirstFightWouldEnd) {
  constexpr Engine::Vector2Int beside(736, 744);
  EXPECT_EQ(TheMapLeader().TellTarget(beside)->armyPower, 0) << "nobody could lead one";
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(1));
  const auto target = TheMapLeader().TellTarget(beside);
  EXPECT_EQ(target->army, std::vector<std::string>{"infantry1"}) << "his riders need another hero";
  EXPECT_GT(target->armyPower, 2 * target->power);
}

// He has two heroes, and three posts want somebody.
TEST_F(NewLord, KnowsWhatAPostCostsAndHowSomebodyLeavesIt) {
  constexpr int32_t hall = PanelID::OfficialListPanel, leaders = PanelID::ChooseArmyHeroPanel,
                    question = PanelID::ConfirmPanel;
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(2));
  Open(hall, OfficialPanelOpenData{Treatment});
  ASSERT_TRUE(Until([] { return IsOpen(question); })) << "he may only want to look";
  Frame(30);
  EXPECT_FALSE(Posts().SpecificOfficialHasHero(Treatment));
  TapPart(question, "okButton");
  ASSERT_TRUE(Until([] { return Posts().SpecificOfficialHasHero(Treatment); }));
  ASSERT_TRUE(Until([] { return !IsOpen(question); }));
  Frame(30);
  auto isTraining = [](const Datum& row) { return row.As<OfficialeViewModel>()->OfficialType() == Train; };
  TapRow(hall, "officaleItems", isTraining);
  ASSERT_TRUE(Until([] { return IsOpen(question); })) << "the last one could lead an army";
  auto marked = Named(hall, "officaleItems").Get<UIBaseListComponent>()->SelectData();
  EXPECT_EQ(marked.As<OfficialeViewModel>()->OfficialType(), Treatment) << "the one that still shows";
  Frame(30);
  EXPECT_FALSE(Posts().SpecificOfficialHasHero(Train));
  TapPart(question, "okButton");
  ASSERT_TRUE(Until([] { return Posts().SpecificOfficialHasHero(Train); }));
  PanelUtils::ClosePanel(hall);
  Frame(60);

  Open(leaders, ArmyParamVO{.officaleId = "91"});
  EXPECT_TRUE(Named(leaders, "herotalk").Get<Engine::Label>()->Text().starts_with("All your heroes serve"));
  TapPart(leaders, "creatArmyBtn");
  ASSERT_TRUE(Until([] { return IsOpen(hall) && !IsOpen(leaders); }));
  PanelUtils::OpenPanel(hall, OfficialPanelOpenData{Treatment, OpenState::OpenAppointment});
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::OfficialAppointmentSubPanel); }));
  Frame(30);
  TapRow(PanelID::OfficialAppointmentSubPanel, "dataGrid", [](const Datum& row) {
    return row.As<HeroViewModel>()->Id == Posts().GetOfficerInfoByOfficialType(Train)->heroId;
  });
  TapPart(PanelID::OfficialAppointmentSubPanel, "confirmBtn");
  ASSERT_TRUE(Until([] { return !Posts().SpecificOfficialHasHero(Train); }));
  PanelUtils::ClosePanel(hall);
  Frame(60);
  Open(leaders, ArmyParamVO{.officaleId = "91"});
  TapPart(leaders, "creatArmyBtn");
  EXPECT_TRUE(Until([] { return GameData::Instance().ArmyData->GetFirstArmyVM() != nullptr; }));
}

TEST_F(NewLord, FindsTheWaysOnWhileHisOnlyHeroLeadsTheArmy) {
  constexpr int32_t hall = PanelID::OfficialListPanel;
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(1));
  ASSERT_NO_FATAL_FAILURE(FormArmy());
  Open(hall, OfficialPanelOpenData{Train, OpenState::None});
  Frame(60);
  auto shows = [](const char* part) { return Named(hall, part).IsActive(); };
  EXPECT_TRUE(shows("recruitBtn") && !shows("talkObject"));
  TapPlace("3");
  EXPECT_TRUE(shows("talkObject")) << "nobody is free to train soldiers";
  Tap(Named(hall, "besideTalk"));
  EXPECT_TRUE(shows("recruitBtn") && !shows("talkObject"));
}

// Whoever follows the hand wins his fights cheaply.
TEST_F(NewLord, IsShownToFillUpBeforeAHardFight) {
  constexpr int32_t army = PanelID::ArmyCreatePanel;
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(1));
  ASSERT_NO_FATAL_FAILURE(FormArmy());
  Open(army, ArmyConfig::ArmyEventData{
                 .setoutType = ArmyConfig::ArmySetoutType::ATTACK, .targetX = 736, .targetY = 744});
  auto pointedAt = [] {
    constexpr int32_t toALand = 5;
    for (const auto* row : std::views::reverse(*Game::Meta::MetaGuide::GetGuideGroupById(toALand)))
      if (const Engine::Object* button = GuideWay::ButtonOf(*row)) return button->name;
    return std::string();
  };
  EXPECT_EQ(pointedAt(), "March");
  Named(army, "soldierGrid").GetBelow<UIIntInputComponent>()->UpdateVaule(35);
  Frame(3);
  EXPECT_EQ(pointedAt(), "Fill");
  TapPart(army, "fastChooseSoldierBtn");
  EXPECT_EQ(pointedAt(), "March");
}

TEST_F(OfficialsHall, IsAsItWasWhenWhatLayOverItHasGone) {
  auto doNamesOfCastlesHang = [] { return UIManager::GetInst()->sceneLayer->object.IsActive(); };
  Open(PanelID::OfficialListPanel);
  ASSERT_FALSE(doNamesOfCastlesHang());
  Open(PanelID::ResourcePanel, GameCurrencyEnum::CURRENCY_DOLLAR);
  PanelUtils::ClosePanel(PanelID::ResourcePanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::ResourcePanel); }));
  Frame(30);
  EXPECT_FALSE(doNamesOfCastlesHang());
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::OfficialListPanel); }));
  Frame(30);
  EXPECT_TRUE(doNamesOfCastlesHang());
  EXPECT_TRUE(UIManager::GetInst()->MainCamera()->IsLive()) << "and the map is to be seen";
}

TEST_F(OfficialsHall, ShowsTheWaysOnOneAfterTheOther) {
  PanelUtils::OpenPanel(PanelID::OfficialListPanel);
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::OfficialListPanel); }));
  std::vector<int32_t> counts;
  for (int32_t frame = 0; frame < 40; frame++) {
    int32_t shown = 0;
    for (const char* way : {"techBtn", "recruitBtn", "handObj"})
      shown += Named(PanelID::OfficialListPanel, way).FindChild("Face")->IsActiveInScene();
    if (counts.empty() || counts.back() != shown) counts.push_back(shown);
    Frame();
  }
  EXPECT_EQ(std::vector(counts.end() - 3, counts.end()), (std::vector{1, 2, 3}));
}

TEST_F(OfficialsHall, OpensAsAWholeForWhoeverNamesNoPost) {
  for (OpenState state : {OpenState::None, OpenState::LeftTogglesOpen, OpenState::OpenAppointment}) {
    SCOPED_TRACE(static_cast<int32_t>(state));
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{{}, state});
    Frame(120);  // its clock strikes meanwhile
    EXPECT_TRUE(IsOpen(PanelID::OfficialListPanel));
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
}

TEST_F(OfficialsHall, LeadsToWhomeverOneTouches) {
  const std::pair<const char*, int32_t> places[] = {{"3", PanelID::ArmyTrainingSubPanel},
                                                    {"4", PanelID::TreatmentSubPanel},
                                                    {"5", PanelID::CollectionPanel}};
  for (const auto& [place, work] : places) {
    SCOPED_TRACE(place);
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train, OpenState::None});
    Frame(60);
    TapPlace(place);
    EXPECT_TRUE(Until([id = work] { return IsOpen(id); }));
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train, OpenState::None});
  Frame(60);
  const Engine::Object& talk = Named(PanelID::OfficialListPanel, "interactiveObj");
  for (int32_t taps = 0; taps < 2 && !talk.IsActive(); taps++) TapPlace("Secretary");
  EXPECT_TRUE(talk.IsActive());
}

TEST_F(OfficialsHall, HasPeopleWhoAnswer) {
  constexpr int32_t hall = PanelID::OfficialListPanel;
  auto words = []() -> std::string {
    auto* bubble = PanelManager::Instance().GetShowPanel(hall)->PanelObject()->GetBelow<UIFollowTarget>();
    return bubble && bubble->Visible() ? bubble->object.GetBelow<Engine::Label>()->Text() : "";
  };
  Open(hall, OfficialPanelOpenData{Train, OpenState::None});
  Frame(60);
  TapPlace("Secretary");
  auto* talk = PanelManager::Instance().GetShowPanel(hall)->PanelObject()->FindChild("Widget/Talk");
  std::set<std::string> said;
  for (const char* choice : {"First", "Second", "Second", "Second"}) {
    Tap(*talk->FindChild(choice));
    Frame(20);
    said.insert(words());
  }
  EXPECT_EQ(said.size(), 4);
  EXPECT_FALSE(said.contains(""));
  EXPECT_TRUE(said.contains("107 wounded are waiting for Mira the Steward."));
  EXPECT_TRUE(PanelManager::Instance().AnswerBackKey());
  Frame(20);
  EXPECT_TRUE(IsOpen(hall) && !talk->IsActive()) << "what has come last goes first";
  EXPECT_EQ(words(), "");

  const std::pair<CommonOfficial::OfficialFunctionType, const char*> officials[] = {
      {Train, "Left foot, right foot. Most of them find the third one hard."},
      {Treatment, "107 are lying here. I begin with the loudest."},
      {Collection, "K gold so far. I have bitten each coin."}};  // it grows
  for (const auto& [post, line] : officials) {
    PanelUtils::OpenPanel(hall, OfficialPanelOpenData{post});
    Frame(60);
    EXPECT_TRUE(words().ends_with(line)) << words();
  }
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"3": {"stamina": 2}}}}})");
  PanelUtils::OpenPanel(hall, OfficialPanelOpenData{Train});
  Frame(60);
  EXPECT_TRUE(words().starts_with("All work here is done")) << words();
  EXPECT_TRUE(words().ends_with("if you turn an hourglass from your bag.")) << words();
}

// Luck may bring several times as much, but heals nobody who is well.
TEST_F(OfficialsHall, TellsAsManyAsWereHealed) {
  constexpr int32_t window = PanelID::TreatmentPopupPanel;
  const SoldierGameData& soldiers = *GameData::Instance().SoldierData;
  Open(window, std::make_shared<SoldierViewModel>(101));
  int64_t healed = 0;
  const int64_t before = soldiers.GetAllWoundSoldierCount();
  while (IsOpen(window)) {
    const int64_t price = std::stoll(Named(window, "currDLLbl").Get<Engine::Label>()->Text()), gold = Gold();
    told.clear();
    TapPart(window, "trainBtn");
    ASSERT_TRUE(Until([&] { return !told.empty(); }));
    EXPECT_EQ(gold - Gold(), price);
    const size_t count = told.back().find("Militiaman ×");
    ASSERT_NE(count, std::string::npos) << told.back();
    healed += std::stoll(told.back().substr(count + std::string("Militiaman ×").size()));
    Frame(60);
  }
  EXPECT_EQ(healed, 64);
  EXPECT_EQ(before - soldiers.GetAllWoundSoldierCount(), healed);
}

TEST_F(OfficialsHall, HearsWhoeverAsksForMore) {
  constexpr int32_t window = PanelID::SoldierTrainPopupPanel;
  const SoldierGameData& soldiers = *GameData::Instance().SoldierData;
  Open(window, std::make_shared<SoldierViewModel>(101));
  for (int32_t deeds = 0; deeds < 3; deeds++) {  // half a second after each other
    const int64_t before = soldiers.GetAllSoldierCount();
    TapPart(window, "trainBtn");
    EXPECT_TRUE(Until([&] { return soldiers.GetAllSoldierCount() > before; }));
    Frame(25);
  }
  PanelUtils::ClosePanel(window);
  Frame(60);

  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Collection});
  int64_t gold = Gold();
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  ASSERT_TRUE(Until([&] { return Gold() > gold; }));
  gold = Gold();
  Frame(25);
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::ConfirmPanel); })) << "the chest is all but empty";
  EXPECT_EQ(Gold(), gold);
  Frame(30);
  TapPart(PanelID::ConfirmPanel, "okButton");
  EXPECT_TRUE(Until([&] { return Gold() > gold; }));
}

TEST_F(OfficialsHall, IsLoadedBehindTheCloudsAndKeepsStill) {
  Engine::Ref<Engine::Camera> first;
  for (int32_t entry = 0; entry < 2; entry++) {
    GameFrame::DispatchEvent(ME_MapStartCloudEffect());
    EXPECT_TRUE(Until([] { return OfficaleRoomUtils::OfficialCamera() != nullptr; }));
    Frame(20);
    EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());
    EXPECT_TRUE(mapCamera.IsActive());
    EXPECT_TRUE(Engine::SceneLighting().lightMaps.empty());
    if (!first) first = OfficaleRoomUtils::OfficialCamera();
    EXPECT_EQ(first, OfficaleRoomUtils::OfficialCamera()) << "there is one hall";
  }
}

TEST_F(OfficialsHall, GivesBackTheMapOnEveryWayOut) {
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"its button",
       [] {
         for (int32_t steps = 0; steps < 4 && IsOpen(PanelID::OfficialListPanel); steps++) {
           TapPart(PanelID::OfficialListPanel, "returnBtn");
           Frame(20);  // two quick taps are one step
         }
       }},
      {"the back key",
       [] {
         for (int32_t steps = 0; steps < 4 && IsOpen(PanelID::OfficialListPanel); steps++)
           EXPECT_TRUE(PanelManager::Instance().AnswerBackKey());
       }},
      {"an event", [] { PanelUtils::ClosePanel(PanelID::OfficialListPanel); }},
      {"a jump on the map", [] { PanelUtils::RemoveAllPopupPanel(true); }},
  };
  const OfficialPanelOpenData views[] = {{Train, OpenState::None},
                                         {Treatment},
                                         {Collection, OpenState::OpenAppointment},
                                         {Recruit, OpenState::RecruitPanel},
                                         {Recruit, OpenState::RecruitSubPanel}};
  const Engine::Color light = Engine::SceneLighting().ambient;
  for (const auto& [way, leave] : ways) {
    for (const OfficialPanelOpenData& view : views) {
      SCOPED_TRACE(way + std::string(" from view ") + std::to_string(static_cast<int32_t>(view.state)));
      Open(PanelID::OfficialListPanel, view);
      EXPECT_FALSE(mapCamera.IsActive());
      EXPECT_TRUE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());
      leave();
      Frame(60);
      EXPECT_TRUE(mapCamera.IsActive());
      EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());
      EXPECT_EQ(Engine::SceneLighting().ambient, light);
      EXPECT_TRUE(isMapTold) << "it takes no touches before";
      for (int32_t id : {7, 11, 12, 13, 17, 23}) EXPECT_FALSE(IsOpen(id)) << id;
    }
  }
}

TEST_F(OfficialsHall, RecruitsForStaminaWhileThatLasts) {
  struct Case {
    const char *official, *price;
    bool isVacant;
  };
  const Case cases[] = {
      {R"({"id": 2, "heroId": "wenna", "stamina": 10, "staminaLimit": 100, "enable": true})", "10", false},
      {R"({"id": 2, "heroId": "wenna", "stamina": 9, "staminaLimit": 100, "enable": true})", "100", false},
      {R"({"id": 2, "heroId": "", "stamina": 90, "staminaLimit": 100, "enable": true})", "100", true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.official);
    UpdateState(R"({"officialModule": {"officialMap": {"datas": {"2": )" + std::string(c.official) + "}}}}");
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
    auto named = [](const char* name) -> Engine::Object& { return Named(PanelID::RecruitSubPanel, name); };
    EXPECT_EQ(named("recruitCount").Get<Engine::Label>()->Text(), c.price);
    EXPECT_EQ(named("noOfficaleTips").IsActive(), c.isVacant);
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
}

TEST_F(OfficialsHall, AsksBeforeRecruitingTakesDiamonds) {
  world->Tell([](MPlayerData& changes) {
    StandIns::Part(StandIns::Part(changes.officialModule).officialMap)
        .datas.Set(int32_t{2}, Schema::New(MOfficialData{
                                   .stamina = 10, .lastRecoverTime = Engine::Time().UtcMilliseconds()}));
  });
  ASSERT_TRUE(Until([] { return Posts().GetOfficerInfoByOfficialType(Recruit)->stamina == 10; }));
  auto diamonds = [] {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
  };
  const int64_t before = diamonds();
  const int32_t heroes = GameData::Instance().HeroData->GetSelfHeroCount();
  auto hasCome = [=](int32_t count) {
    return Until([=] { return GameData::Instance().HeroData->GetSelfHeroCount() == heroes + count; });
  };
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  TapPart(PanelID::RecruitSubPanel, "recruitBtn");
  ASSERT_TRUE(hasCome(1)) << "for vigour, without a question";
  EXPECT_FALSE(IsOpen(PanelID::CostConfirmPanel));
  EXPECT_EQ(diamonds(), before);

  ASSERT_TRUE(Until([] {
    TapPart(PanelID::RecruitSubPanel, "againBtn");
    return IsOpen(PanelID::CostConfirmPanel);
  }));
  EXPECT_EQ(diamonds(), before);
  Tap(Named(PanelID::CostConfirmPanel, "okButton"));
  ASSERT_TRUE(hasCome(2));
  EXPECT_EQ(diamonds(), before - 100);
}

TEST_F(OfficialsHall, HearsOfDiamondsThatComeWhileThePriceShows) {
  auto have = [](const char* diamonds) {
    UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"1": )" + std::string(diamonds) + "}}}}");
  };
  auto text = [](const char* name) {
    return Named(PanelID::RecruitSubPanel, name).Get<Engine::Label>()->Text();
  };
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"2": {"stamina": 0}}}}})");
  have("0");
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  ASSERT_EQ(text("remainvalueLabel"), "0");
  have("200");
  Frame(2);
  EXPECT_EQ(text("remainvalueLabel"), "200");
}

TEST_F(OfficialsHall, HearsLateAnswersWhereverThePlayerIs) {
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  server.HoldAnswers(true);
  TapPart(PanelID::RecruitSubPanel, "recruitBtn");
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return !told.empty(); })) << "somebody has come";
  Frame(60);
  EXPECT_TRUE(mapCamera.IsActive());
  EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());

  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Collection});
  server.Answer<CgLevy>(
      [](const CgLevy&) { return StandIns::GameServer::Reply{BizReqError{.desc = "Not now"}}; });
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([&] { return told.back() == "Not now"; }));
  server.AnswerAsBefore(CgLevy::schema);
  int64_t before = Gold();
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([&] { return Gold() > before; })) << "a refused levy may be tried again";
}

// The link is lost after he has paid.
TEST_F(OfficialsHall, WelcomesAfterTheNextLoginWhoCameMeanwhile) {
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  server.HoldAnswers(true);
  TapPart(PanelID::RecruitSubPanel, "recruitBtn");
  Game::Net::NetworkManager::Instance().Close();
  UpdateState(
      R"({"heroModule": {"heroMap": {"datas": {"late": {"id": "late", "metaId": 1002, "level": 1, "star": 1}}}}})");
  EXPECT_FALSE(Named(PanelID::RecruitSubPanel, "getHeroShow").IsActive());
  GameFrame::DispatchEvent(ME_PlayerDataInitFinish{});
  EXPECT_TRUE(Named(PanelID::RecruitSubPanel, "getHeroShow").IsActive());
  EXPECT_EQ(Named(PanelID::RecruitSubPanel, "heroName").Get<Engine::Label>()->Text(), "Wenna Fletcher");
}

TEST_F(OfficialsHall, KeepsALateAnswerFromTheWindowOfOtherSoldiers) {
  for (int32_t window : {PanelID::SoldierTrainPopupPanel, PanelID::TreatmentPopupPanel}) {
    SCOPED_TRACE(window);
    told.clear();
    Open(window, std::make_shared<SoldierViewModel>(101));
    server.HoldAnswers(true);
    TapPart(window, "trainBtn");
    PanelUtils::ClosePanel(window);
    Frame(60);
    Open(window, std::make_shared<SoldierViewModel>(103));
    const std::string count = Named(window, "soldierCountLbl").Get<Engine::Label>()->Text();
    server.HoldAnswers(false);
    EXPECT_TRUE(Until([&] { return !told.empty(); })) << "the player hears of it all the same";
    EXPECT_TRUE(IsOpen(window));
    EXPECT_EQ(Named(window, "soldierCountLbl").Get<Engine::Label>()->Text(), count);
    PanelUtils::ClosePanel(window);
    Frame(60);
  }
}

TEST_F(OfficialsHall, GetsWhatItsWorldPromises) {
  // Whoever looks in finds also those rested whom no screen asks about.
  world->Tell([](MPlayerData& changes) {
    for (int32_t post : {2, 5})
      StandIns::Part(StandIns::Part(changes.officialModule).officialMap)
          .datas.Set(post, Schema::New(MOfficialData{.stamina = 0, .lastRecoverTime = 1}));
  });
  ASSERT_TRUE(Until([] { return Posts().GetOfficerInfoByOfficialType(Collection)->stamina == 0; }));
  Open(PanelID::OfficialListPanel);
  for (auto post : {Recruit, Collection})
    EXPECT_TRUE(Until([=] { return Posts().GetOfficerInfoByOfficialType(post)->stamina == 100; }));

  // Who comes through the gate may only bring something.
  constexpr int32_t hourglass = 2011;
  auto things = [] { return GameData::Instance().BagData->GetItemCount(hourglass); };
  const int32_t before = things();
  for (int32_t time = 0; time < 3; time++) NetManager::Instance().Send(CgRecruit{.single = true});
  EXPECT_TRUE(Until([&] { return things() == before + 2; }));

  // The marshal's post belongs to whoever leads the army.
  NetManager::Instance().Send(CgArmyEdit{.armyId = "guard", .heroId = "rowan"});
  EXPECT_TRUE(Until([] { return Posts().GetOfficerInfoByOfficialType(Expedition91)->heroId == "rowan"; }));
}

TEST_F(OfficialsHall, AsksAgainForStrengthThatWasRefused) {
  std::atomic<int> asked = 0;
  server.Answer<CgRecoverStamina>([&](const auto&) {
    asked++;
    return StandIns::GameServer::Reply{BizReqError{.code = 1, .desc = "Too early"}};
  });
  world->Tell([](MPlayerData& changes) {
    StandIns::Part(StandIns::Part(changes.officialModule).officialMap)
        .datas.Set(3, Schema::New(MOfficialData{.lastRecoverTime = 1}));
  });
  Open(PanelID::OfficialListPanel);
  EXPECT_TRUE(Until([&] { return asked >= 2; }));
}

}  // namespace
}  // namespace HotFix_Project
