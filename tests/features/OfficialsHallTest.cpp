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
#include "features/guide/GuideManager.h"
#include "features/guide/GuideSteps.h"
#include "features/officials/OfficaleRoom.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "features/rewards/RewardInfo.h"
#include "map/flow/MapLeader.h"
#include "map/menus/MapPopupMenuItems.h"
#include "model/GameData.h"
#include "schema/messages/armies.h"
#include "schema/messages/city.h"
#include "schema/messages/envelopes.h"
#include "schema/messages/soldiers.h"
#include "tests/features/Screen.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIIntInputComponent.h"

namespace HotFix_Project {
namespace {

using namespace Game::Protocols;
using enum CommonOfficial::OfficialFunctionType;

// Plays the officials' hall from the outside: it opens panels, taps their parts or the figures in
// the room, and then reads labels, game data and cameras. Two listeners keep what the game says
// meanwhile, the notices in told and the last opening or closing of the hall in isMapTold. The
// server can hold its answers or give others, which lets a test decide what the player does before
// an answer comes. Most steps need frames between them, because panels open and close over time
// and a deed is followed by a pause.
class OfficialsHall : public FeatureScreen {
 protected:
  explicit OfficialsHall(const std::string& world = "world") {
    mapCamera.tag = "MainCamera";
    mapCamera.Add<Engine::Camera>();
    EnterWorld(world);
    Listen<ME_ShowNotice>([this](const auto& notice) { told.push_back(notice.content); });
    Listen<ME_OpenCloseUI>([this](const auto& event) {
      // Keeps just the latest event, so opening the hall again sets it back to false and each way
      // out has to earn its true anew.
      if (event.panelId == PanelID::OfficialListPanel) isMapTold = event.operateType == OpenOrClose::CLOSE;
    });
  }

  static void TapPart(int32_t panelId, const char* name) { Tap(Named(panelId, name)); }
  // Whoever or whatever stands at that place of the hall itself.
  static void TapPlace(const char* name) {
    // Aims 1.2 units above the place's own position, so that the ray of the tap meets the body of
    // whoever stands there and not the floor at his feet.
    Engine::Vector3 chest = OfficaleRoomUtils::PlaceOf(name)->Position() + Engine::Vector3(0, 1.2f, 0);
    Engine::Input().Press(Engine::Vector2(OfficaleRoomUtils::OfficialCamera()->WorldToScreen(chest)));
    // Press and release need a frame between them, or the input would see no finger go down. The
    // 60 frames after it, 1.2 seconds at 0.02 each, leave time for what the touch sets going.
    Frame();
    Engine::Input().Release();
    Frame(60);
  }
  static void TapRow(int32_t panelId, const char* list, const std::function<bool(const Datum&)>& isRow) {
    // Taps the first row that fits and passes over rows without data, so a predicate may read its
    // row at once and one that returns true means the first filled row.
    for (const ItemDataPtr& row : Named(panelId, list).Get<UIBaseListComponent>()->ItemList())
      if (row->Data() && isRow(row->Data())) {
        return Tap(*row->Obj());
      }
    // Throwing ends the test here; a silent return would let a later check pass or fail for a tap
    // that never happened.
    throw std::runtime_error("The list has no such row");
  }
  static int64_t Gold() {
    return GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_DOLLAR);
  }
  static OfficialGameData& Posts() { return *GameData::Instance().OfficialData; }

  // The initializer runs after the base is built and before the constructor's body, which gives
  // the object its tag and camera ahead of EnterWorld.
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
    // Says which post the hall opens with, and in which state.
    OfficialPanelOpenData post;
    // Read before and after the deed; the difference is what counts. It can be gold, soldiers,
    // heroes or a plain yes or no as 1 or 0.
    std::function<int64_t()> amount;
    std::function<void()> act;
    // The change that the deed must bring, negative where something shrinks, and the slack allowed
    // around it. The levy may bring 31360 to 31440, while the others leave grows at 0 and must
    // match exactly.
    int64_t gain, grows = 0;  // the latter by itself meanwhile
  };
  // One predicate serves two lists, because a soldier's row and a wounded soldier's card are
  // different types. The cast that doesn't fit gives null and is skipped.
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
         // The card only leads to the popup, and the cure itself starts from the popup's button,
         // so the popup has to be open before the second tap.
         TapRow(PanelID::TreatmentSubPanel, "dataGrid", isKind(101));
         ASSERT_TRUE(Until([] { return IsOpen(PanelID::TreatmentPopupPanel); }));
         TapPart(PanelID::TreatmentPopupPanel, "trainBtn");
       },
       -50},
      {"train",
       {Train},
       [&] { return soldiers.GetAllSoldierCount(); },
       [&] {
         // Opens the window for soldier 103 directly, without looking for its row in the hall's
         // list.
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
    // Waits for any change first and measures it afterwards, so a wrong amount shows up as a
    // number and not just as a timeout.
    EXPECT_TRUE(Until([&] { return work.amount() != before; }));
    EXPECT_NEAR(work.amount() - before, work.gain, work.grows);
    Frame(100);
    // Closes whatever the deed may have left open, popups before the hall, so that the next post
    // starts from the map.
    for (int32_t id :
         {PanelID::TreatmentPopupPanel, PanelID::SoldierTrainPopupPanel, PanelID::OfficialListPanel})
      PanelUtils::ClosePanel(id);
    Frame(60);
  }
}

