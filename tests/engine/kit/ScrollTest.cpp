/*
 * Drives a scroll view with fingers, the mouse wheel and a scroll bar, and checks where its
 * content comes to rest. Place reads how far the content has moved up, and Flick makes a whole
 * gesture out of Press, Move and Release. The content glides and springs only while frames pass,
 * so tests call Frame after a gesture before they look at the outcome. Clicks on the rows are
 * counted to tell whether a touch stayed with its button or went over to the view.
 */
#include "KitScreen.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/kit/ScrollView.h"

namespace Engine {

// A view of 400 by 500 on ten rows of 100, which begin at its top, each of them a button.
class ScrollTest : public KitScreen {
 protected:
  ScrollTest() {
    clip.SetClipping(DrawPanel::Clipping::Hard);
    clip.SetBaseClipRegion({0, 0, 400, 500});
    // The rows reach from 250 down to -750 and the view shows 250 to -250, so Place runs from 0 at
    // the first row to 500 at the last.
    for (int i = 0; i < 10; i++) {
      Widget& row = AddBox("Row", {0, 200 - i * 100}, 400, 100, &view.object);
      MakeTouchable(row);
      row.object.Add<Button>().onClick.Add([this] { clicks++; });
    }
    Frame(2);
  }
  float Place() const { return view.object.LocalPosition().y; }
  // A finger that goes up by some units in each of a few frames.
  void Flick(float step, int32_t count) const {
    Press({0, 0});
    for (int32_t i = 1; i <= count; i++) Move({0, step * i});
    Release();
  }

