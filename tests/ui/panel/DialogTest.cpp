/*
 * Raises confirmations, alerts and the waiting indicator by their events, closes them by taps, by
 * ClosePanel or by time, and checks what was heard and what is still shown. Callbacks append to
 * PanelScreen::story; Story() returns the text and empties it, so a comparison covers what
 * happened since the last one. The clock is set by hand, so windows come and go during Frame, Pass
 * and Tap.
 */
#include "PanelScreen.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/heroes/PanelID.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/WaitingPanel.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project {

namespace {

// The part has to exist, because the result is dereferenced at once. IsShown also takes a window
// that is not there yet.
Object& Find(const char* path) { return *Object::FindInScene("UIRoot/PopLayer")->FindChild(path); }
bool IsShown(const char* window) {
  Object* object = Object::FindInScene("UIRoot/PopLayer")->FindChild(window);
  return object && object->IsActive();
}

void RaiseAlert(std::string text, int32_t buttons, std::function<void()> onOk = {}) {
  ShowDialog<ME_AlertPopup>({.content = std::move(text),
                             .onOk = std::move(onOk),
                             .onClose = [] { PanelScreen::story += "cancel "; },
                             .showMask = buttons});
}

constexpr const char* alertWindow = "AlertView(Clone)";
constexpr const char* alertText = "AlertView(Clone)/Widget/Window/Text";

}  // namespace

TEST_F(PanelScreen, AConfirmationTellsHowItWasClosed) {
  AddModules<ConfirmModule>();
  auto tap = [](const char* part) { Tap(Find((std::string("ConfirmView(Clone)/Widget/") + part).c_str())); };
  // The same dialog again and again: only its first showing attaches anything.
  for (int time = 0; time < 2; time++) {
    struct Case {
      std::function<void()> close;
      const char* told;
    };
    // Ok is heard before the closing, which then has code 2. The Close button and a tap beside the
    // window both give 4, Cancel gives 8, and ClosePanel gives 0. The 7 is the data handed in
    // below, which comes back with both callbacks.
    const Case cases[] = {
        {[&] { tap("Buttons/Ok"); }, "ok 7, closed 2 7 "},
        {[&] { tap("Close"); }, "closed 4 7 "},
        {[&] { tap("Buttons/Cancel"); }, "closed 8 7 "},
        {[&] { Tap(besideWindows); }, "closed 4 7 "},
        {[&] { PanelUtils::ClosePanel(PanelID::ConfirmPanel); }, "closed 0 7 "},
    };
    for (const Case& one : cases) {
      // any_cast throws unless the type is exactly the stored one, so the data has to be an int.
      auto hearOk = [](const std::any& data) { story += "ok " + ToText(std::any_cast<int>(data)) + ", "; };
      auto hearClose = [](int32_t code, const std::any& data) {
        story += "closed " + ToText(code) + " " + ToText(std::any_cast<int>(data)) + " ";
      };
      ShowDialog<ME_ConfirmPopup>({.showInfo = ConfirmPanelOpenData::SHOW_INFO_ALL,
                                   .data = 7,
                                   .OnOkAction = hearOk,
                                   .OnCloseAction = hearClose});
      Pass(0.6);
      one.close();
      EXPECT_EQ(Story(), one.told);
      EXPECT_FALSE(IsShown("ConfirmView(Clone)"));
    }
  }
}

