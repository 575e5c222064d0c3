/*
 * Raises notices and checks where they stand, how wide they are, when they leave and what they
 * keep clear of. The fixture opens the notice panel and lets notices through; the tests raise them
 * by NoticeUtils or by the event, let time pass, and then read the children of "Widget/Notices" in
 * the scene. Flags in TheNoticeData hold notices back, release or drop them. Most tests wait four
 * seconds between steps, because a notice that still stands would move the next one.
 */
#include "Code/Framework/scene/SceneObjectUtils.h"
#include "PanelScreen.h"
#include "engine/device/Device.h"
#include "engine/input/Picker.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/UIRoot.h"
#include "offline/guide/GuideStory.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/panel/PanelID.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

class Notices : public PanelScreen {
 protected:
  // The module has to be registered before its panel is opened. Notices raised while ShowNotice is
  // false are held back, so it is set for the tests here.
  Notices() {
    AddModules<NoticeModule>();
    PanelUtils::OpenPanel(PanelID::NoticePanel);
    Frame(4);
    TheNoticeData().ShowNotice = true;
  }

  static Object& Panel() { return *Object::FindInScene("UIRoot/PopLayer/NoticePanel(Clone)"); }
  // In world space, so that it can be compared with WorldCorners. On the usual screen it is the
  // point (-960, -540) of the root.
  static Vector3 LowerLeft() {
    const auto& root = UIManager::GetInst()->uiRoot;
    return root->object.PointToWorld(Vector3(root->Size() / -2.0f, 0));
  }
  // The texts on the screen with their heights, from the bottom up.
  static std::string Seen() {
    // This is a copy, so sorting it leaves the order of the children in the scene alone.
    std::vector<Object*> notices = Panel().FindChild("Widget/Notices")->Children();
    std::ranges::sort(notices, {}, [](const Object* notice) { return notice->LocalPosition().y; });
    std::string seen;
    for (const Object* notice : notices)
      if (notice->IsActive())
        seen += notice->GetBelow<Label>()->Text() + ToText(notice->LocalPosition().y) + " ";
    return seen;
  }
};

TEST_F(Notices, PushEachOtherDownAndLeave) {
  NoticeUtils::ShowSimpleNotice("a");
  // A notice of one line starts at 480 and settles at 450. The next one pushes it 50 further down,
  // to 400.
  EXPECT_EQ(Seen(), "a480 ");
  Pass(0.4);
  EXPECT_EQ(Seen(), "a450 ");
  NoticeUtils::ShowSimpleNotice("b");
  NoticeUtils::ShowErrorNotice("c");  // there are two at most: it takes the place of the oldest
  Pass(0.8);
  EXPECT_EQ(Seen(), "b400 c450 ");
  NoticeUtils::ShowSimpleNotice("d");
  Pass(1);
  EXPECT_EQ(Seen(), "c400 d450 ");
  // Now "c" is 0.8 + 1 + 1.6 = 3.4 seconds old and gone, while "d" is 2.6 seconds old and stays.
  // One more second takes "d" away too.
  Pass(1.6);
  EXPECT_EQ(Seen(), "d450 ") << "three seconds and the time to leave are over for one";
  Pass(1);
  EXPECT_EQ(Seen(), "");
  // Their copies wait for the next ones.
  size_t objects = Panel().GetAllBelow<Label>(true).size();
  NoticeUtils::ShowSimpleNotice("e");
  EXPECT_EQ(Panel().GetAllBelow<Label>(true).size(), objects + 1);
}

TEST_F(Notices, ASlightOneStandsAsideAndPushesNobody) {
  NoticeUtils::ShowSimpleNotice("a");
  Pass(0.4);
  GameFrame::DispatchEvent(
      ME_ShowNotice{.content = "+1", .noticeType = NoticeTypeEnum::SIMPLE_NOTICE, .data = SlightNotice()});
  Pass(0.8);
  // Text and height are written without a space between them: this is "+1" at 1396, far above the
  // others.
  EXPECT_EQ(Seen(), "a450 +11396 ");
  const Object& slight = *Panel().FindChild("Widget/Notices")->Children().back();
  EXPECT_LT(slight.LocalPosition().x, -300);
  EXPECT_LT(slight.FindChild("Frame")->Get<Widget>()->Width(), 150);
  NoticeUtils::ShowSimpleNotice("b");
  Pass(0.8);
  // "a" is just 2 seconds old, so it did not leave by itself: "b" took its place. The slight
  // notice counts as one of the two, though it pushes nobody.
  EXPECT_EQ(Seen(), "b450 +11396 ");
}

