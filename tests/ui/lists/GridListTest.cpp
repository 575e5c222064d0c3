/*
 * Tests a list whose grid of equal cells has rows only for the cells that the view touches. The
 * first tests check the arithmetic of the cells alone, from index to cell and place and from a
 * part of the grid to a range. The others drive a list by scrolling, touches and new data, then
 * read its rows through Seen and its events through Story, which hands out what was told since its
 * last call. New data need a frame before they show.
 */
#include "ListScreen.h"
#include "engine/kit/Layout.h"
#include "ui/lists/UIReuseGridListComponent.h"

namespace HotFix_Project {

TEST(GridCells, LieWhereTheirDataSays) {
  using enum GridCells::Arrangement;
  const struct {
    GridCells cells;
    Vector2 extent, place;  // of the last datum
  } cases[] = {
      {{Horizontal, 4, 25}, {4, 7}, {0, -1200}},
      {{Vertical, 4, 25}, {7, 4}, {1200, 0}},
      {{Horizontal, INT32_MAX, 7}, {7, 1}, {1200, 0}},
      {{Vertical, INT32_MAX, 7}, {1, 7}, {0, -1200}},
      {{Horizontal, 3, 0}, {0, 0}, {}},
      {{Horizontal, 1, 3'000'000'000}, {1, 3e9}, {0, -200 * (3e9 - 1)}},
  };
  for (const auto& one : cases) {
    GridCells::Cell extent = one.cells.Extent();
    EXPECT_EQ(Vector2(extent.column, extent.row), one.extent);
    if (one.cells.count == 0) continue;
    const int64_t last = one.cells.count - 1;
    EXPECT_EQ(one.cells.Place(last), one.place);
    EXPECT_EQ(one.cells.IndexOf(one.cells.CellOf(last)), last);
  }
}

TEST(GridCells, AreTouchedByAPartOfTheGrid) {
  const GridCells cells{GridCells::Arrangement::Horizontal, 4, 25, {200, 100}};
  const struct {
    const char* name;
    // Rows count from the top but the part from the bottom: 500 to 700 here is 0 to 200 from the
    // top, which covers rows 0 and 1 and touches 2 at its edge.
    Rect part;  // from the left bottom corner of 800 by 700
    GridCells::Range range;
  } cases[] = {
      {"a cell at its edge counts", {0, 500, 200, 200}, {{0, 0}, {1, 2}}},
      {"within one cell", {250, 610, 50, 50}, {{1, 0}, {1, 0}}},
      {"all", {0, 0, 800, 700}, {{0, 0}, {3, 6}}},
      {"nothing", {0, 0, 0, 0}, {}},
  };
  for (const auto& one : cases) EXPECT_EQ(cells.Touched(one.part, {800, 700}), one.range) << one.name;
  // Cells without height give the empty range instead of a division by zero.
  EXPECT_EQ((GridCells{{}, 4, 25, {200, 0}}.Touched({0, 0, 800, 700}, {800, 700})), GridCells::Range());
}

class GridListTest : public ListScreen {
 protected:
  GridListTest() {
    list.columnLimit = 1;
    list.cellWidth = 400;
    list.cellHeight = 100;
  }
  std::string Seen() const { return ListScreen::Seen(list.ShowItemList()); }
  // Scrolls by so many units.
  void Scroll(float way) {
    view.MoveRelative({0, way, 0});
    Frame();
  }

  UIReuseGridListComponent& list = MakeList<UIReuseGridListComponent>(400, 100);
};

TEST_F(GridListTest, HasRowsForWhatIsInViewOnly) {
  list.SetDataList(Numbers(0, 99'999));
  Frame();
  EXPECT_EQ(Seen(), "0 1 2 3 4 5") << "a cell at the edge counts";
  EXPECT_EQ(list.object.Get<Widget>()->Height(), 10'000'000);
  // 30 * 130 = 3900, so row 39 is the first in view. There are still six children, because rows
  // are reused.
  for (int32_t i = 0; i < 30; i++) Scroll(130);
  EXPECT_EQ(Seen(), "39 40 41 42 43 44");
  EXPECT_EQ(list.object.ChildCount(), 6);
  EXPECT_EQ(list.GetShowItemData(38), nullptr);

  view.SetDragAmount(0, 1);
  Frame(2);
  EXPECT_EQ(Seen(), "99995 99996 99997 99998 99999");
  // Far down, a row is still where it should be to a fraction of a unit.
  Scroll(-0.25f);
  // Near 10,000,000 a float moves in steps of 1, so the quarter would be lost if the place were
  // worked out there in floats. The last row's top is -250 + 100 - 0.25 = -150.25.
  const Object& row = *list.GetShowItemData(99'999)->Obj();
  EXPECT_NEAR(SpaceToSpace(row, &root.object)[3].y, -150.25, 0.01);
}

TEST_F(GridListTest, FillsColumnsAndLinesWithAnEnd) {
  list.columnLimit = 2;
  list.cellWidth = 200;
  list.arrangement = GridCells::Arrangement::Vertical;
  list.pivot = Pivot::Center;
  list.object.SetLocalPosition({0, 0, 0});
  list.SetDataList(Numbers(0, 2));
  Frame();
  // 0 2
  // 1
  auto place = [&](int32_t index) { return Vector2(list.GetShowItemData(index)->Obj()->LocalPosition()); };
  // Two columns and two lines of 200 by 100 are centred on the origin, so the left top corner is
  // at -200, 100.
  EXPECT_EQ(place(0), Vector2(-200, 100));
  EXPECT_EQ(place(1), Vector2(-200, 0));
  EXPECT_EQ(place(2), Vector2(0, 100));
}

TEST_F(GridListTest, KeepsTheSelectionWhenRowsAndDataChange) {
  ItemDataList data = Numbers(0, 99);
  list.SetDataList(data);
  Frame();
  EXPECT_EQ(Story(), "done ");
  Tap({0, 120});
  EXPECT_EQ(Story(), "->1 ");
  Scroll(1000);
  Scroll(-1000);
  EXPECT_EQ(Seen(), "0 1* 2 3 4 5") << "its row has come back from elsewhere";

  // The selection keeps its index, not its datum: index 1 is now 201, and that is told before
  // "done".
  list.SetDataList(Numbers(200, 209));
  Frame();
  EXPECT_EQ(Seen(), "200 201* 202 203 204 205");
  EXPECT_EQ(Story(), "->201 done ");
  list.SetDataList(Numbers(0, 0));
  Frame();
  EXPECT_EQ(Seen(), "0");
  list.SetDataList(nullptr);
  Frame();
  EXPECT_EQ(Seen(), "");
  EXPECT_LE(list.object.Get<Widget>()->Height(), 2);
  EXPECT_EQ(Story(), "done done ");
}

TEST_F(GridListTest, FewerDataBringTheViewBack) {
  list.SetDataList(Numbers(0, 99));
  Frame();
  view.SetDragAmount(0, 1);
  Frame();
  // The rows are now 1000 high and 500 of that is in view, so row 5 is the furthest the view can
  // begin.
  list.SetDataList(Numbers(0, 9));
  Frame();
  EXPECT_EQ(Seen(), "5 6 7 8 9");
}

TEST_F(GridListTest, FollowsAFingerWhileItsRowsAndDataChange) {
  list.SetDataList(Numbers(0, 99));
  Frame();
  Press({0, -200});
  Frame();
  // The row under the finger leaves at the top and serves others; meanwhile new data arrive, then fewer.
  for (int32_t y = -150; y <= 200; y += 50) {
    Move({0, y});
    // New data of the same length don't break the drag: going from -200 to 200 still moves the
    // panel by 400, and index 4 is first.
    if (y == 0) list.SetDataList(Numbers(100, 199));
  }
  EXPECT_NEAR(panel.object.LocalPosition().y, 400, 1);
  EXPECT_EQ(Seen(), "104 105 106 107 108 109");
  // Empty and then full again under the same finger: the next move of 10 must go on from 400.
  list.SetDataList(nullptr);
  Frame();
  list.SetDataList(Numbers(0, 99));
  Frame();
  Move({0, 210});
  EXPECT_NEAR(panel.object.LocalPosition().y, 410, 1);
  Input().Release();
  Frame(2);
  EXPECT_FALSE(view.IsDragging());
  EXPECT_EQ(Story(), "done done done done ") << "a drag selects nothing";

  // What has come to fit can't be dragged back.
  view.disableDragIfFits = true;
  view.ResetPosition();
  Press({0, 100});
  for (int32_t y = 50; y >= -100; y -= 50) Move({0, y});
  // Two rows fit the view, so the list that was pulled down has to return to 0 after the release.
  list.SetDataList(Numbers(0, 1));
  Frame();
  Release();
  Frame(100);
  EXPECT_NEAR(panel.object.LocalPosition().y, 0, 0.1);
}

TEST_F(GridListTest, TheAreaBehindTheRowsMovesThemToo) {
  Widget& area = Add<Widget>("Area", root.object);
  area.SetSize(400, 500);
  MakeTouchable(area);
  list.draggableArea = &area;
  Vector2 way(0);
  int32_t presses = 0;
  list.OnScrollViewPressAction.Add([&](bool) { presses++; });
  list.OnScrollViewDragAction.Add([&](Vector2 step) { way += step; });
  // Narrow rows leave the area bare at x = 150, so the touch meets it and not a row.
  list.itemTemplate->Get<Widget>()->SetWidth(100);
  list.SetDataList(Numbers(0, 99));
  Frame();
  Press({150, 0});
  Frame();
  Move({150, 90});
  Move({150, 150});
  EXPECT_NEAR(panel.object.LocalPosition().y, 150, 1);
  Input().Release();
  Frame();
  EXPECT_EQ(way, Vector2(0, 150));
  EXPECT_EQ(presses, 2);
}

TEST_F(GridListTest, AFlickShowsRowsInEveryFrame) {
  list.SetDataList(Numbers(0, 9999));
  Frame();
  Press({0, -200});
  Frame();
  for (int32_t y = -150; y <= 200; y += 50) Move({0, y});
  Input().Release();
  int32_t frames = 0;
  for (float before = -1; std::exchange(before, panel.object.LocalPosition().y) != before; frames++) {
    Frame();
    const IItemData& first = *list.ShowItemList().front();
    float top = panel.object.LocalPosition().y;
    // With the panel at 1234 the first row must be 12; a later one would leave a gap above it.
    ASSERT_EQ(first.Index(), static_cast<int32_t>(top / 100)) << "a gap at " << top;
    ASSERT_GE(list.ShowItemList().size(), 5u);
  }
  EXPECT_GT(frames, 30);
  EXPECT_GT(panel.object.LocalPosition().y, 1000);
}

TEST_F(GridListTest, GlidesToARowThatIsFarAway) {
  list.SetDataList(Numbers(0, 99));
  Frame();
  list.MoveToIndex(50);
  Frame(150);
  // Row 50 stops at the lower edge: rows 46 to 50 fill the 500, and 51 just touches it.
  EXPECT_EQ(Seen(), "46 47 48 49 50 51");
  list.MoveToIndex(20, Pivot::Top);
  Frame(150);
  EXPECT_EQ(Seen().substr(0, 5), "20 21");
  // One past the end and one before the start must both be taken without a throw.
  list.MoveToIndex(100);
  list.MoveToIndex(-1);
}

TEST_F(GridListTest, BeginsAnewAfterItWasDisposed) {
  list.SetDataList(Numbers(0, 99));
  Frame();
  list.Dispose();
  Frame();
  list.InvalidateData();
  Frame();
  EXPECT_EQ(Seen(), "0 1 2 3 4 5");
  // Six again: the rows from before Dispose are not left beside the new ones.
  EXPECT_EQ(list.object.ChildCount(), 6);
  EXPECT_EQ(list.GetItemData(6), nullptr);
  Tap({0, 120});
  EXPECT_EQ(Seen(), "0 1* 2 3 4 5");
}

}  // namespace HotFix_Project
