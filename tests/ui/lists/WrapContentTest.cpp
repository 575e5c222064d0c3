/*
 * Scrolls a list in which eight objects stand in for many items, and compares what lies in the
 * view with the expected item numbers. Make builds the list, its callback notes in shown which
 * item an object stands for, and Seen turns these notes and the objects' places into a text such
 * as "0 1 2 3 4 ". ExpectWhole also checks the length and place of the content. The tests run once
 * to the right and once down; step hides the difference, so expectations count from 0 along the
 * way of scrolling.
 */
#include "ListScreen.h"
#include "engine/kit/Layout.h"
#include "ui/lists/UIFlexibleWrapContent.h"

namespace HotFix_Project {

// Eight items of 100 units each in a square view of 500. They stand for 30 that run down, or to the right.
class WrapContentTest : public ListScreen, public testing::WithParamInterface<ScrollView::Movement> {
 protected:
  template <class Wrap>
  Wrap& Make() {
    // The view reaches from -250 to 250, and the items' parent sits at its upper left corner. With
    // the pivot at the top left, an item's position is where it begins.
    panel.SetBaseClipRegion({0, 0, 500, 500});
    view.movement = GetParam();
    Object& object = Object::Create("Items", &view.object);
    object.SetLocalPosition({-250, 250, 0});
    for (int32_t i = 0; i < 8; i++) {
      Widget& item = Add<Widget>(("Item" + std::to_string(i)).c_str(), object);
      item.SetRawPivot(Pivot::TopLeft);
    }
    Wrap& wrap = object.Add<Wrap>();
    // An object that is used again overwrites its old entry, so shown holds one item per object.
    // Multiplying by step turns index -4 of a downward list into item 4.
    wrap.onInitializeItem = [this](Object& item, int32_t, int32_t index) { shown[&item] = index * step; };
    SetCount(wrap, 30);
    view.usingWrapContent = true;
    view.wrapContent = &wrap;
    return wrap;
  }
  // Downward lists count below zero: 30 items are -29 to 0 there, and 0 to 29 to the right.
  void SetCount(UIWrapContent& wrap, int32_t count) {
    wrap.minIndex = step < 0 ? 1 - count : 0;
    wrap.maxIndex = step < 0 ? 0 : count - 1;
  }
  // A positive way leads to later items in both directions.
  void Scroll(float way) { view.MoveRelative(step < 0 ? Vector3(0, way, 0) : Vector3(-way, 0, 0)); }
  // The items in view, and a word where one is missing or stands in the wrong place.
  std::string Seen() const {
    std::vector<std::pair<float, int32_t>> items;
    for (const auto& [item, index] : shown) {
      Vector4 place = SpaceToSpace(*item, &root.object)[3];
      items.emplace_back(step < 0 ? 250 - place.y : place.x + 250, index);
    }
    std::ranges::sort(items);
    std::string seen;
    // Starting where the first item begins keeps that one from counting as a gap. After it, an
    // overlap is told as a gap too.
    float end = items[0].first;
    for (auto [begin, index] : items) {
      if (std::fabs(begin - end) > 0.1f) seen += "gap ";
      end = begin + size(index);
      if (end > 0 && begin < 500) seen += std::to_string(index) + " ";
    }
    return seen + (items[0].first > 0.1f || end < 499.9f ? "and nothing" : "");
  }
  void ExpectWhole(const char* when, float length) {
    // Digits and spaces have neither g nor n, so one of these letters means "gap" or "nothing".
    std::string seen = Seen();
    EXPECT_EQ(seen.find_first_of("gn"), std::string::npos) << when << ": " << seen;
    // Whichever item is the measure, the content is as long as all of it.
    view.CalculateVirtualBound();
    const int32_t axis = step < 0 ? 1 : 0;
    EXPECT_NEAR(view.initBounds.extents[axis] * 2, length, 0.01) << when;
    EXPECT_NEAR(view.initBounds.center[axis], step < 0 ? 250 - length / 2 : length / 2 - 250, 0.01) << when;
  }

