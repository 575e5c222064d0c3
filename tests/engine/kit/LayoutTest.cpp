/*
 * Checks where widgets end up on the screen, in what order they are drawn and touched, and how
 * much work a frame does for them. Most tests change widgets or panels, run a frame and then read
 * the corners, the draw items or the work counters. Some checks leave out the frame on purpose,
 * where a change has to count at once. Expected places are in units from the middle of the screen.
 */
#include "KitScreen.h"
#include "engine/draw/Camera.h"

namespace Engine {

class LayoutTest : public KitScreen {
 protected:
  // Left, bottom, right, top from the middle of the screen.
  Vector4 PlaceOf(const UIRect& rect) const {
    Corners corners = rect.WorldCorners();
    return {Vector2(root.object.PointToLocal(corners[0])), Vector2(root.object.PointToLocal(corners[2]))};
  }
  // The limit holds for all four numbers together, as the length of their difference.
  static void ExpectPlace(Vector4 actual, Vector4 expected) {
    EXPECT_LT(glm::length(actual - expected), 0.01f)
        << actual.x << " " << actual.y << " " << actual.z << " " << actual.w;
  }
};

TEST_F(LayoutTest, TheDesignFitsEveryScreen) {
  Widget& whole = Add<Widget>("Whole");
  whole.SetAnchor(&panel.object);
  // The height is 1080 units as long as the width then comes to at least 1440: 1024 by 768 gives
  // 1080 * 1024 / 768 = 1440. A square screen would get only 1080, so it is scaled to 1440 both
  // ways.
  struct {
    int32_t width, height;
    Vector2 units;
  } screens[] = {{1920, 1080, {1920, 1080}},
                 {2560, 1080, {2560, 1080}},
                 {1024, 768, {1440, 1080}},
                 {640, 640, {1440, 1440}},  // narrower than the design allows: smaller, not cut off
                 {960, 540, {1920, 1080}}};
  for (auto& screen : screens) {
    SetScreen(screen.width, screen.height);
    Frame();
    ExpectPlace(PlaceOf(whole), Vector4(-screen.units / 2.0f, screen.units / 2.0f));
    Vector2 corner = root.GetCamera()->WorldToScreen(whole.WorldCorners()[2]);
    EXPECT_NEAR(corner.x, screen.width, 0.5);
    EXPECT_NEAR(corner.y, screen.height, 0.5);
  }
}

TEST_F(LayoutTest, RectsFollowWhatTheyAreAnchoredToInOneFrame) {
  // Made before what they follow, and in a chain.
  Widget& last = AddBox("Last", {0, 0}, 10, 10);
  Widget& middle = AddBox("Middle", {0, 0}, 50, 30);
  Widget& first = AddBox("First", {100, 0}, 200, 100);
  // The left side keeps 10 from the right edge of First, which is 200 + 100 = 300 after the move.
  // Middle therefore spans 310 to 360 and keeps its height.
  middle.leftAnchor = {&first.object, 1, 10};  // its size stays
  last.SetAnchor(&middle.object, 5, 5, -5, -5);
  first.object.SetLocalPosition({200, 40, 0});
  Frame();
  ExpectPlace(PlaceOf(middle), {310, -15, 360, 15});
  ExpectPlace(PlaceOf(last), {315, -10, 355, 10});
  // From here on a frame leaves Last where it is, although Middle moves on by 50. Only the call of
  // UpdateAnchors below brings it along.
  last.updateAnchors = UIRect::AnchorUpdate::WhenEnabled;
  first.SetWidth(300);
  Frame();
  ExpectPlace(PlaceOf(middle), {360, -15, 410, 15});
  ExpectPlace(PlaceOf(last), {315, -10, 355, 10});
  last.UpdateAnchors();
  ExpectPlace(PlaceOf(last), {365, -10, 405, 10});
}

TEST_F(LayoutTest, SizesKeepWhatTheyMust) {
  Widget& widget = AddBox("Box", {0, 0}, 200, 100);
  // SetPivot leaves the rectangle in place and moves the object to its corner, so the right edge
  // stays when the width grows.
  widget.SetPivot(Pivot::TopRight);
  ExpectPlace(PlaceOf(widget), {-100, -50, 100, 50});
  widget.SetWidth(300);
  ExpectPlace(PlaceOf(widget), {-200, -50, 100, 50});
  // SetRawPivot does the opposite: the object stays at 100,50 and the rectangle moves, now
  // starting there.
  widget.SetRawPivot(Pivot::BottomLeft);
  ExpectPlace(PlaceOf(widget), {100, 50, 400, 150});
  // The ratio is taken from 300 by 100. A width of 150 gives a height of 50, and setting another
  // height has no effect.
  widget.SetKeepAspectRatio(Widget::AspectRatio::BasedOnWidth);
  widget.SetWidth(150);
  widget.SetHeight(500);
  EXPECT_EQ(widget.Height(), 50);
  widget.SetKeepAspectRatio(Widget::AspectRatio::Free);
  // Sizes don't go below 2.
  widget.SetSize(-5, 0);
  EXPECT_EQ(Vector2Int(widget.Width(), widget.Height()), Vector2Int(2, 2));
}

TEST_F(LayoutTest, AlphaPassesDownAndTintsStay) {
  Widget& above = AddBox("Above", {0, 0}, 10, 10);
  TextureWidget& below = AddPicture("Below", {0, 0}, 10, 10, &above.object);
  below.SetColor({1, 0, 0, 0.5f});
  above.SetAlpha(0.5f);
  panel.SetAlpha(0.5f);
  Frame();
  // Three halves multiply: 0.5 of its own, 0.5 from Above and 0.5 from the panel.
  EXPECT_FLOAT_EQ(below.FinalAlpha(), 0.125f);
  const std::vector<DrawItem>& items = CollectDrawItems();
  ASSERT_EQ(items.size(), 1u);
  // Alpha may be split between the vertices and the tint, so only their product is compared.
  EXPECT_FLOAT_EQ(items[0].mesh->vertices[0].color.a * items[0].tint.a, 0.125f);
  panel.SetAlpha(0);
  Frame();
  EXPECT_TRUE(CollectDrawItems().empty());
}

TEST_F(LayoutTest, WidgetsCoverEachOtherByDepthAndPanelsByTheirs) {
  Texture& other = Texture::Create("Other", Image(2, 2));
  // The first and last would share a draw call, but for the one between them.
  AddPicture("Low", {0, 0}, 100, 100);
  AddPicture("Between", {50, 0}, 100, 100).SetTexture(&other);
  TextureWidget& high = AddPicture("High", {100, 0}, 100, 100);
  DrawPanel& front = Add<DrawPanel>("Front", &root.object);
  front.SetDepth(-1);
  AddPicture("Back", {0, 0}, 10, 10, &front.object);
  Frame();
  // Low and High have the same texture, but Between overlaps both and has to be drawn after one
  // and before the other.
  EXPECT_EQ(panel.DrawCallCount(), 3);
  EXPECT_LT(front.RenderQueue(), panel.RenderQueue());
  // A place between two panels stays free for what stands on one of them.
  EXPECT_GT(panel.RenderQueue(), front.RenderQueue() + front.DrawCallCount());
  // Away from Between, High may be drawn together with Low, whatever lies between them in order.
  high.object.SetLocalPosition({400, 0, 0});
  Frame();
  EXPECT_EQ(panel.DrawCallCount(), 2);
  high.object.SetLocalPosition({100, 0, 0});
  // High overlaps Between again, but is now drawn below it, next to Low, so two draw calls are
  // enough.
  high.SetDepth(-1);
  Frame();
  EXPECT_EQ(panel.DrawCallCount(), 2);
  int32_t told = 0;
  panel.QueueChanged.Add([&](DrawPanel&) { told++; });
  front.SetDepth(5);
  Frame();
  EXPECT_EQ(told, 1);
  EXPECT_GT(front.RenderQueue(), panel.RenderQueue());
}

TEST_F(LayoutTest, WidgetsFindThePanelAboveThemWhereverTheyGo) {
  DrawPanel& inner = Add<DrawPanel>("Inner");
  Object& group = Object::Create("Group", &panel.object);
  TextureWidget& widget = AddPicture("Widget", {0, 0}, 10, 10, &group);
  // Checks both sides: the widget names the panel, and the panel draws it, once in all.
  auto expectShownBy = [&](const DrawPanel& wanted) {
    Frame();
    EXPECT_EQ(CollectDrawItems().size(), 1u);
    EXPECT_EQ(wanted.DrawCallCount(), 1);
    EXPECT_EQ(widget.Panel(), &wanted);
  };
  expectShownBy(panel);
  group.SetParent(&inner.object);
  expectShownBy(inner);
  group.SetActive(false);
  group.SetParent(&panel.object);
  Frame();
  group.SetActive(true);  // and goes on to another panel in the same moment
  group.SetParent(&inner.object);
  expectShownBy(inner);
  inner.SetEnabled(false);  // hides what it shows
  Frame();
  EXPECT_TRUE(CollectDrawItems().empty());
  inner.SetEnabled(true);
  expectShownBy(inner);
  // Only the panel component is destroyed. Its object and the group below stay, so the widget has
  // to find the next panel above.
  Destroy(&inner);
  Frame();
  expectShownBy(panel);
  DestroyNow(&widget.object);
  Frame();
  EXPECT_EQ(panel.DrawCallCount(), 0);
  // Without any panel it gets one.
  Object& lonely = Object::Create("Lonely", &UIRoot::Create().object);
  EXPECT_NE(AddPicture("Widget", {0, 0}, 10, 10, &lonely).CreatePanel(), nullptr);
}

TEST_F(LayoutTest, AnUnchangedScreenBuildsNothing) {
  std::vector<TextureWidget*> widgets;
  for (int i = 0; i < 20; i++) widgets.push_back(&AddPicture("Widget", {i * 20, 0}, 10, 10));
  // The first frames build everything; after them the counters start from a screen at rest.
  Frame(2);
  // A reference, so each check reads the counts of the frame just run.
  const LayoutWork& work = TheLayout().work;
  auto expect = [&](int32_t filled, int32_t moved, int32_t built) {
    Frame();
    EXPECT_EQ(work.widgetsFilled, filled);
    EXPECT_EQ(work.widgetsMoved, moved);
    EXPECT_EQ(work.drawCallsBuilt, built);
    EXPECT_EQ(work.panelsCollected, 0);
  };
  expect(0, 0, 0);
  widgets[3]->SetColor({1, 0, 0, 1});
  expect(1, 0, 0);
  // Setting the colour it already has is no change and costs nothing.
  widgets[3]->SetColor({1, 0, 0, 1});
  expect(0, 0, 0);
  // A moved widget updates its own part of the draw call, which isn't built again.
  widgets[4]->object.SetLocalPosition({0, 50, 0});
  expect(0, 1, 0);
  panel.object.SetLocalPosition({0, 50, 0});  // carries all of them for free
  expect(0, 0, 0);
}

TEST_F(LayoutTest, ATouchGoesToWhatLiesOnTopAndCanBeSeen) {
  Widget& low = AddBox("Low", {0, 0}, 200, 200);
  Widget& high = AddBox("High", {50, 0}, 200, 200);
  DrawPanel& clipped = Add<DrawPanel>("Clipped", &root.object);
  clipped.SetClipping(DrawPanel::Clipping::Hard);
  // The region is a centre and a size, so Front, though 400 wide, can be touched only from -50 to
  // 50 and from -10 to 10.
  clipped.SetBaseClipRegion({0, 0, 100, 20});
  clipped.SetDepth(1);
  Widget& front = AddBox("Front", {0, 0}, 400, 400, &clipped.object);
  for (Widget* widget : {&low, &high, &front}) MakeTouchable(*widget);
  Frame();
  auto at = [&](Vector2 place) { return PickAt(ToScreen(place)).object.Get(); };
  EXPECT_EQ(at({0, 0}), &front.object);
  // Above the clip Front is out of reach, and High wins over Low at the same depth. At -80 only
  // Low is left, as High begins at -50.
  EXPECT_EQ(at({0, 50}), &high.object);
  EXPECT_EQ(at({-80, 50}), &low.object);
  low.SetDepth(1);
  Frame();
  EXPECT_EQ(at({0, 50}), &low.object);
  // No frame runs from here on: a touch has to see the moved clip, the alpha and the new width at
  // once.
  clipped.SetClipOffset({0, 50});
  EXPECT_EQ(at({0, 0}), &low.object);
  EXPECT_EQ(at({0, 50}), &front.object);
  clipped.SetAlpha(0);
  EXPECT_EQ(at({0, 50}), &low.object);
  // Centred on 50, it now reaches from -200 to 300, so 280 lies inside it and beyond Low.
  high.SetWidth(500);  // the collider keeps to its widget
  EXPECT_EQ(at({280, 90}), &high.object);
  high.object.Get<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(at({280, 90}), nullptr);
}

TEST_F(LayoutTest, ClipsOfAllPanelsAboveApply) {
  panel.SetClipping(DrawPanel::Clipping::Soft);
  panel.SetBaseClipRegion({10, 0, 300, 200});
  panel.SetClipSoftness({5, 5});
  DrawPanel& inner = Add<DrawPanel>("Inner");
  inner.SetClipping(DrawPanel::Clipping::Hard);
  inner.SetBaseClipRegion({0, 0, 50, 50});
  int32_t moves = 0;
  inner.ClipMoved.Add([&](DrawPanel&) { moves++; });
  inner.SetClipOffset({7, 0});
  EXPECT_EQ(moves, 1);
  AddPicture("Widget", {0, 0}, 10, 10, &inner.object);
  Frame();
  const std::vector<DrawItem>& items = CollectDrawItems();
  ASSERT_EQ(items.size(), 1u);
  // The clips go from the inside out, first that of the inner panel and then that of the one
  // above.
  ASSERT_EQ(items[0].clips.size(), 2u);
  EXPECT_EQ(items[0].clips[0].center, Vector2(7, 0));
  EXPECT_EQ(items[0].clips[0].softness, Vector2(0));
  EXPECT_EQ(items[0].clips[1].size, Vector2(300, 200));
  EXPECT_EQ(items[0].clips[1].softness, Vector2(5));
  // What fits inside the soft edge comes in; what is larger covers the area.
  EXPECT_EQ(panel.CalculateConstrainOffset({200, 0}, {220, 20}), Vector2(-65, 0));
  EXPECT_EQ(ConstrainRect({0, 0}, {10, 10}, {5, 5}, {15, 15}), Vector2(5, 5));
  // 100 wide doesn't fit into 20, so it only moves until it covers -5 to 15: by -5, to span -5 to
  // 95.
  EXPECT_EQ(ConstrainRect({0, 0}, {100, 10}, {-5, 0}, {15, 10}), Vector2(-5, 0));
}

TEST_F(LayoutTest, BoundsLeaveOutWhatIsHidden) {
  Widget& group = AddBox("Group", {100, 0}, 20, 20);
  group.object.SetLocalScale(2);
  AddBox("Seen", {50, 0}, 10, 10, &group.object);
  AddBox("Hidden", {0, 100}, 10, 10, &group.object).object.SetActive(false);
  // The scale of 2 applies to the group and its children: Seen lies at 100 + 2 * 50 = 200 and
  // reaches to 210. Hidden reaches just as far up, but counts only when asked for.
  Bounds seen = WidgetBounds(panel.object, group.object),
         all = WidgetBounds(panel.object, group.object, true);
  EXPECT_EQ(Vector2(seen.Minimum()), Vector2(80, -20));
  EXPECT_EQ(Vector2(seen.Maximum()), Vector2(210, 20));
  EXPECT_EQ(all.Maximum().y, 210);
}

}  // namespace Engine
