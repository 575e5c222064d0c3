/*
 * Checks the helpers that the interface's widgets share: conversions between screen, scene and
 * interface, pivots, scrolling to a row, toggles, copied sprites, countdowns, conditions for
 * opening and rows of texts. Each test builds the few widgets it needs on the test screen, calls a
 * helper and compares positions or texts with numbers worked out by hand. Some tests go on from
 * the state their own earlier lines left, so the order of calls inside them matters.
 */
#include "Code/Framework/core/GameConfig.h"
#include "engine/device/Device.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "tests/Screen.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/UIStringBuilderNoWrapLabel.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

TEST_F(TestScreen, PointsOfTheScreenOnTheDesignsArea) {
  root.manualWidth = 1334;
  root.manualHeight = 750;
  struct Case {
    Vector2 screen, point, place;
  };
  // The design fits inside the screen and the longer direction gets the surplus. At 2400x1080 the
  // scale is 750 / 1080, the width becomes 1666.67, and the left edge lies (1666.67 - 1334) / 2 =
  // 166.33 before zero. At 1024x768 it is 1334 / 1024, the height becomes 1000.5, and the top lies
  // 125.25 above 750.
  const Case cases[] = {
      {{2400, 1080}, {1200, 540}, {667, 375}},  // wider than the design
      {{2400, 1080}, {0, 540}, {-166.33f, 375}}, {{2400, 1080}, {1200, 1080}, {667, 750}},
      {{1024, 768}, {0, 384}, {0, 375}},  // higher
      {{1024, 768}, {512, 768}, {667, 875.25f}},
  };
  for (const Case& test : cases) {
    TheDevice().screenWidth = static_cast<int32_t>(test.screen.x);
    TheDevice().screenHeight = static_cast<int32_t>(test.screen.y);
    EXPECT_LT(distance(Vector2(UIUtil::ScreenPositionToLocalUI(test.point)), test.place), 0.01f)
        << test.screen.x << ": " << test.point.x << " " << test.point.y;
  }
  // The screen is still the 1024x768 of the last case, so its middle is (512, 384).
  EXPECT_EQ(UIUtil::ScreenPositionToLocalCenterPivotUI({512, 384}), Vector3(0));
  // A point beyond the edge is held at it: half of 1334 is 667.
  EXPECT_EQ(UIUtil::ScreenPositionToLocalCenterPivotUI({2000, 384}), Vector3(667, 0, 0)) << "off the screen";
  // Distances from the middle are only scaled: 667 * 1024 / 1334 = 512, and zero stays zero.
  EXPECT_EQ(UIUtil::LocalUIToScreenPosition({667, 0}), Vector3(512, 0, 0));
}

TEST_F(TestScreen, WhatTheMapShowsHasAPlaceOnTheInterface) {
  Camera& camera = Object::Create("Eye").Add<Camera>();
  camera.object.tag = "MainCamera";
  camera.object.SetPosition({0, 0, -10});
  camera.fieldOfView = 90;  // at the distance of 10 it sees 20 units, which are 1080 of the interface
  // 1080 / 20 gives 54 interface units for one of the scene, so 5 becomes 270.
  EXPECT_LT(distance(UIUtil::GetUIRootPosition(Vector3(5, -5, 0)), Vector3(270, -270, 0)), 0.01f);
  Widget& box = Add<Widget>("Box", {300, 100});
  box.SetSize(40, 20);
  EXPECT_LT(distance(UIUtil::GetUIRootPosition(box.object), Vector3(300, 100, 0)), 0.01f);
  EXPECT_EQ(UIUtil::GetUIWidgetTopPosition(box, UIUtil::Space::Self), Vector3(0, 10, 0));
  Vector3 bottom = UIUtil::GetUIWidgetBottomPosition(box, UIUtil::Space::World);
  // The box is 20 high, so its lower edge lies 10 below its middle at 100. The way through world
  // space has to lead back to the same 90.
  EXPECT_LT(distance(UIUtil::GetUIRootPositionWithUIWorldPos(bottom), Vector3(300, 90, 0)), 0.01f);
  EXPECT_TRUE(UIUtil::IsPositionAtScreenTop(bottom));
}

