/*
 * Checks the order of a panel's steps from opening to closing, and the depth and place its window
 * gets among others. Panels write a word for each step into the story, led by their number, and
 * the tests compare it between frames to see which steps fall into the call and which come later.
 * Other tests put windows into the manager's queue directly, follow a sliding animation frame by
 * frame, or change the size of the screen.
 */
#include "PanelScreen.h"
#include "engine/device/Device.h"
#include "features/heroes/PanelID.h"
#include "features/officials/PanelID.h"
#include "ui/panel/PanelAnimations.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

using MainScreen = StoryPanel<PanelID::MainUIPanel>;
using Mail = StoryPanel<PanelID::MailPanel>;
using Skill = StoryPanel<PanelID::HeroSkillPop>;

TEST_F(PanelScreen, ThreePanelsLiveOnOneStack) {
  auto& screens = Add<UIProcessor<MainScreen, Mail, Skill>>();
  Mail& mail = screens.Get<Mail>();
  Skill& skill = screens.Get<Skill>();
  MainScreen& main = screens.Get<MainScreen>();
  skill.modes = {{PanelPopupShowMode::ADD_BLACK_MASK, {}}, {PanelPopupShowMode::ANIMATED, {}}};

  // An asynchronous load takes its time; a synchronous one shows within the call.
  PanelUtils::OpenPanel(PanelID::MainUIPanel);
  EXPECT_EQ(Story(), "");
  Frame(4);
  EXPECT_EQ(Story(), "3window 3language 3listens 3coming 3inside 3data 3locks 3shown ");
  // Depth is handed out upwards: 10009 here, 10029 for the third panel, and 10039 for mail when it
  // comes again.
  EXPECT_EQ(main.Depth(), 10009);
  EXPECT_EQ(main.Place(), Vector3(0, 0, 3600));
  PanelUtils::OpenPanel(PanelID::MailPanel);
  Frame(4);
  Story();
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  // "39shown" is still missing, because the panel opens with an animation.
  EXPECT_EQ(Story(), "39window 39language 39listens 39coming 39inside 39data 39locks ");
  EXPECT_EQ(skill.Depth(), 10029);
  EXPECT_EQ(skill.Place(), Vector3(0, 0, 600));
  Pass(0.28);
  EXPECT_EQ(Story(), "");
  // The mask, too, waits for the end of the animation; 0.28 seconds are just short of it.
  EXPECT_FALSE(skill.Mask());
  Frame(2);
  EXPECT_EQ(Story(), "39shown ");
  EXPECT_TRUE(skill.Mask());

  // The one in the middle goes: those that stay close up, and keep their depth.
  PanelUtils::ClosePanel(PanelID::MailPanel);
  // Only "going" falls into the call. Hiding and signing off follow a frame later.
  EXPECT_EQ(Story(), "31going ");
  Frame();
  EXPECT_EQ(Story(), "31hidden 31deaf ");
  // z is worked out anew when a window leaves, and a greater one lies farther back: the skill
  // window moves from 600 to 3600 while its depth stays at 10029.
  EXPECT_EQ(main.Place(), Vector3(0, 0, 5100));
  EXPECT_EQ(skill.Place(), Vector3(0, 0, 3600));
  EXPECT_EQ(skill.Depth(), 10029);

  // It comes back with the window that it had, in front of all.
  PanelUtils::OpenPanel(PanelID::MailPanel);
  Frame(2);
  // No "window" or "language" this time, since the old window is used again.
  EXPECT_EQ(Story(), "31listens 31coming 31inside 31data 31locks 31shown ");
  EXPECT_EQ(mail.Depth(), 10039);
  EXPECT_EQ(mail.Place(), Vector3(0, 0, 600));

  // The main screen only moves away.
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  // Only x and y change. No step runs, so the story stays empty until the end of the test.
  EXPECT_EQ(main.Place(), Vector3(8000, 8000, 5100));
  EXPECT_FALSE(main.isVisiable);
  PanelUtils::OpenPanel(PanelID::MainUIPanel);
  EXPECT_EQ(main.Place(), Vector3(0, 0, 5100));
  EXPECT_TRUE(main.isVisiable);
  EXPECT_EQ(Story(), "");
}

