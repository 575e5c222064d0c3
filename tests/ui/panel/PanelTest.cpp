/*
 * Opens and closes panels through PanelUtils and checks what stays on screen, what a panel hears
 * and where the way back leads. Each test adds a UIProcessor for its panels, makes the calls and
 * then lets frames or seconds pass, because some templates arrive, and some windows go, only
 * frames later. Story() returns the words written since it was last asked and empties them, so a
 * bare Story() just drops what came before. Free templates stay in a shared pool from one opening
 * to the next, which some tests rely on and others undo by emptying it between rounds.
 */
#include "Code/Framework/resources/PoolManager.h"
#include "PanelScreen.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Timer.h"
#include "features/alliance/PanelID.h"
#include "features/heroes/PanelID.h"
#include "features/mail/PanelID.h"
#include "features/main/PanelID.h"
#include "features/officials/PanelID.h"
#include "model/PlayerGameInfo.h"
#include "schema/RecordJson.h"
#include "schema/records.h"
#include "tests/ui/panel/BareTemplate.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using MainScreen = StoryPanel<PanelID::MainUIPanel>;
using Mail = StoryPanel<PanelID::MailPanel>;
using Category = StoryPanel<PanelID::MailCategaryPanel>;
using Exit = StoryPanel<PanelID::AllianceNoticeExitPanel>;
using AddAll = StoryPanel<PanelID::AllianceAllAddPanel>;

TEST_F(PanelScreen, TheLastWordCountsWhileATemplateLoads) {
  Mail& mail = Add<UIProcessor<Mail>>().Get<Mail>();
  struct Case {
    const char* steps;  // all before the template is there
    bool isShown;
  };
  // The last step alone decides. "open close open" ends shown although a close lies between, and
  // "open open" must not cancel itself out.
  for (const Case& one : {Case{"open close", false}, Case{"open close open", true}, Case{"open open", true},
                          Case{"open close open close", false}}) {
    LogCapture warnings;
    // Any word but "open" closes. No frame passes between the steps, so all of them fall into the
    // time of one load.
    for (const std::string& step : Split(one.steps, " "))
      step == "open" ? PanelUtils::OpenPanel(mail.id) : PanelUtils::ClosePanel(mail.id);
    // Proves the premise of the case: without an object, the steps really came before the
    // template.
    EXPECT_FALSE(mail.PanelObject());
    Frame(4);
    EXPECT_EQ(mail.IsOpen(), one.isShown) << one.steps;
    // The flag could be right while a stray window stays behind, so the scene itself is searched
    // as well.
    EXPECT_EQ(Object::FindInScene("MailMainPanel(Clone)") != nullptr, one.isShown) << one.steps;
    PanelUtils::ClosePanel(mail.id);
    Frame(4);
    ::Frame::Entrance::poolManager->UnloadAllFree();  // or the next one is there at once
    Frame(2);
  }
}

TEST_F(PanelScreen, PanelsTakeTurnsWithOneTemplate) {
  auto& screens = Add<UIProcessor<Exit, AddAll>>();
  // The object is read right after the call, before any frame, so these panels must have it within
  // OpenPanel. After the close it serves only as a pointer to compare.
  auto show = [&](BaseUIPanel& panel) {
    PanelUtils::OpenPanel(panel.PanelData().panelID);
    Object* object = panel.PanelObject();
    Frame(3);
    PanelUtils::ClosePanel(panel.PanelData().panelID);
    Frame(3);
    return object;
  };
  Object* first = show(screens.Get<Exit>());
  Story();
  EXPECT_EQ(show(screens.Get<Exit>()), first);
  EXPECT_EQ(Story().find("window"), std::string::npos) << "it has its own copy back, as it left it";
  // The same pointer for a different panel: both draw on one pooled object.
  EXPECT_EQ(show(screens.Get<AddAll>()), first);
  Story();
  EXPECT_EQ(show(screens.Get<Exit>()), first);
  // 58 marks the words of Exit. Since AddAll used the copy in the meantime, Exit must build its
  // window and set its texts again, which the round before could skip.
  EXPECT_TRUE(Story().starts_with("58window 58language ")) << "the other one has written on it";
}