TEST_F(OfficialsHall, RestsAfterEachDeed) {
  // One counter for all four kinds of answer. It is set to 0 before each post, so it counts just
  // the answers to the taps made there.
  int32_t answers = 0;
  for (int32_t message :
       {GcSoldierTrain::schema.id, GcSoldierCure::schema.id, GcLevy::schema.id, GcRecruit::schema.id})
    NetManager::Instance().RegisterMsgHandler(message, [&](const auto&) { answers++; });
  auto soldiers = [](int32_t window, int32_t id) {
    return [=] { PanelUtils::OpenPanel(window, std::make_shared<SoldierViewModel>(id)); };
  };
  // Returns a function that opens the hall later, which lets the table hold both kinds of opening,
  // popup and hall, in the same field.
  auto hall = [](OfficialPanelOpenData post) {
    return [=] { PanelUtils::OpenPanel(PanelID::OfficialListPanel, post); };
  };
  const struct {
    int32_t panel;
    std::function<void()> open;
    // The button of the first deed and the one for the next. They differ for recruiting, where the
    // second call comes from againBtn.
    const char *button, *again;
    double pause;  // the first one, in seconds
  } posts[] = {
      {PanelID::SoldierTrainPopupPanel, soldiers(PanelID::SoldierTrainPopupPanel, 103), "trainBtn",
       "trainBtn", 1},
      {PanelID::TreatmentPopupPanel, soldiers(PanelID::TreatmentPopupPanel, 101), "trainBtn", "trainBtn",
       1.5},
      {PanelID::CollectionPanel, hall({Collection}), "collectionBtn", "collectionBtn", 1},
      {PanelID::RecruitSubPanel, hall({Recruit, OpenState::RecruitPanel}), "recruitBtn", "againBtn", 1.5}};
  for (const auto& post : posts) {
    SCOPED_TRACE(post.panel);
    post.open();
    ASSERT_TRUE(Until([&] { return IsOpen(post.panel); }));
    Frame(60);
    answers = 0;
    TapPart(post.panel, post.button);
    ASSERT_TRUE(Until([&] { return answers == 1; }));
    // Stops 30 frames short of the pause's end. A pause of 1 second is 50 frames, so 20 pass here;
    // 1.5 seconds are 75 frames, so 45 pass.
    Frame(static_cast<int32_t>(post.pause / 0.02) - 30);
    TapPart(post.panel, post.again);
    // These frames carry the clock past the end of the pause. An early tap that had been kept
    // would be sent now and raise the count to 2.
    Frame(30);
    EXPECT_EQ(answers, 1) << "too early, and not kept for later";
    // The same button works again once the pause is over, which shows that the tap before it
    // failed for its time alone.
    TapPart(post.panel, post.again);
    EXPECT_TRUE(Until([&] { return answers == 2; }));
    PanelUtils::ClosePanel(post.panel);
    Frame(60);
  }
}

// And tells no number that the server hasn't told.
TEST_F(OfficialsHall, ShowsWhatWasDoneAlsoWhenTheAnswerHasNoBody) {
  for (const auto& [panel, reply] : {std::pair(PanelID::SoldierTrainPopupPanel, GcSoldierTrain::schema.id),
                                     std::pair(PanelID::TreatmentPopupPanel, GcSoldierCure::schema.id)}) {
    SCOPED_TRACE(panel);
    Open(panel, std::make_shared<SoldierViewModel>(101));
    // Puts 7777 in both maps, soldiers and wounded, so that one update serves either window. No
    // deed reaches that number from what the window showed, which makes it easy to tell apart.
    UpdateState(R"({"soldierModule": {"soldierMap": {"datas": {"101": {"count": 7777}}},
                                      "woundedSoldierMap": {"datas": {"101": {"count": 7777}}}}})");
    // Pushes an answer that has a type and no content. The window has to take its number from the
    // game data, since the answer brings none.
    server.Push(BizResponse{.msgType = reply});
    const Engine::Label& count = *Named(panel, "soldierCountLbl").Get<Engine::Label>();
    EXPECT_TRUE(Until([&] { return count.Text() == "7777"; }));
    // Not one notice may come: a text about trained or healed soldiers would need an amount that
    // this answer lacks.
    EXPECT_EQ(told, std::vector<std::string>());
    PanelUtils::ClosePanel(panel);
    Frame(60);
  }
}

// However long the server takes.
TEST_F(OfficialsHall, SendsEachTapButRaisesOneLevyAtATime) {
  int32_t answers = 0;
  for (int32_t message : {GcSoldierTrain::schema.id, GcLevy::schema.id, GcRecruit::schema.id})
    NetManager::Instance().RegisterMsgHandler(message, [&](const auto&) { answers++; });
  const struct {
    int32_t panel;
    std::any post;
    const char* button;
    // How many answers must come for two taps. Training and recruiting send both, while the levy
    // lets the second tap go by until the first is answered.
    int32_t sent;
  } posts[] = {
      {PanelID::SoldierTrainPopupPanel, std::make_shared<SoldierViewModel>(103), "trainBtn", 2},
      {PanelID::RecruitSubPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel}, "recruitBtn", 2},
      {PanelID::CollectionPanel, OfficialPanelOpenData{Collection}, "collectionBtn", 1}};
  for (const auto& [panel, post, button, sent] : posts) {
    SCOPED_TRACE(panel);
    // The training window opens by itself, the other two as parts of the hall. That decides what
    // is opened with the post and what is closed at the end.
    const bool isInHall = panel != PanelID::SoldierTrainPopupPanel;
    Open(isInHall ? PanelID::OfficialListPanel : panel, post);
    answers = 0;
    // With the answers held, both taps fall into the time of waiting. The 30 frames after each
    // keep them from counting as one quick double tap.
    server.HoldAnswers(true);
    for (int32_t tap = 0; tap < 2; tap++) {
      TapPart(panel, button);
      Frame(30);
    }
    server.HoldAnswers(false);
    // Gives the held answers time to arrive, and a third one too if a tap had been sent twice,
    // before the count is compared.
    Frame(120);
    EXPECT_EQ(answers, sent);
    PanelUtils::ClosePanel(isInHall ? PanelID::OfficialListPanel : panel);
    Frame(60);
  }
}

TEST_F(OfficialsHall, ShowsThePostThatItMarks) {
  // Reads the post from the list's own selection and not from the view beside it, so the two can
  // be compared.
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
  // Coming back from the popup shows the hall again, and that must not bring back Treatment, the
  // post of the first opening. Train was chosen by hand since then.
  TapPart(PanelID::SoldierTrainPopupPanel, "returnBtn");
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::SoldierTrainPopupPanel); }));
  Frame(5);
  EXPECT_EQ(marked(), Train) << "not the one that the hall was opened with";
  EXPECT_TRUE(IsOpen(PanelID::ArmyTrainingSubPanel));

  // Who leaves his post leaves the wounded without a window.
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  Frame(60);
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Treatment});
  // Empties the healer's post while his list is on the screen, so the cards can still be tapped.
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"4": {"heroId": ""}}}}})");
  TapRow(PanelID::TreatmentSubPanel, "dataGrid", [](const Datum&) { return true; });
  Frame(30);
  // The tap on a card has to end in the notice below and not in a window whose cure nobody could
  // carry out.
  EXPECT_FALSE(IsOpen(PanelID::TreatmentPopupPanel));
  EXPECT_EQ(told.back(), "Nobody holds this post. Appoint a hero first.");
  // A server may send its whole lists anew, and the heroes with them.
  EXPECT_TRUE(Until([] {
    UpdateState(R"({"heroModule": {"heroMap": {"delList": ["mira", "hugo", "rowan", "tilda", "wat", "hob",
                                                           "wenna", "brand", "isolde"]}},
                    "officialModule": {"officialMap": {"delList": [1, 2, 3, 4, 5]}}})");
    TapRow(PanelID::OfficialListPanel, "officaleItems",
           [](const Datum& row) { return row.As<OfficialeViewModel>()->OfficialType() == Treatment; });
    Frame(5);
    return Named(PanelID::OfficialListPanel, "talkObject").IsActive();
  }));
}