TEST_F(Notices, LeaveTheWordsOfWhoSpeaksFree) {
  AddModules<VQD::GuideStoryModule>();
  // Corner 0 is the lower left and corner 1 the upper left, so they give the bottom and the top
  // edge.
  auto edge = [](const Object& object, int corner) { return object.Get<Widget>()->WorldCorners()[corner].y; };
  NoticeUtils::ShowSimpleNotice("a");
  Pass(0.5);
  PanelUtils::OpenPanel(PanelID::GuideStoryPanel, VQD::GuideStoryData{.story = {"guideIsland1"}});
  Frame(4);
  NoticeUtils::ShowSimpleNotice("b");
  Pass(1);
  const BaseUIPanel& story = *PanelManager::Instance().GetShowPanel(PanelID::GuideStoryPanel);
  // This holds for "a" as well, which stood there before the story was opened: the bottom of each
  // frame has to be at or above the top of the speaker's name.
  for (const Object* notice : Panel().FindChild("Widget/Notices")->Children())
    EXPECT_GE(edge(*notice->FindChild("Frame"), 0), edge(*story.PanelObject()->FindBelow("Name"), 1));
  PanelUtils::ClosePanel(PanelID::GuideStoryPanel);
  Pass(4);
  // The two others have left by now and the story is closed, so a notice starts at its usual
  // height again.
  NoticeUtils::ShowSimpleNotice("c");
  EXPECT_EQ(Seen(), "c480 ");
}

TEST_F(Notices, CoverNothingThatCanBePressed) {
  Object& button = Object::Create("Button");
  UIManager::AddUIChild(button, false);
  button.layer = LayerUtils::LAYER_UIKIT;
  button.Add<Widget>().SetSize(300, 100);
  button.Add<BoxCollider>().size = {300, 100, 1};
  button.Add<Engine::Button>();
  // The button covers heights from -490 to -390, just where a notice would settle, so both notices
  // have to stay above -390.
  button.SetLocalPosition({200, -440, 0});
  Frame();
  for (const char* text : {"a", "b"}) NoticeUtils::ShowSimpleNotice(text);
  Pass(1);
  auto edge = [](const Object& object, int corner) { return object.Get<Widget>()->WorldCorners()[corner].y; };
  for (const Object* notice : Panel().FindChild("Widget/Notices")->Children())
    EXPECT_GE(edge(*notice->FindChild("Frame"), 0), edge(button, 1));

  // Buttons may stand beside the middle at every height: then a long one stands aside.
  Pass(4);
  // Now it covers 400 to 500 across and -500 to 500 in height. A long notice has to fit between
  // the left edge of the screen and 400.
  button.SetLocalPosition({450, 0, 0});
  button.Get<Widget>()->SetSize(100, 1000);
  button.Get<BoxCollider>()->size = {100, 1000, 1};
  Frame();
  for (auto* show : {&NoticeUtils::ShowSimpleNotice, &NoticeUtils::ShowErrorNotice}) {
    show("a");  // it leaves its window to the next one
    Pass(4);
    show(std::string(200, 'W'));
    Pass(1);
    const Object& aside = *Panel().FindChild("Widget/Notices")->Children().back()->FindChild("Frame");
    EXPECT_LE(aside.Get<Widget>()->WorldCorners()[2].x, button.Get<Widget>()->WorldCorners()[0].x);
    EXPECT_GE(aside.Get<Widget>()->WorldCorners()[0].x, LowerLeft().x);
    Pass(4);
  }
}

TEST_F(Notices, OfSeveralLinesLeaveRoomForTheOneBefore) {
  std::string words;
  // These are 162 characters with spaces to break at, enough for several lines.
  for (int i = 0; i < 18; i++) words += "soldiers ";
  for (auto* show : {&NoticeUtils::ShowSimpleNotice, &NoticeUtils::ShowErrorNotice})
    for (const auto& [first, second] : {std::pair(words, words), {words, "a"}, {"a", words}}) {
      SCOPED_TRACE(first + "/ " + second);
      show(first);
      Pass(1);
      show(second);
      Pass(1);
      std::vector<Object*> notices = Panel().FindChild("Widget/Notices")->Children();
      std::erase_if(notices, [](const Object* notice) { return !notice->IsActive(); });
      ASSERT_EQ(notices.size(), 2u);
      std::ranges::sort(notices, {}, [](const Object* notice) { return notice->LocalPosition().y; });
      // After the sorting, notice 0 is the lower one and notice 1 the upper one.
      auto edge = [&](int32_t notice, const char* part, int32_t corner) {
        return notices[notice]->FindChild(part)->Get<Widget>()->WorldCorners()[corner].y;
      };
      EXPECT_GE(edge(0, "Frame", 0), LowerLeft().y);
      // The texts are compared and not the frames, so frames may overlap as long as no text covers
      // the other.
      EXPECT_LE(edge(0, "Text", 1), edge(1, "Text", 0));
      Pass(4);
    }
}