TEST_F(PanelScreen, TheWayBackLeadsToTheScreenBelow) {
  auto& screens = Add<UIProcessor<MainScreen, Mail, Category>>();
  MainScreen& main = screens.Get<MainScreen>();
  Mail& mail = screens.Get<Mail>();
  Category& category = screens.Get<Category>();
  LogCapture warnings;
  for (int32_t id : {main.id, mail.id, category.id}) {
    PanelUtils::OpenPanel(id);
    Frame(3);
    // Opening mail closes the main screen, opening the category closes mail, so only the category
    // is left in sight.
    if (id != main.id)
      PanelUtils::ClosePanel(id == mail.id ? main.id : mail.id);  // each covers the one before
    Frame(3);
  }
  // The list of categories isn't part of the history: the newest screen there lies below it.
  category.OpenPrePanel();
  Frame(3);
  EXPECT_TRUE(mail.IsOpen());
  EXPECT_FALSE(category.IsOpen());
  // A closed main screen is parked at x 8000 rather than removed, so its place tells whether it is
  // in view.
  EXPECT_EQ(main.Place().x, 8000);
  mail.OpenPrePanel();
  Frame(3);
  EXPECT_FALSE(mail.IsOpen());
  EXPECT_EQ(main.Place().x, 0);

  // What the player has closed doesn't come back with it.
  PanelUtils::OpenPanel(mail.id);
  Frame(3);
  PanelUtils::ClosePanel(mail.id);
  // Here mail closes before the category opens; in the loop above it closed only after the
  // category had covered it. That order separates a screen left for good from one that is merely
  // covered.
  PanelUtils::OpenPanel(category.id);
  Frame(3);
  category.OpenPrePanel();
  Frame(3);
  EXPECT_FALSE(mail.IsOpen());

  // Nor when something was open above it for a while.
  for (int32_t id : {mail.id, category.id}) PanelUtils::OpenPanel(id);
  Frame(3);
  // The category goes first, so mail is the top one when it closes, and it counts as left for
  // good.
  for (int32_t id : {category.id, mail.id}) PanelUtils::ClosePanel(id);
  PanelUtils::OpenPanel(category.id);
  Frame(3);
  category.OpenPrePanel();
  Frame(3);
  EXPECT_FALSE(mail.IsOpen());

  // Nor does one that several taps in a row have opened.
  for (int32_t taps = 0; taps < 3; taps++) PanelUtils::OpenPanel(mail.id);
  Frame(3);
  // One way back must undo all three openings. An entry left over in the history would bring mail
  // back from the category below.
  mail.OpenPrePanel();
  Frame(3);
  PanelUtils::OpenPanel(category.id);
  Frame(3);
  category.OpenPrePanel();
  Frame(3);
  EXPECT_FALSE(mail.IsOpen());
}

// A screen whose code fails wherever the test says, or that has nothing to show and closes itself.
class Fickle : public UIPanel<PanelID::HeroTestShowPanel, WindowOf<PlainParts>> {
 public:
  // Names the step that throws. With "closes" the panel hides itself instead, and a value that
  // matches no step lets the opening run through.
  std::string fails;

 protected:
  void Try(const char* step) {
    if (fails == step) throw std::runtime_error(step);
  }
  std::shared_ptr<BasePanelShowWindow> CreatePanelShowWindow() override {
    // Throws before the base class has made the window, whereas the later steps fail with one
    // already there.
    Try("window");
    return UIPanel::CreatePanelShowWindow();
  }
  void InitLanguage() override { Try("language"); }
  void AddEvent() override { Try("events"); }
  void UpdatePanelData() override {
    Try("data");
    // Runs inside the opening, so the panel closes while OpenPanel is still at work.
    if (fails == "closes") HidePanel();
  }
};