TEST_F(PanelScreen, AnAlertStaysUntilItIsAnswered) {
  AddModules<AlertModule>();
  Add<UIProcessor<StoryPanel<PanelID::HeroSkillPop>>>();
  // The second alert is raised while the first is still answering its Ok, so closing the first
  // must not take the new one along.
  RaiseAlert("first", AlertPanelOpenData::SHOW_INFO_ALL, [] {
    story += "ok ";
    RaiseAlert("second", AlertPanelOpenData::SHOW_INFO_NONE);
  });
  Pass(0.6);
  Tap(besideWindows);
  EXPECT_TRUE(IsShown(alertWindow));

  // An answer may raise the next alert. That one has no buttons, so a tap beside it has to do.
  Tap(Find("AlertView(Clone)/Widget/Window/Buttons/Ok"));
  // There is no "cancel " in it: an alert answered with Ok does not call onClose.
  EXPECT_EQ(Story(), "ok ");
  ASSERT_TRUE(IsShown(alertWindow));
  EXPECT_EQ(Find(alertText).Get<Label>()->Text(), "second");
  PanelUtils::ClosePanel(PanelID::AlertPanel);
  EXPECT_FALSE(IsShown(alertWindow));

  // It comes back in front of what was opened since, and its mask works again.
  PanelUtils::OpenPanel(PanelID::HeroSkillPop);
  Pass(0.1);
  RaiseAlert("third", AlertPanelOpenData::SHOW_INFO_NONE);
  Frame();
  EXPECT_GT(Find(alertWindow).Get<DrawPanel>()->Depth(),
            Find("HeroSkillPanel(Clone)").Get<DrawPanel>()->Depth());
  EXPECT_EQ(&Find(alertWindow), Object::FindInScene("UIRoot/PopLayer")->Children().back())
      << "some dialogs all have one depth";
  Tap(besideWindows);
  EXPECT_FALSE(IsShown(alertWindow));
  RaiseAlert("fourth", AlertPanelOpenData::SHOW_INFO_CLOSE);
  Frame();
  Tap(Find("AlertView(Clone)/Widget/Window/Buttons/Close"));
  EXPECT_FALSE(IsShown(alertWindow));
  Story();
}

TEST_F(PanelScreen, TheWaitingIndicatorStaysAsLongAsItHasTo) {
  AddModules<WaitingModule>();
  // Times are seconds since the indicator showed. ClosePanel is called from hiddenAt on, and
  // goneAt is when the window has to be gone. With atLeast 1 and hiddenAt 0.2 it stays until 1. A
  // hiddenAt of 5 lies far behind the expected end, so there the time or the tap has to do it.
  struct Case {
    float atLeast, byItself;
    bool canTap;  // the test taps at once
    float hiddenAt, goneAt;
  };
  int32_t tap = 0;
  // The indicator needs a moment for its window; each case begins when it shows.
  for (const Case& one :
       {Case{1, 0, false, 0.2f, 1}, Case{1, 0, false, 1.5f, 1.5f}, Case{0, 0, false, 0.5f, 0.5f},
        Case{0, 1, false, 5, 1}, Case{0, 0, true, 5, 0}, Case{1, 0, true, 5, 1}}) {
    ShowDialog<ME_WaitingPopup>({one.atLeast, one.byItself, one.canTap});
    while (!IsShown("WaitingView(Clone)")) Frame();
    Frame();  // its mask
    double start = Time().now;
    Tap(besideWindows - Vector2(100 * tap++, 0));  // not where something else was tapped just before
    // The limit of nine seconds ends the loop if the indicator never goes.
    while (IsShown("WaitingView(Clone)") && Time().now < start + 9) {
      Frame();
      if (Time().now - start >= one.hiddenAt) PanelUtils::ClosePanel(PanelID::WaitingPanel);
    }
    // A tap takes at least three frames, 0.06 seconds, and start was read before it. The tolerance
    // has to cover that where goneAt is 0.
    EXPECT_NEAR(Time().now - start, one.goneAt, 0.07) << one.atLeast << " " << one.byItself;
    PanelUtils::ClosePanel(PanelID::WaitingPanel);
  }

  // It may be raised again at the very moment when it goes by itself.
  for (int32_t frames = 26; frames < 29; frames++) {
    // Half a second is 25 frames, and the window needs a moment before it shows, so 26 to 28
    // frames try the end and its neighbours. The time of the first showing must not close the
    // second.
    ShowDialog<ME_WaitingPopup>({.autoHideTime = 0.5f});
    Frame(frames);
    ShowDialog<ME_WaitingPopup>({.autoHideTime = 5});
    Frame(6);
    EXPECT_TRUE(IsShown("WaitingView(Clone)")) << frames;
    PanelUtils::ClosePanel(PanelID::WaitingPanel);
    Frame(6);
  }
}

}  // namespace HotFix_Project