TEST_F(Notices, LieBelowATallWindowAndNotOnItsFrame) {
  Object& window = Object::Create("Window");
  UIManager::AddUIChild(window, false);
  window.layer = LayerUtils::LAYER_UIKIT;
  Engine::SpriteWidget& frame = window.Add<Engine::SpriteWidget>();
  frame.SetSpriteName("window");
  // The window reaches from -470 to 470, which leaves 70 units below it on a screen that ends at
  // -540.
  frame.SetSize(1400, 940);
  window.Add<BoxCollider>().size = {1400, 940, 1};
  Frame();
  NoticeUtils::ShowSimpleNotice("a");
  Pass(0.5);
  auto corners = [](int notice) {
    const Object& shown = *Panel().FindChild("Widget/Notices")->Children()[notice];
    return shown.FindChild("Frame")->Get<Widget>()->WorldCorners();
  };
  const float bottom = UIUtil::Root()->object.PointToWorld({0, -540, 0}).y;
  EXPECT_LT(corners(0)[1].y, frame.WorldCorners()[0].y);
  EXPECT_GT(corners(0)[0].y, bottom);
  NoticeUtils::ShowSimpleNotice("b");
  Pass(1);
  // With two notices the lower one moves up onto the window, but stays at least 24 units above its
  // bottom edge, that is above -446.
  EXPECT_GT(corners(0)[0].y, UIUtil::Root()->object.PointToWorld({0, -470 + 24, 0}).y)
      << "there is no room for two below it";
  EXPECT_LT(corners(0)[1].y, corners(1)[0].y);
  Pass(4);
  frame.SetSize(1400, 976);  // no room is left below it
  // The collider has to grow with the frame. Half of 976 is 488, so 52 units are left below the
  // window.
  window.Get<BoxCollider>()->size.y = 976;
  Frame();
  NoticeUtils::ShowSimpleNotice("c");
  Pass(0.5);
  EXPECT_GT(corners(0)[0].y, UIUtil::Root()->object.PointToWorld({0, -488 + 24, 0}).y);
}

TEST_F(Notices, AreAsWideAsTheirTextWithinBounds) {
  // Widths are in units. The label is between 600 and 940 wide, and the frame is 60 wider than its
  // label.
  struct Case {
    std::string text;
    int32_t label, frame, lines;
  };
  std::string words;
  for (int i = 0; i < 18; i++) words += "soldiers ";
  // The short text comes again at the end, to show that a window which was wide before gets narrow
  // again.
  for (const Case& one : {Case{"Short", 600, 660, 1}, Case{std::string(200, 'W'), 940, 1000, 3},
                          Case{words, 940, 1000, 3}, Case{"Short", 600, 660, 1}}) {
    NoticeUtils::ShowSimpleNotice(one.text);
    const auto& notices = Panel().FindChild("Widget/Notices")->Children();
    ASSERT_EQ(notices.size(), 1u);
    const Label& text = *notices[0]->FindChild("Text")->Get<Label>();
    EXPECT_EQ(text.Width(), one.label);
    EXPECT_EQ(notices[0]->FindChild("Frame")->Get<Widget>()->Width(), one.frame);
    EXPECT_EQ(text.MaxLineCount(), one.lines);
    // The size of the letters is checked for the words alone, which can be broken at their spaces;
    // the row of 200 letters has none.
    EXPECT_TRUE(one.text != words || text.FinalFontSize() == text.FontSize()) << "it stays readable";
    Pass(4);
  }
}