// The same hall for a player of the "empty" world, where heroes have to be called before a post
// can be filled. The helper below goes to the server directly and opens no panel.
class NewLord : public OfficialsHall {
 protected:
  NewLord() : OfficialsHall("empty") {}

  void HaveHeroes(int32_t count) {
    const HeroGameData& heroes = *GameData::Instance().HeroData;
    // Sends one call at a time and waits until the number has grown, so calls don't pile up beyond
    // what was asked for. With enough heroes already there, nothing is sent.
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
    TapRow(leaders, "heroGrid", [](const Datum&) { return true; });
    TapPart(leaders, "creatArmyBtn");
    ASSERT_TRUE(Until(
        [] { return GameData::Instance().ArmyData->GetFirstArmyVM() && IsOpen(army) && !IsOpen(leaders); }));
    PanelUtils::ClosePanel(army);
    Frame(60);
  }
};

TEST_F(NewLord, TellsTheGuideOfHisWayToANewHero) {
  // A guide that does nothing but count how often it is called for a click on the interface.
  struct Listener : BaseGuideInfo {
    Listener() : BaseGuideInfo(GuideTriggerTypeEnum::GUIDE_CLICK_UI) {}
    void UpdateGuide(const std::any&) override { heard++; }
    int32_t heard = 0;
  };
  auto guide = std::make_shared<Listener>();
  GuideManager::Instance().Start({guide});
  const std::pair<const char*, std::function<void()>> way[] = {
      {"he comes in", [this] { Open(PanelID::OfficialListPanel); }},
      {"touches the secretary", [] { TapPlace("Secretary"); }},
      {"goes to the gate", [] { TapPart(PanelID::OfficialListPanel, "recruitBtn"); }},
      {"and calls", [] { TapPart(PanelID::RecruitSubPanel, "recruitBtn"); }}};
  for (const auto& [what, act] : way) {
    const int32_t before = guide->heard;
    act();
    Frame(60);
    // Exactly one more for each step. A step that told the guide nothing, or told it twice, would
    // leave a real guide behind or ahead of the player.
    EXPECT_EQ(guide->heard, before + 1) << what;
  }
}

// He has two heroes, and three posts want somebody.
TEST_F(NewLord, FillsVacantPostsByATap) {
  constexpr int32_t hall = PanelID::OfficialListPanel, question = PanelID::ConfirmPanel;
  auto isOf = [](CommonOfficial::OfficialFunctionType post) {
    return [=](const Datum& row) { return row.As<OfficialeViewModel>()->OfficialType() == post; };
  };
  // A fatal check inside the helper leaves just the helper, so this wrapper is needed to stop the
  // test too when the heroes don't come.
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(2));
  Open(hall);
  TapPart(hall, "handObj");
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::ArmyTrainingSubPanel); }))
      << "the best one trains soldiers now";
  // With two free heroes the first appointment needs no question, since one of them stays free to
  // lead an army.
  EXPECT_FALSE(IsOpen(question));

  TapRow(hall, "officaleItems", isOf(Treatment));
  ASSERT_TRUE(Until([] { return IsOpen(question); })) << "the last one could lead an army";
  auto marked = Named(hall, "officaleItems").Get<UIBaseListComponent>()->SelectData();
  // The tap on Treatment has changed nothing yet. Until the player agrees, the mark has to stay
  // with the view that is still open.
  EXPECT_EQ(marked.As<OfficialeViewModel>()->OfficialType(), Train) << "the one that still shows";
  Frame(30);
  EXPECT_FALSE(Posts().SpecificOfficialHasHero(Treatment));
  EXPECT_TRUE(IsOpen(PanelID::ArmyTrainingSubPanel));
  // Holding the answer makes the time between the player's yes and the server's visible: the old
  // view is gone and the new one isn't there yet.
  server.HoldAnswers(true);
  TapPart(question, "okButton");
  Frame(30);
  EXPECT_FALSE(IsOpen(PanelID::ArmyTrainingSubPanel)) << "the next work waits for the server";
  server.HoldAnswers(false);
  ASSERT_TRUE(Until([] { return IsOpen(PanelID::TreatmentSubPanel); }));
  Frame(60);

  auto shows = [](const char* part) { return Named(hall, part).IsActive(); };
  // Both heroes now have a post, one trains and one heals, so this third post finds nobody and the
  // hall offers to recruit instead.
  TapRow(hall, "officaleItems", isOf(Collection));
  Frame(30);
  EXPECT_TRUE(shows("talkObject") && shows("handObj") && !shows("leftToggles")) << "nobody is free";
  EXPECT_FALSE(Posts().SpecificOfficialHasHero(Collection));
  TapPart(hall, "talkRecruitBtn");
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::RecruitSubPanel); }));
  EXPECT_FALSE(shows("talkObject"));
}

// The hand asks once: it is gone until the server has answered.
TEST_F(NewLord, TakesTheHandAwayWhileSomebodyIsAppointed) {
  constexpr int32_t hall = PanelID::OfficialListPanel;
  ASSERT_NO_FATAL_FAILURE(HaveHeroes(2));
  Open(hall);
  // Must come before the tap. Otherwise the answer could arrive within the 30 frames, and the time
  // without a hand could not be seen.
  server.HoldAnswers(true);
  TapPart(hall, "handObj");
  Frame(30);
  EXPECT_FALSE(Named(hall, "handObj").IsActive());
  EXPECT_FALSE(Named(hall, "talkObject").IsActive());
  // Going back doesn't leave the hall here but ends the waiting, and the hand is shown again
  // although the answer is still out.
  TapPart(hall, "returnBtn");
  EXPECT_TRUE(IsOpen(hall) && Named(hall, "handObj").IsActive()) << "who goes back may try again";
  server.HoldAnswers(false);
  // The late answer still counts after the step back: the appointment is done and its view opens.
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::ArmyTrainingSubPanel); }));
}

