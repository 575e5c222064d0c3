/*
 * Moves a scroll view over one plain piece of content, whose height the tests choose, and checks
 * where the view comes to rest. The view is 500 high and the content starts at its top, so 1000 of
 * content leave a way of 500.
 */
#include "ListScreen.h"
#include "engine/kit/UIWrapContent.h"

namespace HotFix_Project {

class ScrollViewTest : public ListScreen {
 protected:
  ScrollViewTest() { SetHeight(1000); }
  // Of the content, which begins at the view's top.
  void SetHeight(int32_t height) {
    content.SetRawPivot(Pivot::TopLeft);
    content.object.SetLocalPosition({-200, 250, 0});
    content.SetSize(400, height);
    // The view has to measure its content anew after the size has changed.
    view.InvalidateBounds();
  }
  float Place() const { return panel.object.LocalPosition().y; }

  Widget& content = Add<Widget>("Content", view.object);
};

TEST_F(ScrollViewTest, TellsHowFarItIsPulledBeyondItsEndAndSpringsBack) {
  MakeTouchable(content);
  int32_t first = 0, steps = 0, finished = 0;
  float farthest = 0;
  view.onSpringOverFirst.Add([&](Vector3) { first++; });
  view.onSpringOver.Add([&](Vector3 way) {
    steps++;
    farthest = way.y;
  });
  view.onSpringFinish.Add([&] { finished++; });
  for (float threshold : {100.0f, 0.0f}) {
    view.threshold = threshold;
    first = steps = finished = 0;
    Press({0, 200});
    Frame();
    // Pulls down by 400 in steps of 50, away from the top where the content already begins, and so
    // beyond its end and past a threshold of 100.
    for (int32_t y = 150; y > -250; y -= 50) Move({0, y});
    const float pulled = Place();
    EXPECT_LT(pulled, -100);
    Input().Release();
    Frame(100);
    // A threshold of 0 turns the telling off, while the spring back still happens and finishes
    // once.
    EXPECT_EQ(first, threshold > 0 ? 1 : 0);
    EXPECT_EQ(steps > 1, threshold > 0);
    if (threshold > 0) {
      EXPECT_NEAR(farthest, -pulled, 1);
    }
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Place(), 0);
  }
}

TEST_F(ScrollViewTest, KnowsWhereItIs) {
  view.forceUpdateScrollValue = true;
  // The moves add up over a way of 500: 125 is 0.25, 375 is 0.75, 875 stops at 1 and the last goes
  // back to 0.
  for (auto [way, value] : {std::pair{125.0f, 0.25f}, {250.0f, 0.75f}, {500.0f, 1.0f}, {-2000.0f, 0.0f}}) {
    view.MoveRelative({0, way, 0});
    EXPECT_NEAR(view.scrollValue, value, 0.001);
  }
}

TEST_F(ScrollViewTest, ShortContentRestsWhereItIsAnchored) {
  SetHeight(200);
  view.MoveRelative({0, -30, 0});
  // The content is 200 high and was moved down by 30. Up to the top is 30; its lower edge is at
  // 20, so down to -250 is -270.
  for (auto [anchor, way] : {std::pair{ScrollView::SpringAnchor::None, 0.0f},
                             {ScrollView::SpringAnchor::Top, 30.0f},
                             {ScrollView::SpringAnchor::Bottom, -270.0f}}) {
    view.springAnchor = anchor;
    EXPECT_EQ(view.CalculateConstrainOffset().y, way);
  }
  auto& toTop = view.object.Add<SpringScrollViewToTop>();
  toTop.targetPosition = {0, 0, 0};
  Frame();
  view.onDragFinished();
  Frame(100);
  EXPECT_EQ(Place(), 0);
}

TEST_F(ScrollViewTest, LetsListsFillThemselvesBeforeItMeasuresThem) {
  view.MoveRelative({0, 600, 0});
  view.beforeRestrictWithinBounds.Add([&] { SetHeight(2000); });
  // At 1000 high the content would end at 500 and the view would be pulled back from 600. The
  // handler makes it 2000 first, so nothing needs correcting.
  EXPECT_FALSE(view.RestrictWithinBounds(true));
  EXPECT_EQ(Place(), 600);
}

}  // namespace HotFix_Project