  const int32_t step = GetParam() == ScrollView::Movement::Vertical ? -1 : 1;
  std::map<Object*, int32_t> shown;
  std::function<int32_t(int32_t)> size = [](int32_t) { return 100; };
};

INSTANTIATE_TEST_SUITE_P(Ways, WrapContentTest,
                         testing::Values(ScrollView::Movement::Horizontal, ScrollView::Movement::Vertical),
                         [](const auto& info) {
                           return info.param == ScrollView::Movement::Vertical ? "Down" : "Right";
                         });

TEST_P(WrapContentTest, AFewItemsStandInForMany) {
  auto& wrap = Make<UIWrapContent>();
  wrap.ReloadData();
  EXPECT_EQ(Seen(), "0 1 2 3 4 ");
  // The first two ways add up to 2500, which is the content's 3000 less the view's 500. The other
  // two lead back to 0.
  for (float way : {1350.0f, 1150.0f, -700.0f, -1800.0f}) {
    for (int32_t i = 0; i < 50; i++) Scroll(way / 50);
    ExpectWhole("scrolling", 3000);
  }
  wrap.Scroll(1);
  EXPECT_EQ(Seen(), "25 26 27 28 29 ");
  view.RestrictWithinBounds(true);
  EXPECT_EQ(Seen(), "25 26 27 28 29 ");
  // Half of 2500 is 1250, so items 12 and 17 are both half in view.
  wrap.Scroll(0.5f);
  EXPECT_EQ(Seen(), "12 13 14 15 16 17 ");
  // As a scroll bar does it.
  for (float place : {0.0f, 1.0f, 0.3f}) {
    view.SetDragAmount(place, place);
    ExpectWhole("leaping", 3000);
  }
  wrap.minIndex = wrap.maxIndex = 0;
  wrap.ReloadData();
  // The reload went back to item 0, and 50 steps of -50 lead to -2500, where item -25 begins.
  for (int32_t i = 0; i < 50; i++) Scroll(-50);
  EXPECT_EQ(Seen(), "-25 -24 -23 -22 -21 ") << "without end";
  view.restrictWithinPanel = false;
  wrap.ReloadData();
  EXPECT_EQ(Seen(), "-25 -24 -23 -22 -21 ") << "the view stays where it is";
}

TEST_P(WrapContentTest, ItemsMayDifferInSize) {
  auto& wrap = Make<UIFlexibleWrapContent>();
  // RealItemSize takes the signed index, but UpdateDeltaSize below takes the number counted from 0
  // in both directions.
  size = [&](int32_t index) { return wrap.RealItemSize(index * step); };
  const std::pair<int32_t, int32_t> added[] = {{0, 50}, {2, 120}, {3, 7}, {10, 100}, {16, 160}, {28, 280}};
  for (auto [index, more] : added) wrap.UpdateDeltaSize(index, more);
  // The second call replaces the first instead of adding to it, so item 5 has no part in length.
  wrap.UpdateDeltaSize(5, 1000);
  wrap.UpdateDeltaSize(5, 0);
  wrap.ReloadData();
  constexpr float length = 3000 + 50 + 120 + 7 + 100 + 160 + 280;
  EXPECT_EQ(Seen(), "0 1 2 3 ");
  // 100 steps of 32 make 3200, just short of the 3217 that can be scrolled.
  for (float way : {32.0f, -32.0f})
    for (int32_t i = 0; i < 100 && !HasFailure(); i++) {
      Scroll(way);
      ExpectWhole("scrolling", length);
    }
  EXPECT_EQ(Seen(), "0 1 2 3 ");
  for (float place : {0.0f, 0.3f, 0.9f, 1.0f, 0.5f}) {
    wrap.Scroll(place);
    ExpectWhole("leaping", length);
    view.SetDragAmount(1 - place, 1 - place);
    ExpectWhole("leaping by the scroll bar", length);
  }
  wrap.ReloadDataAndScrollEnd();
  ExpectWhole("at the end", length);
  // Items 28 and 29 take 380 + 100 units, which leaves 20 for item 27.
  EXPECT_EQ(Seen(), "27 28 29 ");
  // More is said, then a lot.
  SetCount(wrap, 31);
  wrap.ScrollEnd();
  EXPECT_EQ(Seen(), "28 29 30 ");
  SetCount(wrap, 81);
  wrap.ScrollEnd();
  EXPECT_EQ(Seen(), "76 77 78 79 80 ");
  // What is shown changes, and the view is where it has to be already.
  wrap.UpdateDeltaSize(78, 150);
  wrap.RefreshCurrentItem(true);
  ExpectWhole("with a larger item", length + 51 * 100 + 150);
  wrap.ForgetDeltaSizes();
  // The latest are dropped, until the others don't fill the view any more.
  for (auto [count, seen] : {std::pair(21, "16 17 18 19 20 "), {6, "1 2 3 4 5 "}, {3, "0 1 2 and nothing"}}) {
    SetCount(wrap, count);
    wrap.ScrollEnd();
    EXPECT_EQ(Seen(), seen) << count;
  }
  SetCount(wrap, 13);
  for (const char* when : {"fewer", "as many"}) {
    wrap.ResetChildPositions();
    wrap.ScrollEnd();
    EXPECT_EQ(Seen(), "8 9 10 11 12 ") << when;
  }
}

}  // namespace HotFix_Project