TEST_F(OfficialsHall, MarksTheChosenHeroUntilSomebodyIsPressed) {
  constexpr int32_t heroes = PanelID::OfficialAppointmentSubPanel;
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train, OpenState::OpenAppointment});
  auto& list = *Named(heroes, "dataGrid").Get<UIBaseListComponent>();
  auto isMarked = [&](size_t row) { return list.ItemList().at(row)->Selected(); };
  // Looks at the first two rows: the holder of the post is in the second, and the first is the one
  // to be pressed.
  auto marked = [&] { return std::pair(isMarked(0), isMarked(1)); };
  EXPECT_EQ(marked(), std::pair(false, true)) << "the one who holds the post";
  const auto* first = list.ItemList().at(0)->Obj()->Get<Engine::Widget>();
  const Engine::Vector2 place(UIManager::GetInst()->uiRoot->object.PointToLocal(first->WorldCenter()));
  // Turns a place measured from the middle of the interface into one measured from its corner, by
  // adding half of 1920 by 1080. A widget in the very middle, at 0,0, is pressed at 960,540.
  Engine::Input().Press(place + Engine::Vector2(960, 540));
  Frame(5);
  // Between press and release neither row is marked: the old mark goes with the finger down, and
  // the new one comes when it is lifted.
  EXPECT_EQ(marked(), std::pair(false, false));
  Engine::Input().Release();
  Frame(5);
  EXPECT_EQ(marked(), std::pair(true, false));
}

TEST_F(OfficialsHall, MovesWhoeverServesElsewhere) {
  constexpr int32_t hall = PanelID::OfficialListPanel, heroes = PanelID::OfficialAppointmentSubPanel;
  // Copied by value, because the post's own entry is emptied by the move and the name is compared
  // afterwards.
  const std::string trainer = *Posts().GetOfficerInfoByOfficialType(Train)->heroId;
  Open(hall, OfficialPanelOpenData{Treatment});
  TapPart(hall, "changeHeroButton");
  ASSERT_TRUE(Until([] { return IsOpen(heroes); }));
  Frame(60);
  TapRow(heroes, "dataGrid", [&](const Datum& row) { return row.As<HeroViewModel>()->Id == trainer; });
  TapPart(heroes, "confirmBtn");
  // Nobody can hold two posts: giving the trainer to the wounded has to leave Train vacant,
  // without a separate order to dismiss him.
  EXPECT_TRUE(Until([] { return !Posts().SpecificOfficialHasHero(Train); }));
  EXPECT_EQ(Posts().GetOfficerInfoByOfficialType(Treatment)->heroId, trainer);
  EXPECT_TRUE(Until([] { return IsOpen(PanelID::TreatmentSubPanel); }));
  Frame(2);
  // Compares the whole list, so the move may raise one notice only and none about the post that
  // was left.
  EXPECT_EQ(told, std::vector<std::string>{"The hero has taken office."});
}

TEST_F(OfficialsHall, IsAsItWasWhenWhatLayOverItHasGone) {
  // Names above the castles hang in the scene layer, so whether that layer is active tells whether
  // they would show over the hall.
  auto doNamesOfCastlesHang = [] { return UIManager::GetInst()->sceneLayer->object.IsActive(); };
  Open(PanelID::OfficialListPanel);
  ASSERT_FALSE(doNamesOfCastlesHang());
  Open(PanelID::ResourcePanel, GameCurrencyEnum::CURRENCY_DOLLAR);
  PanelUtils::ClosePanel(PanelID::ResourcePanel);
  ASSERT_TRUE(Until([] { return !IsOpen(PanelID::ResourcePanel); }));
  Frame(30);
  // Closing the upper panel may not switch the layer on, because the hall still covers the map.
  // Restoring it is left to the closing of the hall itself.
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
  // Samples 40 frames and notes a number just when it differs from the last one. Frames showing 0,
  // 0, 1, 1, 2, 3 would be noted as 0, 1, 2, 3.
  for (int32_t frame = 0; frame < 40; frame++) {
    int32_t shown = 0;
    for (const char* way : {"techBtn", "recruitBtn", "handObj"})
      shown += Named(PanelID::OfficialListPanel, way).FindChild("Face")->IsActiveInScene();
    if (counts.empty() || counts.back() != shown) counts.push_back(shown);
    Frame();
  }
  // Looks at the last three numbers, so whatever showed before doesn't matter, but the buttons
  // must come singly. Two in the same frame would skip a number.
  EXPECT_EQ(std::vector(counts.end() - 3, counts.end()), (std::vector{1, 2, 3}));
}

TEST_F(OfficialsHall, OpensAsAWholeForWhoeverNamesNoPost) {
  for (OpenState state : {OpenState::None, OpenState::LeftTogglesOpen, OpenState::OpenAppointment}) {
    SCOPED_TRACE(static_cast<int32_t>(state));
    // The post is left empty and just the state is given. Even a state that belongs to a certain
    // post, such as OpenAppointment, must not close or break the hall.
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{{}, state});
    Frame(120);  // its clock strikes meanwhile
    EXPECT_TRUE(IsOpen(PanelID::OfficialListPanel));
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
}