TEST_F(PanelScreen, AScreenThatFailsToOpenCanBeClosedAndOpenedAgain) {
  Fickle& panel = Add<UIProcessor<Fickle>>().Get<Fickle>();
  for (const char* step : {"window", "language", "events", "data", "closes"}) {
    panel.fails = step;
    // A failing step may throw out of OpenPanel, while "closes" throws nothing; the test goes on
    // either way.
    try {
      PanelUtils::OpenPanel(panel.id);
    } catch (const std::runtime_error&) {
    }
    Pass(0.6);
    // A panel that isn't open must not stand in the history either, or the next way back would
    // lead to it.
    EXPECT_TRUE(panel.IsOpen() || !PanelManager::Instance().NewestInHistory()) << step;
    panel.fails = "";
    PanelUtils::OpenPanel(panel.id);
    Pass(0.6);
    ASSERT_TRUE(panel.IsOpen() && panel.PanelObject()->IsActiveInScene()) << step;
    // One tap beside the window has to close it, so nothing of the failed attempt may lie in the
    // way.
    Tap(besideWindows);
    Pass(0.1);
    EXPECT_FALSE(panel.IsOpen()) << step;
    ::Frame::Entrance::poolManager->UnloadAllFree();  // the next one begins with a window of its own
    Frame(2);
  }
}

// The arrow that leads home and the purse come with the main screen.
struct Companion : BaseUIProcessor {
  // Claims the number that Fickle's own processor has too, so both answer to the same panel.
  std::vector<int32_t> RegisterPanel() override { return {Fickle::id}; }
  void PanelOpenOrClose(const ME_OpenCloseUI&) override { hasCome = true; }
  bool hasCome = false;
};

TEST_F(PanelScreen, WhatComesWithAScreenComesAlsoWhenThatFails) {
  Add<UIProcessor<Fickle>>().Get<Fickle>().fails = "data";
  auto& companion = Add<Companion>();
  // The exception still reaches the caller, yet the companion must have heard of the opening.
  EXPECT_THROW(PanelUtils::OpenPanel(Fickle::id), std::runtime_error);
  EXPECT_TRUE(companion.hasCome);
}

// Inside the main screen.
class Queue : public UISubPanel<PanelID::MainUI_QueuePanel, WindowOf<PlainParts>> {
  void UpdatePanelData() override { PanelScreen::story += "queue "; }
};

TEST_F(PanelScreen, APanelInsideAnotherOpensAndClosesWithIt) {
  Resources::Provide("template", "Res/Prefabs/UI/MainUI/MainUI", []() -> Asset& {
    Template& made = MakeBareTemplate("MainUI", WindowOf<PlainParts>::bindings);
    Object& left = Object::Create("Left", made.original->FindChild("Widget"));
    // Starts inactive, so only opening the queue can bring it into sight.
    Object::Create("MainUIQueueSubView", &left).SetActive(false);
    return made;
  });
  auto& screens = Add<UIProcessor<MainScreen, Queue>>();
  Queue& queue = screens.Get<Queue>();
  {
    // Without its parent, number 3, the panel doesn't open; the refusal is logged and the call
    // returns normally.
    LogCapture log;
    PanelUtils::OpenPanel(queue.id);
    EXPECT_TRUE(log.Contains("  Parent Panel 3 Not Show   "));
  }
  PanelUtils::OpenPanel(PanelID::MainUIPanel);
  Frame(3);
  Story();
  PanelUtils::OpenPanel(queue.id);
  EXPECT_EQ(Story(), "queue ") << "the attempt before has left nothing behind";
  EXPECT_TRUE(queue.PanelObject()->IsActiveInScene());
  PanelUtils::ClosePanel(queue.id);
  EXPECT_FALSE(queue.PanelObject()->IsActive());
  PanelUtils::OpenPanel(queue.id);
  EXPECT_TRUE(queue.PanelObject()->IsActiveInScene());
}

// Carries no data: listeners are found by its type alone.
struct ME_Bell : ModuleEvent {};

// Its row in the table says that closing only hides it.
class BellScreen : public UIPanel<PanelID::ArmyListPanel, WindowOf<PlainParts>> {
 public:
  // Running totals, one for each source: the event, the state and the timer. They aren't reset
  // between openings.
  int32_t heard = 0, changes = 0, seconds = 0;

 private:
  // Runs again at each opening, so the sign-ups of the last one must be gone by then, or every
  // count would double.
  void AddEvent() override {
    OnMessage<ME_Bell>(&BellScreen::Hear);
    OnState({"gold"}, &BellScreen::Count);
    Every(1, &BellScreen::Strike);
  }
  void Hear() { heard++; }
  void Count() { changes++; }
  void Strike() { seconds++; }
};