TEST_F(TestScreen, PivotsChangeWithAndWithoutChildren) {
  Widget& box = Add<Widget>("Box");
  // The box is 100 by 100 around zero. With the pivot in its left top corner the object itself has
  // to move there, or the picture would shift.
  UIUtil::SetPivot(&box, Pivot::TopLeft);
  EXPECT_EQ(box.object.LocalPosition(), Vector3(-50, 50, 0)) << "alone, what it shows stays";
  Object& child = Object::Create("Child", &box.object);
  Vector3 before = child.Position();
  // Moving the object would carry the child along, so with children the helper must leave the
  // child's place in the world as it was.
  UIUtil::SetPivot(&box, Pivot::Center);
  EXPECT_EQ(child.Position(), before);
  // The parent moves to zero while the child keeps its place in the world, which takes a new local
  // position and perhaps a rounding error.
  UIUtil::MoveParentTo(box.object, Vector3(0));
  EXPECT_LT(distance(child.Position(), before), 1e-6f);
  EXPECT_EQ(box.object.Position(), Vector3(0));
}

TEST_F(TestScreen, ListsSpringToARow) {
  auto& panel = Add<DrawPanel>("View");
  panel.SetClipping(DrawPanel::Clipping::Hard);
  // The view reaches from -150 to 150 and shows three rows of 100. Row i has its middle at 100 -
  // 100 * i, so row 2 is the last one visible at first.
  panel.SetBaseClipRegion({0, 0, 200, 300});
  auto& view = panel.object.Add<ScrollView>();
  std::vector<Object*> rows;
  for (int32_t i = 0; i < 10; i++) {
    Widget& row = Add<Widget>("Row", {0, 100 - 100 * i}, panel.object);
    row.SetSize(200, 100);
    rows.push_back(&row.object);
  }
  Frame();
  // Waits until the spring has come to rest and rounds what small distance may be left. The panel
  // keeps its place between calls, so each one starts where the one before ended.
  auto springs = [&](auto&&... how) {
    UIUtil::SpringInView(view, how...);
    Pass(2);
    return std::round(panel.object.LocalPosition().y);
  };
  EXPECT_EQ(springs(*rows[2]), 0) << "it is in view";
  // Row 6 spans -550 to -450. Its lower edge comes to -150 after 400, its upper edge to 150 after
  // 600, and its middle to 0 after 500.
  EXPECT_EQ(springs(*rows[6]), 400) << "it stands at the bottom now";
  int32_t ends = 0;
  Callback<> end([&] { ends++; });
  EXPECT_EQ(springs(*rows[6], Pivot::Top, false, end), 600);
  EXPECT_EQ(springs(*rows[6], Pivot::Bottom, false, end), 400);
  EXPECT_EQ(springs(*rows[6], Pivot::Center, false, end), 500);
  // Row 9 would need 900 to reach the top, but the content ends at -850, and that end meets the
  // lower edge at 700.
  EXPECT_EQ(springs(*rows[9], Pivot::Top, true, end), 700) << "not past the content's end";
  // Four of the calls were given the callback, and each told it once.
  EXPECT_EQ(ends, 4);
}

TEST_F(TestScreen, ToggleTellsItsHandlersInAnyCase) {
  auto& toggle = Add<Toggle>("Toggle");
  int32_t told = 0;
  // Adds 1 only when the toggle that calls is also the current one, so `told` checks both at once.
  toggle.onChange.Add([&](Toggle& changed) { told += &changed == Toggle::Current(); });
  UIUtil::ForceToggle(toggle, true);
  // The value doesn't change this time, and the handlers are still told.
  UIUtil::ForceToggle(toggle, true);
  EXPECT_EQ(told, 2);
  EXPECT_EQ(Toggle::Current(), nullptr);
}

TEST_F(TestScreen, SpritesAreCopiedInFront) {
  auto &source = Add<SpriteWidget>("Source"), &target = Add<SpriteWidget>("Target");
  source.SetSpriteName("gold");
  source.SetSize(70, 30);
  source.SetDepth(5);
  source.SetRawPivot(Pivot::Left);
  source.SetColor({1, 0, 0, 0.5f});
  EXPECT_EQ(UIUtils::CopySpriteInfo(&source, &target), &target);
  EXPECT_EQ(target.SpriteName(), "gold");
  EXPECT_EQ(Vector2Int(target.Width(), target.Height()), Vector2Int(70, 30));
  EXPECT_EQ(target.Depth(), 6);
  EXPECT_EQ(target.GetPivot(), Pivot::Left);
  EXPECT_EQ(target.GetColor(), source.GetColor());
  // Without a source the target comes back as it was; even the pivot asked for is not applied.
  EXPECT_EQ(UIUtils::CopySpriteInfo(nullptr, &target, Pivot::Top), &target);
  EXPECT_EQ(target.GetPivot(), Pivot::Left);
}

// Only strings are made here, so no test screen is needed.
TEST(Coordinates, AreWrittenInThreeWays) {
  EXPECT_EQ(UIUtil::GetCoordinateString(12, 7), "X:12   Y:7");
  EXPECT_EQ(UIUtil::GetUILabelSpaceCoordinateString(12, 7), "[u]X 12  Y 7[/u]");
  EXPECT_EQ(UIUtil::GetUILabelCommaCoordinateString(3, 4), "[u]3,4[/u]");
  EXPECT_EQ(UIUtil::UILabelWithColor("red", "FF0000"), "[FF0000]red[-]");
}