TEST_F(PanelScreen, AScreenThatIsOnlyHiddenHearsOfItsComingAndGoing) {
  using Armies = StoryPanel<PanelID::ArmyListPanel>;
  Armies& armies = Add<UIProcessor<Armies>>().Get<Armies>();
  PanelUtils::OpenPanel(armies.id);
  Frame(4);
  Story();
  for (bool isAnimated : {false, true}) {
    PanelUtils::ClosePanel(armies.id);
    // Here all three steps fall into the call, unlike with mail above, whose last two needed a
    // frame.
    EXPECT_EQ(Story(), "18going 18hidden 18deaf ");
    if (isAnimated) armies.modes = {{PanelPopupShowMode::ANIMATED, {}}};
    PanelUtils::OpenPanel(armies.id);
    // "inside" and "locks" are missing, because the hidden window never left its place.
    EXPECT_EQ(Story(), "18listens 18coming 18data ");
    // Without animation the panel is shown within the first 0.2 seconds, with it only within the
    // second.
    Pass(0.2);
    EXPECT_EQ(Story(), isAnimated ? "" : "18shown ");
    Pass(0.2);
    EXPECT_EQ(Story(), isAnimated ? "18shown " : "");
  }
  // What takes all windows away finds nobody to tell.
  PanelUtils::ClosePanel(armies.id);
  Story();
  PanelManager::Instance().RemoveAllPanelPopup(false);
  EXPECT_EQ(Story(), "");
  PanelUtils::OpenPanel(armies.id);
  Frame(2);
  // After the removal the window has to enter again, so "inside" and "locks" are back. "18shown"
  // is not due yet, as the animated mode from the loop still holds.
  EXPECT_EQ(Story(), "18listens 18coming 18inside 18data 18locks ");
}

TEST_F(PanelScreen, AWindowWaitsForOneTurnAndMayGiveItUp) {
  PanelManager& manager = PanelManager::Instance();
  std::vector<std::shared_ptr<BasePanelShowWindow>> windows;
  for (const char* name : {"a", "b", "c"}) {
    Object& object = Object::Create(name);
    object.Add<DrawPanel>();
    object.Add<UIObject>();
    auto& window = windows.emplace_back(std::make_shared<BasePanelShowWindow>());
    window->InitShow(&object);
    window->showPanelBeforeAction = [name] { story += name; };
    // Each window is entered twice but must get a single turn.
    for (int32_t times = 0; times < 2; times++)
      manager.AddPanelPopup(window, 0, PanelUILayerType::PANEL_UI_LAYER_POPUP, PanelPopupShowQueueEnum::Last);
  }
  Frame(2);
  // The second window gives up its place before its turn has come, so its name must never reach
  // the story.
  manager.RemovePanelPopup(*windows[1]);
  // The active window goes in each turn and the next moves up: first "a", then "c". The third turn
  // finds nothing, but would bring out a second entry if one had been kept.
  for (int32_t turn = 0; turn < 3; turn++) {
    for (const auto& window : windows)
      if (window->go->IsActive()) manager.RemovePanelPopup(*window);
    Frame(2);
  }
  EXPECT_EQ(Story(), "ac");
  EXPECT_FALSE(manager.HasAnyPanelPopup());
}

TEST_F(PanelScreen, DialogsThatTakeTurnsStayInSight) {
  using Alert = StoryPanel<PanelID::AlertPanel>;
  using Confirm = StoryPanel<PanelID::ConfirmPanel>;
  auto& screens = Add<UIProcessor<Alert, Confirm>>();
  for (int32_t turn = 0; turn < 10; turn++) {
    for (int32_t id : {Alert::id, Confirm::id}) {
      PanelUtils::OpenPanel(id);
      Frame(3);
      PanelUtils::ClosePanel(id);
    }
  }
  // Twenty openings have raised the depth each time, but z must still be that of a window standing
  // alone.
  EXPECT_EQ(screens.Get<Confirm>().Place().z, 3600);
  EXPECT_GT(screens.Get<Confirm>().Depth(), screens.Get<Alert>().Depth());
}