TEST_F(OfficialsHall, OffersTheSecretarysGesturesToWhoeverTouchesSomebody) {
  constexpr int32_t hall = PanelID::OfficialListPanel;
  auto touch = [](const char* place) {
    TapPlace(place);
    // First whether the gestures are offered, second whether the hand is. Each touch below must
    // show one of the two and hide the other.
    return std::pair(Named(hall, "interactiveObj").IsActive(), Named(hall, "handObj").IsActive());
  };
  Open(hall);
  Frame(60);
  EXPECT_EQ(touch("Secretary"), std::pair(true, false));
  // Touching officials takes turns: the hand at "3", the gestures at "5". The secretary's touch
  // before them has not used up the hand's turn.
  EXPECT_EQ(touch("3"), std::pair(false, true));
  EXPECT_EQ(touch("5"), std::pair(true, false));
  PanelUtils::ClosePanel(hall);
  Frame(60);
  Open(hall);
  Frame(60);
  EXPECT_EQ(touch("5"), std::pair(false, true)) << "the next time it begins with the hand";
  EXPECT_EQ(touch("5"), std::pair(true, false));
  // A new login while the hall is open keeps what is shown, and also whose turn it is: the
  // gestures stay, and the next touch brings the hand.
  LogInAgain();
  EXPECT_TRUE(Named(hall, "interactiveObj").IsActive());
  EXPECT_FALSE(Named(hall, "handObj").IsActive());
  EXPECT_EQ(touch("5"), std::pair(false, true));
}

// Luck heals several times as many, however few are left.
TEST_F(OfficialsHall, TellsWhatACureHeals) {
  constexpr int32_t window = PanelID::TreatmentPopupPanel;
  auto text = [](const char* name) { return Named(window, name).Get<Engine::Label>()->Text(); };
  Open(window, std::make_shared<SoldierViewModel>(101));
  EXPECT_EQ(text("canTrainLbl"), "-25");
  // Price and purse are read before the tap, since both may change with the cure. The check below
  // expects the gold to fall by just the price that was shown.
  const int64_t price = std::stoll(text("currDLLbl")), gold = Gold();
  TapPart(window, "trainBtn");
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(told.back(), "Militiaman ×25 healed");
  EXPECT_EQ(gold - Gold(), price);
  // 39 are left after 25 were healed, so the window began with 64.
  EXPECT_EQ(text("soldierCountLbl"), "39");
  // 80 frames are 1.6 seconds, a little more than the 1.5 seconds that healing rests. A tap before
  // that would be lost.
  Frame(80);
  TapPart(window, "trainBtn");
  EXPECT_TRUE(Until([&] { return !IsOpen(window); })) << "all are well";
  // The notice tells twice 25, though just 39 were left to heal. It repeats what the cure was
  // worth, and the window closes because nobody remains.
  EXPECT_EQ(told.back(), "Militiaman ×50 healed");
}

TEST_F(OfficialsHall, TellsNothingThatIsOver) {
  constexpr int32_t hall = PanelID::OfficialListPanel, healing = PanelID::TreatmentSubPanel;
  auto open = [this](const OfficialPanelOpenData& post) {
    // The hall is closed before each opening, so that every part of this test begins with a fresh
    // view and not with one that was merely brought to the front.
    PanelUtils::ClosePanel(hall);
    Frame(60);
    Open(hall, post);
  };
  // An emptied chest isn't full any more.
  server.Answer<CgLevyAppraise>([](const CgLevyAppraise&) {
    // An amount large enough for the sign of the full chest, which the levy below has to take
    // away.
    return StandIns::GameServer::Reply{GcLevyAppraise{.currentMoney = 1'000'000, .perSecOutput = 4}};
  });
  open({Collection});
  auto isFull = [] {
    for (const ItemDataPtr& row : Named(hall, "officaleItems").Get<UIBaseListComponent>()->ItemList())
      if (row->Data() && row->Data().As<OfficialeViewModel>()->OfficialType() == Collection)
        return row->Obj()->Get<Engine::TemplateParts>()->GetSingleData("fullObj")->IsActive();
    return false;
  };
  ASSERT_TRUE(Until(isFull));
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([&] { return !isFull(); }));

  // A server may tell what no chest holds.
  server.Answer<CgLevyAppraise>([](const CgLevyAppraise&) {
    // The smallest number there is, with an output of -1: neither negating it nor dividing it by
    // -1 fits into 64 bits. Opening the hall with them is the check.
    return StandIns::GameServer::Reply{GcLevyAppraise{.currentMoney = INT64_MIN, .perSecOutput = -1}};
  });
  open({Collection});

  // Who has lost his lands gathers nothing, and an empty chest can be emptied again and again.
  int32_t levies = 0;
  server.Answer<CgLevyAppraise>(
      [](const CgLevyAppraise&) { return StandIns::GameServer::Reply{GcLevyAppraise{}}; });
  server.Answer<CgLevy>([&](const CgLevy&) {
    // Counts at the server and not at the screen, so it shows that a request has really gone out
    // for an empty chest.
    levies++;
    return StandIns::GameServer::Reply{GcLevy{}};
  });
  open({Collection});
  auto output = [] {
    return Named(PanelID::CollectionPanel, "outputPerHourLbl").Get<Engine::Label>()->Text();
  };
  EXPECT_TRUE(Until([&] { return output() == "0/h"; })) << output();
  for (int32_t time = 1; time <= 2; time++) {
    TapPart(PanelID::CollectionPanel, "collectionBtn");
    // Waits for the exact number each round: 1 after the first tap and 2 after the second. The 60
    // frames that follow outlast the levy's pause of 1 second.
    EXPECT_TRUE(Until([&] { return levies == time; }));
    Frame(60);
  }

  // Who is well again has left the list.
  auto countCards = [] {
    return std::ranges::count_if(Named(healing, "dataGrid").Get<UIBaseListComponent>()->ItemList(),
                                 [](const ItemDataPtr& row) { return static_cast<bool>(row->Data()); });
  };
  open({Treatment});
  // Makes sure that there are cards at first, or the 0 below would prove nothing.
  EXPECT_GT(countCards(), 0);
  PanelUtils::ClosePanel(hall);
  // The wounded are deleted while the hall is closed, so its list hears nothing of it and must be
  // filled anew at the next opening.
  UpdateState(
      R"({"soldierModule": {"woundedSoldierMap": {"delList": [101, 102, 103, 201, 202, 301, 302]}}})");
  open({Treatment});
  EXPECT_EQ(countCards(), 0);

  // The title names the post that is to be filled now.
  auto title = [] {
    return Named(PanelID::OfficialAppointmentSubPanel, "topInfoLbl").Get<Engine::Label>()->Text();
  };
  open({Train, OpenState::OpenAppointment});
  EXPECT_EQ(title(), "Appoint: Train");
  // The same panel is opened a second time for another post, and the title of the first time must
  // not stay.
  open({Treatment, OpenState::OpenAppointment});
  EXPECT_EQ(title(), "Appoint: Heal");
}