  DrawPanel& clip = Add<DrawPanel>("View", &root.object);
  ScrollView& view = clip.object.Add<ScrollView>();
  int32_t clicks = 0;
};

TEST_F(ScrollTest, AFlickGlidesOnAndComesToRest) {
  int32_t stopped = 0;
  view.onStoppedMoving.Add([&] { stopped++; });
  Flick(15, 6);
  const float letGo = Place();
  Frame();
  float step = Place() - letGo, before = Place();
  EXPECT_GT(step, 5) << "it stopped with the finger";
  while (stopped == 0) {
    Frame();
    EXPECT_LE(Place() - before, step + 0.01f) << "it became faster";
    step = Place() - before;
    before = Place();
    // Ends the test if the view does not come to rest, as the loop would otherwise go on for good.
    ASSERT_LT(Time().now, 10);
  }
  EXPECT_GT(before, letGo + 50);
  Frame(50);
  EXPECT_EQ(Place(), before);
  // The clip region is measured from the object that moves, so it has to shift by as much the
  // other way to stay where it is on the screen.
  EXPECT_EQ(clip.FinalClipRegion().y, -Place()) << "the window moved with the content";
}

TEST_F(ScrollTest, AViewThatChangesItsSizeKeepsItsFirstRow) {
  for (float scrolled : {0.0f, 200.0f}) {
    view.MoveRelative({0, scrolled - Place(), 0});
    Frame();
    // The middle stays, so the upper edge falls from 250 to 150. To keep the same row at the edge,
    // the content has to go down by 100 too, and back up when the view grows again.
    clip.SetBaseClipRegion({0, 0, 400, 300});
    Frame(2);
    EXPECT_NEAR(Place(), scrolled - 100, 0.01f) << "its upper edge has come down by 100";
    clip.SetBaseClipRegion({0, 0, 400, 500});
    Frame(2);
    EXPECT_NEAR(Place(), scrolled, 0.01f);
  }
}

TEST_F(ScrollTest, AFlickPastTheEndSpringsBackAndSettlesThere) {
  Flick(80, 5);
  float farthest = 0;
  for (int i = 0; i < 300; i++) {
    Frame();
    farthest = std::max(farthest, Place());
  }
  EXPECT_GT(farthest, 510);
  EXPECT_EQ(Place(), 500);
  // Without an effect the end is a hard stop: the content may not pass 500 even while the finger
  // still pulls.
  view.dragEffect = ScrollView::DragEffect::None;
  Flick(50, 5);
  EXPECT_EQ(Place(), 500);
  Frame(100);
  EXPECT_EQ(Place(), 500);
}

TEST_F(ScrollTest, AFingerThatRestsFlicksNothing) {
  Press({0, 0});
  for (int32_t i = 1; i <= 5; i++) Move({0, 20.0f * i});
  // The speed of the drag has to fade while the finger rests, or letting go would send the content
  // on.
  Frame(30);
  Release();
  const float letGo = Place();
  Frame(50);
  EXPECT_NEAR(Place(), letGo, 2);
}

TEST_F(ScrollTest, ItTakesADragOverFromAButton) {
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
  Frame(20);
  Press({0, 0});
  Move({0, 5});  // a finger is never quite still
  Release();
  EXPECT_EQ(clicks, 2);
  EXPECT_EQ(Place(), 0);
  Press({0, 0});
  // Far enough for the view to take the touch over. From then on it is no click, even if the
  // finger returns to the button before it lets go.
  Move({0, 40});
  Move({0, 80});
  Move({0, 0});  // back on the button where it began
  Move({0, 60});
  EXPECT_GT(Place(), 0);
  Release();
  EXPECT_EQ(clicks, 2);
  // Across its way the touch stays the button's.
  Frame(100);
  float before = Place();
  Press({0, 0});
  Move({60, 5});
  Release();
  EXPECT_EQ(clicks, 3);
  EXPECT_EQ(Place(), before);
}

TEST_F(ScrollTest, AListInsideAPageLeavesDragsAcrossItToThePage) {
  DrawPanel& strip = Add<DrawPanel>("Strip", &view.object);
  strip.SetClipping(DrawPanel::Clipping::Hard);
  strip.SetBaseClipRegion({0, 0, 300, 100});
  strip.SetDepth(1);
  ScrollView& inner = strip.object.Add<ScrollView>();
  inner.movement = ScrollView::Movement::Horizontal;
  // The items are 600 wide in a window of 300 and begin at its left edge, -150, so there is
  // something to scroll to on the right.
  Widget& items = AddBox("Items", {150, 0}, 600, 100, &strip.object);
  MakeTouchable(items);
  items.object.Add<DragScrollView>();
  Frame(2);
  Press({0, 0});
  Move({3, 40});
  Move({6, 80});
  EXPECT_GT(Place(), 20);
  EXPECT_EQ(strip.object.LocalPosition().x, 0);
  Release();
  // The speed goes first, or the page would glide away again from the start to which the next line
  // returns it.
  view.SetCurrentMomentum(Vector3(0));
  view.SetDragAmount(0, 0);
  Frame();
  Press({0, 0});
  Move({-40, 3});
  // The first move was sideways and settled whose drag it is; the 30 upwards that come now no
  // longer give it to the page.
  Move({-80, 30});
  EXPECT_LT(strip.object.LocalPosition().x, -20);
  EXPECT_EQ(Place(), 0);
}

TEST_F(ScrollTest, TheWheelTurnsItWhateverLiesUnderTheMouse) {
  Input().Move(ToScreen({0, 0}));
  Input().TurnWheel(-1);
  Frame(100);
  // One notch is worth 120 units, and the frames before give the view time to get there.
  EXPECT_NEAR(Place(), 120, 2);
  Input().TurnWheel(-100);
  Frame(200);
  EXPECT_EQ(Place(), 500);
}

TEST_F(ScrollTest, WhatFitsStays) {
  // The index stays at 4 because the rows behind move up as each one goes. Four rows of 100 remain
  // in a view of 500.
  for (size_t i = 4; i < 10; i++) DestroyNow(view.object.Child(4));
  view.disableDragIfFits = true;
  Flick(50, 5);
  Frame(50);
  EXPECT_EQ(Place(), 0);
  view.disableDragIfFits = false;
  Flick(50, 5);
  Frame(100);
  EXPECT_EQ(Place(), 0) << "it did not come back";
}

TEST_F(ScrollTest, AViewThatGrowsShowsNoEmptiness) {
  view.SetDragAmount(0, 1);
  Frame();
  EXPECT_EQ(Place(), 500);
  // The middle goes down by 100 and half the height grows by 100, so the upper edge stays at 250.
  // Of 1000 units 700 are now seen, which leaves 300 to scroll.
  clip.SetBaseClipRegion({0, -100, 400, 700});  // 200 more, all below
  Frame(2);
  EXPECT_EQ(Place(), 300);
}

TEST_F(ScrollTest, AScrollBarShowsAndSetsThePlace) {
  ScrollBar& bar = Add<ScrollBar>("Bar", &root.object);
  TextureWidget& knob = AddPicture("Knob", {300, 0}, 20, 500, &root.object);
  bar.foregroundWidget = &knob;
  bar.fillDirection = ProgressBar::FillDirection::TopToBottom;
  view.verticalScrollBar = &bar;
  view.ResetPosition();
  // 500 of 1000 units are in view, so the bar fills half of its length, at the start the upper
  // half of the knob's picture.
  EXPECT_FLOAT_EQ(bar.BarSize(), 0.5f);
  EXPECT_EQ(bar.Value(), 0);
  EXPECT_EQ(knob.DrawRegion(), Vector4(0, 0.5f, 1, 1));
  view.MoveRelative({0, 250, 0});
  EXPECT_FLOAT_EQ(bar.Value(), 0.5f);
  // The link works both ways: the bar moves the view here, and below the view moves the bar.
  bar.SetValue(1);
  EXPECT_EQ(Place(), 500);
  view.SetDragAmount(0, 0);
  EXPECT_EQ(Place(), 0);
  EXPECT_EQ(bar.Value(), 0);
}

TEST_F(ScrollTest, PagesComeToRestInTheMiddle) {
  CenterOnChild& pages = view.object.Add<CenterOnChild>();
  int32_t there = 0;
  pages.onFinished.Add([&] { there++; });
  Frame(100);
  ASSERT_EQ(there, 1);
  Object* first = pages.CenteredObject();
  ASSERT_NE(first, nullptr);
  EXPECT_NEAR(root.object.PointToLocal(first->Position()).y, 0, 0.6);
  Flick(15, 8);
  Frame(200);
  EXPECT_EQ(there, 2);
  EXPECT_NE(pages.CenteredObject(), first);
  EXPECT_NEAR(root.object.PointToLocal(pages.CenteredObject()->Position()).y, 0, 0.6);
  pages.CenterOn(view.object.Child(8));
  Frame(200);
  // The middle of this row begins at 200 - 800 = -600. Centring may therefore go past 500, the
  // place to which a flick springs back.
  EXPECT_NEAR(Place(), 600, 0.6);
}

}  // namespace Engine