// The whole of it, or only what the panel names.
struct SlidingWindow : WindowOf<PlainParts> {
  std::unique_ptr<BasePanelAnimation> MakePanelAnim() const override {
    // Starts a full width of 1920 to the left and takes 0.3 seconds to reach zero; closing runs
    // the way back.
    return std::make_unique<PanelPosAnimation>(Vector3(-1920, 0, 0), Vector3(0),
                                               PanelAnimationTypeEnum::OpenAndClose, 0.3f);
  }
};
class Sliding : public UIPanel<PanelID::Chat, SlidingWindow> {
 public:
  bool isWhole = true;
  // The object whose place the animation changes: the panel itself or a child of it.
  Object* Moved() const { return isWhole ? panelObject.Get() : panelObject->FindChild("Widget"); }

 protected:
  PanelShowModes GetPanelPopupShowMode() override {
    // An empty value moves the whole window, a Ref<Object> only the part it points to.
    return {{PanelPopupShowMode::ANIMATED, isWhole ? std::any() : Ref<Object>(Moved())}};
  }
};

TEST_F(PanelScreen, AWindowSlidesInAndOut) {
  Sliding& chat = Add<UIProcessor<Sliding>>().Get<Sliding>();
  for (bool isWhole : {true, false}) {
    chat.isWhole = isWhole;
    PanelUtils::OpenPanel(chat.id);
    while (!chat.PanelObject()) Frame();
    Frame(3);
    EXPECT_LT(chat.Moved()->LocalPosition().x, -960);
    // Starting at -1921, one left of the animation's start, lets the first comparison hold even if
    // nothing has moved yet. From then on each frame must bring the window farther right, until it
    // reaches zero.
    for (float before = -1921; before < 0; Frame()) {
      float x = chat.Moved()->LocalPosition().x;
      ASSERT_GT(x, before);
      before = x;
    }
    Pass(0.1);
    // Taken before the close, because Moved() goes through the panel's object, which may be gone
    // afterwards.
    Ref<Object> moved = chat.Moved();
    EXPECT_EQ(moved->LocalPosition().x, 0);
    PanelUtils::ClosePanel(chat.id);
    // 0.2 of 0.3 seconds take it past the middle; the next 0.2 see it out.
    Pass(0.2);
    EXPECT_LT(moved->LocalPosition().x, -960);
    Pass(0.2);
    EXPECT_FALSE(moved->IsActiveInScene());
  }
}

TEST_F(PanelScreen, WindowsFitAScreenThatChangesItsSize) {
  MainScreen& main = Add<UIProcessor<MainScreen>>().Get<MainScreen>();  // waits out of the screen when closed
  auto resize = [](int32_t width, int32_t height) {
    TheDevice().screenWidth = width;
    TheDevice().screenHeight = height;
    Frame(2);
  };
  auto width = [](const BaseUIPanel& panel) {
    return panel.PanelObject()->FindChild("Widget")->Get<Widget>()->Width();
  };
  PanelUtils::OpenPanel(main.id);
  Frame(3);
  resize(1440, 1080);
  EXPECT_EQ(width(main), 1440);
  PanelUtils::ClosePanel(main.id);
  Frame(3);
  const Vector3 away = main.Place();
  resize(1920, 1080);
  // A change of size must not pull a parked window back into view. It gets its new width by the
  // next opening.
  EXPECT_EQ(main.Place(), away);
  PanelUtils::OpenPanel(main.id);
  Frame(3);
  EXPECT_EQ(width(main), 1920);
  EXPECT_NE(main.Place(), away);
}

}  // namespace HotFix_Project