TEST_F(OfficialsHall, TellsSharesFromCountsInWhatAHeroBringsToAPost) {
  // Gives the hero one share, 0.18, and two counts, 50 and 200, and takes one property away. All
  // of it is done before the panel opens and reads them.
  UpdateState(R"({"heroModule": {"heroMap": {"datas": {"brand": {"propData": {"propMap": {
                  "delList": [30101], "datas": {"10016": 0.18, "20001": 50, "31004": 200}}}}}}}})");
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train, OpenState::OpenAppointment});
  // The share is told as 18% and the count of 200 as it is. The property with 50 has no line at
  // all, so not everything a hero has is told here.
  EXPECT_EQ(Named(PanelID::OfficialAppointmentSubPanel, "currHeroPropertyLbl").Get<Engine::Label>()->Text(),
            "Levy storage+18%\nExtra soldiers+200");
}

TEST_F(OfficialsHall, LetsTheGoldFlyThatTheChestHasShown) {
  constexpr int32_t levy = PanelID::CollectionPanel;
  int64_t flying = 0;
  // Keeps the amount of the first reward of the effect, which is the gold that the player sees
  // flying.
  Listen<ME_GetResourceAnimEffect>([&](const auto& effect) { flying = effect.rewardList.at(0)->Count; });
  auto text = [](const char* name) { return Named(levy, name).Get<Engine::Label>()->Text(); };
  // The answer tells of a threefold levy. If the screen multiplied by it, the flying gold would be
  // three times what the label had promised.
  server.Answer<CgLevy>([](const CgLevy&) { return StandIns::GameServer::Reply{GcLevy{.critTimes = 3}}; });
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Collection});
  // Must be read before the tap, because the levy empties the chest and the label changes with it.
  const std::string shown = text("collectionCount");
  TapPart(levy, "collectionBtn");
  ASSERT_TRUE(Until([&] { return flying > 0; }));
  EXPECT_EQ("×" + std::to_string(flying), shown) << "luck or no luck";
  // After the levy the time starts from its full length again.
  EXPECT_EQ(text("remainTimeLbl"), "24:00:00");
}

TEST_F(OfficialsHall, PlacesEachFigureAsItsRowSays) {
  const HeroViewModelPtr brand = GameData::Instance().HeroData->GetHeroById("brand");
  // The table hands out its rows as const, so the cast is needed to write in it. It happens before
  // the hall opens, where the figure is placed from these texts.
  auto& row = const_cast<Game::Meta::MetaHeroModel&>(*Game::Meta::MetaHeroModel::Get(brand->DefaultModel));
  row.cameraOfficialPosition = "0.5,0,-0.25";
  row.cameraOfficialRotation = "30";
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Train});
  const Engine::Object& figure = *OfficaleRoomUtils::PlaceOf("Chosen")->Children().at(0);
  // Each number of the text becomes one axis, in the order x, y, z. The single number of the
  // rotation turns the figure about the upright axis.
  EXPECT_EQ(figure.LocalPosition(), Engine::Vector3(0.5f, 0, -0.25f));
  EXPECT_NEAR(figure.LocalAngles().y, 30, 0.01);
}

TEST_F(OfficialsHall, IsLoadedBehindTheCloudsAndKeepsStill) {
  Engine::Ref<Engine::Camera> first;
  for (int32_t entry = 0; entry < 2; entry++) {
    // Starts the loading through the event of the clouds, without opening the hall, so the room
    // has to be there before anybody asks to see it.
    GameFrame::DispatchEvent(ME_MapStartCloudEffect());
    EXPECT_TRUE(Until([] { return OfficaleRoomUtils::OfficialCamera() != nullptr; }));
    Frame(20);
    // A loaded room that was active would draw over the map or bring its own light; camera and
    // light maps show that neither has happened.
    EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());
    EXPECT_TRUE(mapCamera.IsActive());
    EXPECT_TRUE(Engine::SceneLighting().lightMaps.empty());
    if (!first) first = OfficaleRoomUtils::OfficialCamera();
    // The second pass compares with the camera of the first. A hall loaded twice would have
    // another camera, even if everything looked the same.
    EXPECT_EQ(first, OfficaleRoomUtils::OfficialCamera()) << "there is one hall";
  }
}

TEST_F(OfficialsHall, GivesBackTheMapOnEveryWayOut) {
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"its button",
       [] {
         // Some views lie a step or more inside the hall, so one tap may only lead back to the
         // whole of it. Four steps are the limit, and a hall still open after them fails the
         // checks below.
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
  // Taken before the first opening, while the map's own light is on. Each of the 20 pairs of way
  // and view has to bring back this same color.
  const Engine::Color light = Engine::SceneLighting().ambient;
  for (const auto& [way, leave] : ways) {
    for (const OfficialPanelOpenData& view : views) {
      SCOPED_TRACE(way + std::string(" from view ") + std::to_string(static_cast<int32_t>(view.state)));
      Open(PanelID::OfficialListPanel, view);
      // The two cameras change places: while the hall is open just its own is active, and after
      // leaving it is the map's again.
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
    // The first is a piece of the server's JSON; price and purse are texts exactly as their labels
    // must show them.
    const char *official, *price, *purse;
    // Diamonds are set to 500 once and carried from case to case, so these numbers hold only in
    // the given order: 500, 400, 400, 300.
    int64_t diamondsAfter;
  };
  // A recruiter with 20 stamina pays 10 of it and no diamonds. Without a hero, 90 stamina don't
  // help and 100 diamonds are taken. Exactly 10 is still enough, while 9 is one too few and costs
  // diamonds again.
  const Case cases[] = {
      {R"({"id": 2, "heroId": "wenna", "stamina": 20, "staminaLimit": 100, "enable": true})", "10", "20",
       500},
      {R"({"id": 2, "heroId": "", "stamina": 90, "staminaLimit": 100, "enable": true})", "100", "500", 400},
      {R"({"id": 2, "heroId": "wenna", "stamina": 10, "staminaLimit": 100, "enable": true})", "10", "10",
       400},
      {R"({"id": 2, "heroId": "wenna", "stamina": 9, "staminaLimit": 100, "enable": true})", "100", "400",
       300},
  };
  auto text = [](const char* name) {
    return Named(PanelID::RecruitSubPanel, name).Get<Engine::Label>()->Text();
  };
  int32_t answers = 0;
  NetManager::Instance().RegisterMsgHandler(GcRecruit::schema.id, [&](const auto&) { answers++; });
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"1": 500}}}})");
  for (const Case& c : cases) {
    SCOPED_TRACE(c.official);
    UpdateState(R"({"officialModule": {"officialMap": {"datas": {"2": )" + std::string(c.official) + "}}}}");
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
    EXPECT_EQ(text("recruitCount"), c.price);
    // The purse shows whatever the price is paid with: stamina while that is enough, otherwise
    // diamonds.
    EXPECT_EQ(text("remainvalueLabel"), c.purse);
    const int32_t before = answers;
    TapPart(PanelID::RecruitSubPanel, "recruitBtn");
    // The answer is awaited before the diamonds are read. In the cases paid with stamina their
    // number stays the same, so it could not tell when the call was done.
    EXPECT_TRUE(Until([&] { return answers > before; }));
    EXPECT_EQ(GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD),
              c.diamondsAfter);
    // Leads back from the recruiting view, so that the next case enters it anew with its own
    // price.
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::None});
  }
}