TEST_F(PanelScreen, WhatCountsDownGoesOnAfterAChangeOfScenesAndEndsWithThePanel) {
  auto& panel = Add<UIProcessor<BellScreen>>().Get<BellScreen>();
  PanelUtils::OpenPanel(panel.id);
  // 2.5 seconds hold two strikes. Two more after the cancelling make 4.5 in all, and the total
  // must be 4: the panel's own count survives the loss of the engine's timers.
  Pass(2.5);
  EXPECT_EQ(panel.seconds, 2);
  Engine::CancelAllTimers();
  Pass(2);
  EXPECT_EQ(panel.seconds, 4);
  PanelUtils::ClosePanel(panel.id);
  Pass(2);
  EXPECT_EQ(panel.seconds, 4);
}

TEST_F(PanelScreen, APanelListensOnlyWhileItShows) {
  // Whoever hears the bell first closes the panel, which then has nothing to hear of the same stroke.
  bool closes = false;
  Frame::ModuleEventManager::AddEvent(
      Frame::ClassKey<ME_Bell>(),
      [&](const auto&) {
        if (closes) PanelUtils::ClosePanel(PanelID::ArmyListPanel);
      },
      "test");
  auto& panel = Add<UIProcessor<BellScreen>>().Get<BellScreen>();
  // One ring is one event and three changes of gold, so an open panel gains 1 in heard and 3 in
  // changes.
  auto ring = [] {
    GameFrame::DispatchEvent(ME_Bell());
    Game::Protocols::DiffEventHandler::HandleDiffEvents(
        {{{{"gold"}, DiffType::Add, {}}, {{"gold"}, DiffType::Update, {}}, {{"gold"}, DiffType::Del, {}}}});
  };
  ring();
  EXPECT_EQ(panel.heard + panel.changes, 0) << "it was never opened";
  // In the first round the first ring brings the totals to 1 and 3. The second closes the panel
  // before its turn and the third finds it closed, so both stay. The second round ends at 2 and 6.
  for (int32_t times = 1; times <= 2; times++) {
    PanelUtils::OpenPanel(panel.id);
    PanelScreen::Frame(20);
    closes = false;
    ring();
    EXPECT_EQ(panel.heard, times);
    EXPECT_EQ(panel.changes, 3 * times) << "of whatever kind they are";
    closes = true;
    ring();
    PanelScreen::Frame(20);
    ring();
    EXPECT_EQ(panel.heard, times);
    EXPECT_EQ(panel.changes, 3 * times);
  }
}

class WatchScreen : public UIPanel<PanelID::ArmyListPanel, WindowOf<PlainParts>> {
 public:
  int32_t changes = 0;

 private:
  void AddEvent() override {
    // State::Any stands where the army's key would be, so an army of any name matches, but only
    // through its state.
    OnState({State::Player::armyModule, State::ArmyModule::armyMap, State::Any, State::Army::state},
            &WatchScreen::Count);
  }
  void Count() { changes++; }
};

TEST_F(PanelScreen, APanelHearsOnceOfWhatComesWithAllAroundIt) {
  auto& panel = Add<UIProcessor<WatchScreen>>().Get<WatchScreen>();
  PanelUtils::OpenPanel(panel.id);
  Frame(20);
  auto player = [](const char* json) {
    return Schema::New(Schema::FromJson<Game::Protocols::MPlayerData>(Engine::Json::Parse(json)));
  };
  // Each start has one level more than the one before, from no data at all to a guard with state
  // 7. The update to state 1 thus brings a whole branch or a single number, and must be heard once
  // in each case.
  for (const char* before : {"{}", R"({"armyModule": {}})", R"({"armyModule": {"armyMap": {}}})",
                             R"({"armyModule": {"armyMap": {"datas": {"guard": {}}}}})",
                             R"({"armyModule": {"armyMap": {"datas": {"guard": {"state": 7}}}}})"}) {
    PlayerGameInfo::Instance().Dispose();
    PlayerGameInfo::Instance().UpdatePlayerData(player(before));
    // Reset only now, because setting up the start may itself be heard, as with state 7.
    panel.changes = 0;
    PlayerGameInfo::Instance().UpdatePlayerData(
        player(R"({"armyModule": {"armyMap": {"datas": {"guard": {"state": 1}}}}})"));
    EXPECT_EQ(panel.changes, 1) << before;
  }
}

}  // namespace HotFix_Project