TEST_F(TestScreen, CountdownsChangeOnceASecond) {
  Label& label = Add<Label>("Label");
  auto& buffered = Add<UIStringBuilderNoWrapLabel>("Buffered");
  // No remaining time is -1, so the first update is bound to write its text.
  int64_t last = -1, lastBuffered = -1, end = TheGameConfig().ServerTime() + 5400;
  struct Case {
    double wait;
    const char* shown;
    int64_t last;
  };
  // `last` keeps the remaining milliseconds of the latest change of text, not of the latest call.
  // After 0.399 seconds 5001 are left, still five whole seconds, so 5400 stays; 0.002 later 4999
  // are left and the text changes. Past the end both stop at zero.
  const Case cases[] = {{0, "in 00:05", 5400},
                        {0.399, "in 00:05", 5400},
                        {0.002, "in 00:04", 4999},
                        {5, "in 00:00", 0},
                        {5, "in 00:00", 0}};
  for (const Case& test : cases) {
    Time().Advance(test.wait);
    UIComponentUtils::UpdateShowRemainTime(end, last, &label, TimeUtils::TimeStyle::MMSS, "in ");
    UIComponentUtils::UpdateShowRemainTime(end, lastBuffered, &buffered, TimeUtils::TimeStyle::MMSS, "in ");
    EXPECT_EQ(label.Text(), test.shown);
    EXPECT_EQ(buffered.Text(), test.shown);
    EXPECT_EQ(last, test.last);
    EXPECT_EQ(lastBuffered, test.last);
  }
  // Starting over with -1 makes it write again, though the time left is still zero.
  last = -1;
  UIComponentUtils::UpdateShowRemainTime(end, last, &label, TimeUtils::TimeStyle::MMSS, "", "({0})");
  EXPECT_EQ(label.Text(), "(00:00)");
}

TEST_F(TestScreen, WidgetsOpenWithTheTutorial) {
  Vector2Int reached(0);
  UIComponentUtils::SetGuideProgress([&] { return reached; });
  // True means open here, whatever the method's name says. Progress has to go beyond a condition's
  // last two numbers: (3, 3) is not enough for 2 and 3, (3, 4) is. No row gets beyond 99, yet the
  // last one opens, so that condition doesn't hold the widget back.
  const std::vector<UIComponentUtils::Condition> conditions = {{1, 99, 99}, {9, 2, 3}};
  for (auto [progress, isOpen] : {std::pair(Vector2Int(2, 9), false), {{3, 3}, false}, {{3, 4}, true}}) {
    // The function given above holds `reached` by reference and so sees each new value.
    reached = progress;
    EXPECT_EQ(UIComponentUtils::IsWidgetLocked(conditions), isOpen);
  }
  EXPECT_TRUE(UIComponentUtils::IsWidgetLocked({}));
}

TEST_F(TestScreen, RowsOfTextsFillTheirParts) {
  auto& row = Add<UIKevValueSpriteTextComponent>("Row");
  Label& key = Add<Label>("Key");
  row.keyLabel = &key;
  row.icon = &Add<SpriteWidget>("Icon");
  // Only the key's label and the icon were given, so the row has to manage without a label for the
  // third text.
  row.UpdateShowSpriteText("sword", "Attack", "12");
  EXPECT_EQ(key.Text(), "Attack");
  EXPECT_EQ(row.icon->SpriteName(), "sword");

  // Backgrounds take a new text's size without waiting for the layout.
  key.SetOverflowMethod(Label::Overflow::ResizeFreely);
  auto& texts = Add<UpdateAnchorsWhenTextChange>("Texts");
  texts.label = &key;
  for (const char* name : {"Shown", "Hidden"}) {
    Widget& back = Add<Widget>(name);
    back.SetAnchor(&key.object, -10, -10, 10, 10);
    texts.bgs.emplace_back(&back);
  }
  Frame();
  // Both backgrounds have the same anchors, so this width stands for the hidden one as well.
  int32_t before = texts.bgs[0]->Width();
  texts.bgs[1]->object.SetActive(false);
  texts.SetText("Attack and defence");
  // The anchors reach 10 beyond the label on either side. Only the active background follows the
  // new text at once.
  EXPECT_EQ(texts.bgs[0]->Width(), key.Width() + 20);
  EXPECT_EQ(texts.bgs[1]->Width(), before);
}

}  // namespace HotFix_Project