// The server may have its reasons to give one for nothing.
TEST_F(OfficialsHall, RecruitsWithoutAQuestionAndWithoutDiamonds) {
  // Neither stamina nor diamonds are left, so the price can be paid with nothing. The call must
  // still go out, and the server decides.
  UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"1": 0}}},
                  "officialModule": {"officialMap": {"datas": {"2": {"stamina": 0}}}}})");
  int32_t asked = 0;
  server.Answer<CgRecruit>([&](const CgRecruit&) {
    asked++;
    return StandIns::GameServer::Reply{GcRecruit{}};
  });
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  TapPart(PanelID::RecruitSubPanel, "recruitBtn");
  // The request arrives although the test answers no question in between; a panel asking first
  // would hold it back.
  EXPECT_TRUE(Until([&] { return asked == 1; }));
  TapPart(PanelID::RecruitSubPanel, "tenRecruitBtn");
  EXPECT_EQ(told.back(), "Heroes come one by one. Call the next one.");
}

TEST_F(NewLord, SeesWhatHisFirstHeroCosts) {
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  // The same 100 that a recruiter's post without a hero shows, here for a player who has only
  // begun.
  EXPECT_EQ(Named(PanelID::RecruitSubPanel, "recruitCount").Get<Engine::Label>()->Text(), "100");
}

TEST_F(OfficialsHall, HearsOfDiamondsThatComeWhileThePriceShows) {
  auto have = [](const char* diamonds) {
    UpdateState(R"({"currencyModule": {"currencyMap": {"datas": {"1": )" + std::string(diamonds) + "}}}}");
  };
  auto text = [](const char* name) {
    return Named(PanelID::RecruitSubPanel, name).Get<Engine::Label>()->Text();
  };
  // With no stamina the purse shows diamonds, which is what makes the label follow the changes
  // below.
  UpdateState(R"({"officialModule": {"officialMap": {"datas": {"2": {"stamina": 0}}}}})");
  have("0");
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  ASSERT_EQ(text("remainvalueLabel"), "0");
  // Comes while the view is open and without a tap, so the label has to listen to the currency and
  // not just read it at the opening.
  have("200");
  Frame(2);
  EXPECT_EQ(text("remainvalueLabel"), "200");
}

TEST_F(OfficialsHall, HearsLateAnswersWhereverThePlayerIs) {
  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Recruit, OpenState::RecruitPanel});
  server.HoldAnswers(true);
  TapPart(PanelID::RecruitSubPanel, "recruitBtn");
  PanelUtils::ClosePanel(PanelID::OfficialListPanel);
  // Read while the answer is still held. Taken after the release, it might already include the new
  // hero, and the wait below would fail.
  const int32_t heroes = GameData::Instance().HeroData->GetSelfHeroCount();
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return GameData::Instance().HeroData->GetSelfHeroCount() > heroes; }));
  Frame(60);
  // The answer belongs to a hall that is closed by now. It may add the hero, but must not bring
  // back the hall's camera or its view.
  EXPECT_TRUE(mapCamera.IsActive());
  EXPECT_FALSE(OfficaleRoomUtils::OfficialCamera()->object.IsActiveInScene());

  Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Collection});
  server.Answer<CgLevy>(
      [](const CgLevy&) { return StandIns::GameServer::Reply{BizReqError{.desc = "Not now"}}; });
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([&] { return !told.empty() && told.back() == "Not now"; }));
  // Puts the usual answer back, so the next tap shows whether the refusal has freed the button. A
  // levy still thought to be on its way would block it.
  server.AnswerAsBefore(CgLevy::schema);
  int64_t before = Gold();
  TapPart(PanelID::CollectionPanel, "collectionBtn");
  EXPECT_TRUE(Until([&] { return Gold() > before; })) << "a refused levy may be tried again";

  int32_t levies = 0;
  NetManager::Instance().RegisterMsgHandler(GcLevy::schema.id, [&](const auto&) { levies++; });
  // Lets the pause after the last levy run out: 80 frames are 1.6 seconds, against 1 second of
  // rest.
  Frame(80);
  server.HoldAnswers(true);
  // Within one visit a second levy waits for the first answer. Closing the hall has to forget that
  // wait, so both visits send one and two answers come.
  for (int32_t visit = 0; visit < 2; visit++) {
    Open(PanelID::OfficialListPanel, OfficialPanelOpenData{Collection});
    TapPart(PanelID::CollectionPanel, "collectionBtn");
    PanelUtils::ClosePanel(PanelID::OfficialListPanel);
    Frame(60);
  }
  server.HoldAnswers(false);
  EXPECT_TRUE(Until([&] { return levies == 2; })) << "and who comes back waits for no late answer";
}