TEST_F(Notices, CanBeReadInASmallUprightWindow) {
  TheDevice().screenWidth = 420;
  TheDevice().screenHeight = 800;
  // The root needs frames to take on the new screen size before anything is measured.
  Frame(2);
  const UIRoot& root = *UIUtil::Root();
  for (auto* show : {&NoticeUtils::ShowSimpleNotice, &NoticeUtils::ShowErrorNotice}) {
    show(std::string(200, 'W'));
    Pass(0.5);
    const Object& notice = *Panel().FindChild("Widget/Notices")->Children().back();
    const Corners frame = notice.FindChild("Frame")->Get<Widget>()->WorldCorners();
    EXPECT_GE(frame[0].x, LowerLeft().x);
    EXPECT_NEAR(root.object.PointToLocal(notice.Position()).y, -450, 1);
    const Label& text = *notice.FindChild("Text")->Get<Label>();
    // The length of one unit of the label in world space. Below, pixel is the length of one pixel
    // of the screen in the same space, so the font size times unit / pixel is the height of the
    // letters in pixels.
    const float unit = glm::length(text.object.PointToWorld({1, 0, 0}) - text.object.Position());
    const float pixel = root.PixelSizeAdjustment() * root.object.LocalScale().x;
    EXPECT_GT(static_cast<float>(text.FontSize()) * unit / pixel, 9.5f);
    Pass(4);
  }
}

TEST_F(Notices, WaitAndComeBack) {
  NoticeGameData& data = TheNoticeData();
  data.BlockNotice = true;
  for (const char* text : {"a", "b"}) NoticeUtils::ShowSimpleNotice(text);
  EXPECT_EQ(Seen(), "");
  data.ShowBlockNotice();
  // Both were released at the same moment and no frame has run since, so neither has moved or
  // pushed the other.
  EXPECT_EQ(Seen(), "a480 b480 ");
  Pass(4);

  // Before the login screen they wait, and asking for them changes nothing.
  data.ShowNotice = false;
  NoticeUtils::ShowSimpleNotice("c");
  data.ShowBlockNotice();
  EXPECT_EQ(Seen(), "");
  data.ShowNotice = true;
  // Asking while IgnoreNotice is set drops the waiting "c". The second call, with the flag off
  // again, proves that it was not merely hidden.
  data.IgnoreNotice = true;
  data.ShowBlockNotice();
  data.IgnoreNotice = false;
  data.ShowBlockNotice();
  EXPECT_EQ(Seen(), "") << "ignored ones are lost";

  // When the map jumps to a place all windows go; the next notice shows all the same.
  PanelUtils::RemoveAllPopupPanel(true);
  NoticeUtils::ShowSimpleNotice("d");
  EXPECT_EQ(Seen(), "d480 ");
  EXPECT_TRUE(Panel().IsActiveInScene());
}

TEST_F(Notices, RunAcrossTheScreenOneAfterTheOther) {
  NoticeUtils::ShowScrollingNotice("first", 2);
  NoticeUtils::ShowScrollingNotice("second", 3);
  // Looked up anew at each call, because the band may not be there; text() then gives an empty
  // string, just as for a hidden one.
  auto band = [] { return Panel().FindChild("Widget/Notices")->FindChild("ScrollingNotice"); };
  auto text = [&] {
    return band() && band()->IsActive() ? band()->FindBelow("Text")->Get<Label>()->Text() : "";
  };
  EXPECT_EQ(text(), "first");
  Pass(1.9);
  EXPECT_EQ(text(), "first");
  // 2.1 seconds have passed, so the first is over. The three seconds of the second end at about 5,
  // before the last check at 5.1.
  Pass(0.2);
  EXPECT_EQ(text(), "second");
  Pass(3);
  EXPECT_EQ(text(), "");
  EXPECT_FALSE(TheNoticeData().ShowScroll);
}

TEST_F(Notices, MayAskForAnAnswer) {
  AddModules<AlertModule>();
  // A notice of this type is shown by the alert dialog, so AlertModule has to be registered. It
  // comes with an Ok button and without Close.
  GameFrame::DispatchEvent(ME_ShowNotice{
      .title = "News", .content = "The season is over", .noticeType = NoticeTypeEnum::CONFIREM_NOTICE});
  Pass(0.6);
  const Object& alert = *Object::FindInScene("UIRoot/PopLayer/AlertView(Clone)/Widget");
  EXPECT_EQ(alert.FindChild("Title/Label")->Get<Label>()->Text(), "News");
  EXPECT_EQ(alert.FindChild("Window/Text")->Get<Label>()->Text(), "The season is over");
  EXPECT_TRUE(alert.FindChild("Window/Buttons/Ok")->IsActive());
  EXPECT_FALSE(alert.FindChild("Window/Buttons/Close")->IsActive());
}

}  // namespace HotFix_Project
