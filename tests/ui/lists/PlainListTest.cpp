/*
 * Drives grid and table lists through their data, selection, scrolling and row events, and checks
 * both what is seen and the story of events that ListScreen collects. New data are turned into
 * rows by the frames that follow, so the tests set data, run a frame and then look; null data take
 * effect at once. Several tests put a call between the data and the frame on purpose, to see that
 * it is kept until the rows exist.
 */
#include "ListScreen.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Label.h"
#include "engine/kit/Layout.h"
#include "ui/lists/UIBaseListComponent.h"

namespace HotFix_Project {

class PlainListTest : public ListScreen {
 protected:
  PlainListTest() {
    grid.pivot = Pivot::TopLeft;
    grid.maxPerLine = 1;
    grid.cellHeight = 100;
  }
  std::string Seen() const { return ListScreen::Seen(list.ItemList()); }

  // The list has to be declared before the grid, which is added to the list's object.
  UIGridListComponent& list = MakeList<UIGridListComponent>(400, 100);
  Grid& grid = list.object.Add<Grid>();
};

TEST_F(PlainListTest, SelectionOutlivesNewData) {
  // Stands for "no call at all" in the table below, as -1 is itself a wish: to select nothing.
  constexpr int32_t nothing = UIAbtractListComponent::NONE_COMMIT_ITEM;
  // Each case first selects a row among ten others, then replaces the data. The story starts from
  // a dash even when row 3 stays selected, because the datum chosen before is gone: "->3 ". With a
  // selection required and no rows left, both sides are a dash: "->- ".
  const struct {
    const char* name;
    bool requireSelection;
    int32_t selected, wished, count;
    const char *seen, *story;
  } cases[] = {
      {"the same row", false, 3, nothing, 5, "0 1 2 3* 4", "->3 done "},
      {"gone with its row", false, 3, nothing, 2, "0 1", "done "},
      {"none before", false, -1, nothing, 2, "0 1", "done "},
      {"one must be", true, 3, nothing, 2, "0* 1", "->0 done "},
      {"one must be, of none", true, 3, nothing, 0, "", "->- done "},
      {"wished for before the data came", false, -1, 2, 4, "0 1 2* 3", "->2 done "},
      {"the last one when too much is asked", false, 3, 7, 5, "0 1 2 3 4*", "->4 done "},
      {"wished away", false, 3, -1, 5, "0 1 2 3 4", "done "},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    list.requireSelection = one.requireSelection;
    list.SetDataList(Numbers(10, 19));
    list.SetSelectIndex(one.selected);
    Frame(2);
    Story();
    list.SetDataList(Numbers(0, one.count - 1));
    // The wish comes after the data but before the frame that makes the rows, so it has to wait
    // for them. A wish for 7 among 5 rows ends at 4.
    if (one.wished != nothing) list.SetSelectIndex(one.wished);
    Frame();
    EXPECT_EQ(Seen(), one.seen);
    EXPECT_EQ(Story(), one.story);
    list.Dispose();
  }
}

TEST_F(PlainListTest, OnlyAPersonsChoiceIsTold) {
  list.SetDataList(Numbers(0, 3));
  Frame();
  Story();
  // A selection by code changes the mark but tells nobody; the same change by a tap is told.
  list.SetSelectIndex(1);
  Frame();
  EXPECT_EQ(Seen(), "0 1* 2 3");
  EXPECT_EQ(Story(), "");
  // Rows are 100 high and begin at 250, so 20 lies 230 below the top, in row 2; 220 further down
  // lies in row 0.
  Tap({0, 20});  // the third row
  EXPECT_EQ(Seen(), "0 1 2* 3");
  EXPECT_EQ(Story(), "1>2 ");
  Tap({0, 20});
  EXPECT_EQ(Story(), "");
  list.SetCanChangeSelect(false);
  Tap({0, 220});
  EXPECT_EQ(Seen(), "0 1 2* 3");
  list.SetCanChangeSelect(true);
  list.SetSelectIndex(0);
  list.SetSelectIndex(2);
  Frame();
  EXPECT_EQ(Seen(), "0 1 2* 3") << "the last wish counts";
}

TEST_F(PlainListTest, MakesManyRowsOverSeveralFrames) {
  // Each row takes 0.011 seconds of the test's clock. After two rows, at 0.022, a third is still
  // begun; at 0.033 the list leaves the rest to the next frame. Ten rows therefore take four
  // frames, and "done" is told only with the last.
  class SlowFactory : public ItemDataFactory<TextRow> {
    ItemDataPtr CreateItem(Object* itemTemplate) override {
      Time().Advance(0.011);
      return ItemDataFactory::CreateItem(itemTemplate);
    }
  };
  list.ItemFactory = std::make_shared<SlowFactory>();
  list.SetDataList(Numbers(0, 9));
  for (int32_t rows : {3, 6, 9}) {
    Frame();
    EXPECT_EQ(list.ItemCount(), rows);
    EXPECT_EQ(Story(), "");
  }
  Frame();
  EXPECT_EQ(Seen(), "0 1 2 3 4 5 6 7 8 9");
  EXPECT_EQ(Story(), "done ");

  // Rows are kept for the data to come, hidden.
  list.SetDataList(Numbers(5, 6));
  Frame();
  EXPECT_EQ(Seen(), "5 6");
  EXPECT_EQ(list.ItemCount(), 10);
  // Null hides the rows at once, without waiting for a frame.
  list.SetDataList(nullptr);
  EXPECT_EQ(Seen(), "");
}

TEST_F(PlainListTest, ShowsAgainWhatHasChangedInTheData) {
  ItemDataList data = Numbers(0, 2);
  list.SetDataList(data);
  Frame();
  *data->at(0).As<std::string>() = "a";
  *data->at(2).As<std::string>() = "c";
  // Refreshing one datum shows only its own row again: row 0 still reads "0" although its text is
  // already "a".
  list.Refresh(data->at(2));
  EXPECT_EQ(Seen(), "0 1 c");
  // A datum that isn't in the list refreshes no row.
  list.Refresh(Datum::Of<std::string>("0"));
  EXPECT_EQ(Seen(), "0 1 c");
  // An index of -1 refreshes all rows.
  list.Refresh(-1);
  EXPECT_EQ(Seen(), "a 1 c");
  // The list shares this data, but a row for the added datum comes only after InvalidateData and a
  // frame.
  data->push_back(Datum::Of<std::string>("d"));
  list.InvalidateData();
  Frame();
  EXPECT_EQ(Seen(), "a 1 c d");
  EXPECT_EQ(RowAt(list.GetItemData(0)).updates, 2);
}

TEST_F(PlainListTest, SaysSoWhenItIsEmpty) {
  list.emptyHint = &Add<Label>("Nothing", root.object);
  for (int32_t count : {0, 2, 0}) {
    list.SetDataList(Numbers(1, count));
    Frame();
    EXPECT_EQ(list.emptyHint->object.IsActive(), count == 0) << count;
  }
  list.SetDataList(Numbers(1, 1));
  Frame();
  list.SetDataList(nullptr);
  EXPECT_TRUE(list.emptyHint->object.IsActive());
}

TEST_F(PlainListTest, RowsMoveTheScrollViewEvenWhenTheyAreGone) {
  list.SetDataList(Numbers(0, 19));
  Frame(2);
  Press({0, 0});
  Frame();
  // The press lands on a row, which has to pass the drag on to the view: 200 up with the finger is
  // 200 up for the panel.
  Move({0, 100});
  Move({0, 200});
  EXPECT_NEAR(panel.object.LocalPosition().y, 200, 1);
  EXPECT_EQ(list.SelectIndex(), -1) << "a drag is no click";
  // The data changes under the finger: first what the row shows, then the row itself goes.
  list.SetDataList(Numbers(100, 119));
  Move({0, 220});
  EXPECT_NEAR(panel.object.LocalPosition().y, 220, 1);
  // The pressed row goes away while the finger is still down, yet the drag must go on from 220 to
  // 240.
  list.Dispose();
  list.SetDataList(Numbers(0, 19));
  Frame(2);
  Move({0, 240});
  EXPECT_NEAR(panel.object.LocalPosition().y, 240, 1);
  Input().Release();
  Frame(2);
  EXPECT_FALSE(view.IsDragging());
  // A second press shows that the interrupted drag has left nothing behind that blocks the next
  // one.
  Press({0, 0});
  Frame();
  Move({0, 50});
  EXPECT_TRUE(view.IsDragging());
}

TEST_F(PlainListTest, RowsOfAListWithoutAViewMoveThePageItStandsOn) {
  list.scrollView = nullptr;
  list.SetDataList(Numbers(0, 19));
  Frame(2);
  Press({0, 0});
  Frame();
  Move({0, 100});
  Move({0, 200});
  EXPECT_NEAR(panel.object.LocalPosition().y, 200, 1);
  Input().Release();
  // Lets the motion left over from the drag die down, so that the wheel's 120 can be measured
  // alone.
  Frame(200);
  const float before = panel.object.LocalPosition().y;
  Input().TurnWheel(-1);
  Frame(100);
  EXPECT_NEAR(panel.object.LocalPosition().y, before + 120, 1);
}

TEST_F(PlainListTest, FewerDataBringTheViewBack) {
  list.SetDataList(Numbers(0, 59));
  Frame(30);
  list.MoveToIndex(55, false, true, false);
  // Column 3 of the matrix holds the translation. As a row's pivot is its left top corner, its y
  // is the row's top edge, counted from the middle of the screen.
  auto topOf = [&](int32_t index) {
    return SpaceToSpace(*list.GetItemData(index)->Obj(), &root.object)[3].y;
  };
  list.SetDataList(Numbers(0, 9));
  Frame();
  // Ten rows are 1000 high and the view shows 500, so the last row ends at the lower edge, -250,
  // and begins 100 above it.
  EXPECT_NEAR(topOf(9), -250 + 100, 1) << "the last row ends the view";
  // Three rows are 300 high and don't fill the view, so they go back to its top.
  list.SetDataList(Numbers(0, 2));
  Frame();
  EXPECT_NEAR(topOf(0), 250, 1);
  list.SetDataList(Numbers(0, 59));
  Frame(30);
  list.MoveToIndex(55, false, true, false);
  list.SetDataList(nullptr);
  Frame();
  list.SetDataList(Numbers(0, 2));
  Frame();
  EXPECT_NEAR(topOf(0), 250, 1) << "after it was empty";
}

TEST_F(PlainListTest, GlidesToTheRowInFocus) {
  list.focusWhenDragDone = true;
  std::string focus;
  list.OnItemFocusAction.Add([&](int32_t index, const Datum&) { focus += std::to_string(index) + " "; });
  list.SetDataList(Numbers(0, 19));
  Frame(2);
  // This move is done after one frame. It sets focus and selection but isn't told as a focus,
  // since only the 9 is heard below.
  list.MoveToIndex(7, true, true, false);
  Frame();
  EXPECT_EQ(list.FocusIndex(), 7);
  EXPECT_EQ(list.SelectIndex(), 7);
  EXPECT_NEAR(list.GetItemData(7)->ItemCenter().y, 0, 0.01);
  list.MoveToIndex(9, false, false, true);
  Frame(120);
  EXPECT_EQ(focus, "9 ");
  EXPECT_EQ(list.SelectIndex(), 9);
  EXPECT_NEAR(list.GetItemData(9)->ItemCenter().y, 0, 0.01);
}

TEST_F(PlainListTest, InnerListsTellTheOneAroundThem) {
  list.SetDataList(Numbers(0, 1));
  Frame();
  // The inner list stands in row 0 of the outer one, so a tap on its row lies within both.
  auto& inner = Add<UIBaseListComponent>("Inner", *list.GetItemData(0)->Obj());
  inner.itemTemplate = &MakeRowTemplate(100, 100);
  inner.ItemFactory = list.ItemFactory;
  inner.SetDataList(Numbers(7, 7));
  Frame();
  Story();
  std::string heard;
  list.OnItemEventAction.Add([&](IItemData& item, int32_t eventType, const std::any&) {
    heard += RowAt(&item).shown + ":" + std::to_string(eventType) + " ";
  });
  Tap({-150, 200});
  // The outer list hears of the inner row's press, release and click with the inner item itself,
  // but the click selects only in the inner list.
  EXPECT_EQ(heard, "7:1 7:1 7:2 ");
  EXPECT_EQ(inner.SelectIndex(), 0);
  EXPECT_EQ(list.SelectIndex(), -1);

  // A list without a view of its own shares that around it, which the wheel turns once.
  inner.scrollView = &view;
  list.SetDataList(Numbers(0, 19));
  Frame();
  Input().TurnWheel(-1);
  Frame(100);
  // Both lists now use the same view; if each passed the wheel on, the panel would move by 240.
  EXPECT_NEAR(panel.object.LocalPosition().y, 120, 1);
}

TEST_F(PlainListTest, CentresWhatIsClickedAndSelectsIt) {
  list.center = &list.object.Add<CenterOnChild>();
  list.SetDataList(Numbers(0, 19));
  Frame(2);
  EXPECT_EQ(Story(), "->0 done ") << "one is always selected";
  // Otherwise the view would not let the first row go down to the middle, which leaves a gap above
  // it.
  view.restrictWithinPanel = false;
  Frame(100);
  Tap({0, -250 + 20});  // the third row, with the first one in the middle
  Frame(100);
  EXPECT_EQ(Story(), "0>2 ");
  // The position that is centred is the row's left top corner. With row 0 at 0, row 2 reaches from
  // -200 to -300, and the tap at -230 hits it.
  EXPECT_NEAR(SpaceToSpace(*list.GetItemData(2)->Obj(), &root.object)[3].y, 0, 1);
}

TEST_F(ListScreen, ATableListStacksRowsOfDifferentHeights) {
  auto& list = MakeList<UITableListComponent>(400, 100);
  Table& table = list.object.Add<Table>();
  table.columns = 1;
  table.padding = {0, 5};
  auto placesOf = [&](std::vector<std::string> texts) {
    list.SetDataList(MakeDataList(texts));
    Frame();
    std::string places;
    for (const ItemDataPtr& item : list.ItemList())
      places += std::to_string(std::lround(item->Obj()->LocalPosition().y)) + " ";
    return places;
  };
  // Each row has 5 above and 5 below: the first begins at -5, the second at -5 - 40 - 10 = -55,
  // the third at -55 - 80 - 10 = -145.
  EXPECT_EQ(placesOf({"a 40", "b 80", "c 20"}), "-5 -55 -145 ");
  // The size counts the padding once: 80 + 5.
  EXPECT_EQ(list.GetItemDataSize(1), Vector2(400, 85));
  EXPECT_EQ(placesOf({"c 20", "a 40", "b 80"}), "-5 -35 -85 ") << "the same rows show other data";
  EXPECT_EQ(list.GetItemDataSize(1), Vector2(400, 45));
  // An index beyond the last row gives a size of zero.
  EXPECT_EQ(list.GetItemDataSize(3), Vector2(0));
}

}  // namespace HotFix_Project