TEST_F(OfficialsHall, KeepsALateAnswerFromTheWindowOfOtherSoldiers) {
  for (int32_t window : {PanelID::SoldierTrainPopupPanel, PanelID::TreatmentPopupPanel}) {
    SCOPED_TRACE(window);
    told.clear();
    // The request is made for soldier 101 and the window is then opened for 103, while the answer
    // is still on its way.
    Open(window, std::make_shared<SoldierViewModel>(101));
    server.HoldAnswers(true);
    TapPart(window, "trainBtn");
    PanelUtils::ClosePanel(window);
    Frame(60);
    Open(window, std::make_shared<SoldierViewModel>(103));
    // Read before the release, so any change in the label would come from the answer meant for the
    // other soldiers.
    const std::string count = Named(window, "soldierCountLbl").Get<Engine::Label>()->Text();
    server.HoldAnswers(false);
    // The notice also marks the moment when the answer has been handled. Without waiting for it,
    // the unchanged number below would prove nothing.
    EXPECT_TRUE(Until([&] { return !told.empty(); })) << "the player hears of it all the same";
    EXPECT_TRUE(IsOpen(window));
    EXPECT_EQ(Named(window, "soldierCountLbl").Get<Engine::Label>()->Text(), count);
    PanelUtils::ClosePanel(window);
    Frame(60);
  }
}

// What was done found no link any more for its answer, and the next login tells of it.
TEST_F(OfficialsHall, ShowsAfterALostLinkWhatWasDone) {
  constexpr int32_t hall = PanelID::OfficialListPanel, healing = PanelID::TreatmentPopupPanel,
                    training = PanelID::SoldierTrainPopupPanel;
  auto count = [](int32_t window) { return Named(window, "soldierCountLbl").Get<Engine::Label>()->Text(); };
  auto healer = [] {
    // Place "4" is where the healer stands, and the name of the figure there tells one hero from
    // another.
    const Engine::Object& place = *OfficaleRoomUtils::PlaceOf("4");
    return place.Children().at(0)->name;
  };
  Open(hall, OfficialPanelOpenData{Collection});
  const std::string before = healer();
  // Both windows lie over the hall for the same soldiers, so one login has to refresh two open
  // windows and the room beneath them.
  for (int32_t window : {healing, training}) Open(window, std::make_shared<SoldierViewModel>(101));
  UpdateState(R"({"soldierModule": {"soldierMap": {"datas": {"101": {"count": 9}}},
                                    "woundedSoldierMap": {"datas": {"101": {"count": 8}}}},
                  "officialModule": {"officialMap": {"datas": {"4": {"heroId": "rowan"}}}}})");
  // No answer to any deed comes here. The numbers 9 and 8 may reach the windows through the new
  // login alone.
  LogInAgain();
  EXPECT_EQ(count(training), "9");
  EXPECT_EQ(count(healing), "8");

  UpdateState(R"({"soldierModule": {"woundedSoldierMap": {"delList": [101]}}})");
  // With soldier 101 gone from the wounded, the window has nothing left to heal and closes itself
  // instead of showing 0.
  LogInAgain();
  EXPECT_TRUE(Until([] { return !IsOpen(healing); })) << "all are well";
  PanelUtils::ClosePanel(training);
  Frame(60);
  // Steps back from the levy's view to the whole hall, where the figures stand. The place of the
  // healer must now hold somebody else.
  TapPart(hall, "returnBtn");
  Frame(5);
  EXPECT_NE(healer(), before);
}

TEST_F(OfficialsHall, GetsWhatItsWorldPromises) {
  // Whoever looks in finds also those rested whom no screen asks about.
  world->Tell([](MPlayerData& changes) {
    // Posts 2 and 5 are the recruiter's and the levy's, the two that are looked at below. Both
    // lose all strength, with a last recovery long past.
    for (int32_t post : {2, 5})
      StandIns::Part(StandIns::Part(changes.officialModule).officialMap)
          .datas.Set(post, Schema::New(MOfficialData{.stamina = 0, .lastRecoverTime = 1}));
  });
  // Waits until the game knows of the 0. Without this, the 100 below could be the old value and
  // not a recovery.
  ASSERT_TRUE(Until([] { return Posts().GetOfficerInfoByOfficialType(Collection)->stamina == 0; }));
  Open(PanelID::OfficialListPanel);
  for (auto post : {Recruit, Collection})
    EXPECT_TRUE(Until([=] { return Posts().GetOfficerInfoByOfficialType(post)->stamina == 100; }));

  // Who comes through the gate may only bring something.
  constexpr int32_t hourglass = 2011;
  auto things = [] { return GameData::Instance().BagData->GetItemCount(hourglass); };
  const int32_t before = things();
  // Sent without any panel, straight to the server. Of what three calls bring, the number of this
  // one thing must grow by exactly 2.
  for (int32_t time = 0; time < 3; time++) NetManager::Instance().Send(CgRecruit{.single = true});
  EXPECT_TRUE(Until([&] { return things() == before + 2; }));

  // Recruiter and marshal stay: the hall appoints nobody in their place.
  for (const char* hero : {"wenna", "osric"}) {
    told.clear();
    // Both heroes are offered for the same post, and both must be refused with the reason, since
    // each holds an office that he can't leave this way.
    NetManager::Instance().Send(CgOfficialAppoint{.officialId = 3, .heroId = hero});
    ASSERT_TRUE(Until([&] { return !told.empty(); }));
    EXPECT_EQ(told.back(), "This hero is needed in another office");
  }

  // The marshal's post belongs to whoever leads the army.
  NetManager::Instance().Send(CgArmyEdit{.armyId = "guard", .heroId = "rowan"});
  EXPECT_TRUE(Until([] { return Posts().GetOfficerInfoByOfficialType(Expedition91)->heroId == "rowan"; }));
}

TEST_F(OfficialsHall, AsksForStrengthEachSecondUntilItHasCome) {
  std::atomic<int> asked = 0;
  server.Answer<CgRecoverStamina>([&](const auto&) {
    asked++;
    // A refusal each time, so the strength stays away and the hall has a reason to go on asking.
    return StandIns::GameServer::Reply{BizReqError{.code = 1, .desc = "Too early"}};
  });
  world->Tell([](MPlayerData& changes) {
    StandIns::Part(StandIns::Part(changes.officialModule).officialMap)
        .datas.Set(3, Schema::New(MOfficialData{.lastRecoverTime = 1}));
  });
  Open(PanelID::OfficialListPanel);
  ASSERT_TRUE(Until([&] { return asked >= 1; }));
  Frame(200);
  // 200 frames are 4 seconds. One request at the start and one for each second make 5, and the
  // slack of 1 allows for where the clock stood at the opening.
  EXPECT_NEAR(asked, 5, 1);
}

}  // namespace
}  // namespace HotFix_Project
