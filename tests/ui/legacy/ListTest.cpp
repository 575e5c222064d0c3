// The older lists over the newer ones.
#include "engine/kit/UIWrapContent.h"
#include "tests/ui/lists/ListScreen.h"
#include "ui/legacy/Lists.h"
#include "ui/lists/Layouts.h"

namespace HotFix_Project {

class OlderLists : public ListScreen {
 protected:
  // Makes a list with rows of 300 by 100 and writes each item event into the story as name and row
  // index, such as "Click2 ".
  template <class List>
  List& Make() {
    List& list = MakeList<List>(300, 100);
    list.onItemEvent.Add([this](IItemData& row, const std::string& name, const std::any&) {
      story += name + std::to_string(row.Index()) + " ";
    });
    return list;
  }
};

TEST_F(OlderLists, PlainOnesKeepARowForEveryDatum) {
  auto& list = Make<Legacy::LayoutListComponent<Table>>();
  Table& table = list.object.Add<Table>();
  table.columns = 1;
  list.container = &table;
  // With nothing selected, the list picks a row itself once the data is there, here the first.
  list.requireSelection = true;
  list.SetDataList(Numbers(1, 4));
  Frame(2);
  EXPECT_EQ(Story(), "->1 done ");
  // Index 9 is beyond the four rows and becomes the last one, 3, which shows "4".
  list.SelectIndex(9, true);
  Frame();
  EXPECT_EQ(Seen(list.ItemList()), "1 2 3 4*");
  EXPECT_EQ(Story(), "1>4 ");
  // The index 3 is kept over the change of data, so the selection lands on the last of the new
  // entries, "8".
  list.SetDataList(Numbers(5, 8));  // as a change from none
  Frame();
  EXPECT_EQ(Story(), "->8 done ");
  Object* third = list.GetItemRendererAt(2)->Obj();
  EXPECT_EQ(list.GetItemRendererBySceneObject(third), list.GetItemData(2));
  list.itemFactory->DestroyItem(nullptr);
  Tap({-150, 20});
  EXPECT_EQ(Story(), "Press2 Press2 Click2 8>7 ");
  // Raised by hand at the row's host. The list passes it on under the name inside the ItemEvent,
  // not under the constant for custom events.
  list.GetItemData(0)->ItemHost()->OnItemEvent(*list.GetItemData(0), ItemDataConst::ITEM_EVENT_CUSTOM,
                                               Legacy::ItemEvent{"Buy", 3});
  EXPECT_EQ(Story(), "Buy0 ");
  // An entry that isn't there refreshes all rows.
  for (const ItemDataPtr& row : list.ItemList()) const_cast<TextRow&>(RowAt(row.get())).shown = "";
  // The rows were blanked by hand just above, so their texts can come back only through this
  // refresh. The selection on "7" must survive it.
  list.Refresh(Datum::Of(std::string("8")));
  EXPECT_EQ(Seen(list.ItemList()), "5 6 7* 8");
  EXPECT_EQ(list.GetItemRendererSizeAt(0).y, 100);
  list.SetDataList(nullptr);
  EXPECT_EQ(Seen(list.ItemList()), "");
  EXPECT_EQ(list.FocusIndex(), -1);
  Story();
  // The range 1 to 0 is empty. The change is still told, with no entry on either side, and the
  // selected index reads 0 though there is no row for it.
  list.SetDataList(Numbers(1, 0));
  Frame();
  EXPECT_EQ(Story(), "->- done ");
  EXPECT_EQ(list.SelectedIndex(), 0);
}

TEST_F(OlderLists, RecyclingOnesHaveRowsForWhatIsInView) {
  auto& list = Make<Legacy::ReuseGridListComponent>();
  list.columnLimit = 1;
  list.cellHeight = 100;
  ItemDataList data = Numbers(0, 99);
  // Selecting before there is data is remembered: once the 100 entries arrive, 500 is cut down to
  // the last index, 99.
  list.SelectIndex(500, true);
  list.SetDataList(data);
  Frame(2);
  EXPECT_EQ(Story(), "->99 done ");
  EXPECT_TRUE(list.GetItemRendererAt(0));
  EXPECT_FALSE(list.GetItemRendererAt(50));
  EXPECT_TRUE(list.IsInView((*data)[3]));
  // Counts the rows that exist by asking for them in turn until there are no more. The number is
  // compared after scrolling, to show that rows are used again and not made for each entry.
  size_t made = 0;
  while (list.GetItemRendererAtEx(static_cast<int32_t>(made))) made++;
  // 1000 is ten rows of 100, so entry 3 leaves the view and entry 12 comes into it.
  view.MoveRelative({0, 1000, 0});
  Frame(2);
  EXPECT_FALSE(list.IsInView((*data)[3]));
  EXPECT_TRUE(list.GetItemRendererAt(12));
  EXPECT_LE(list.ShowItemList().size(), made + 1);
  auto& row = const_cast<TextRow&>(RowAt(list.GetItemRendererAt(12)));
  row.shown = "";
  list.Refresh(Datum::Of(std::string("12")));  // an equal one is another one
  EXPECT_EQ(row.shown, "");
  // The entry is found by identity: the very datum from the list redraws its row, where one with
  // the same text did nothing.
  list.Refresh((*data)[12]);
  EXPECT_EQ(row.shown, "12");
  list.Dispose();
  Frame(2);
  EXPECT_TRUE(list.GetItemRendererAtEx(0));
}

TEST_F(OlderLists, StopWithoutATemplate) {
  struct Row : Legacy::BaseScriptItemRendererView {};
  auto& list = Make<Legacy::LayoutListComponent<Table>>();
  // Without a template the list can't make rows. It switches itself off, and must neither throw
  // nor try for ever.
  list.itemTemplate = nullptr;
  list.itemFactory = std::make_shared<Legacy::GenericItemRendererFactory<Row>>();
  list.SetDataList(Numbers(1, 4));
  Frame(5);
  EXPECT_FALSE(list.IsEnabled());
}

TEST_F(OlderLists, LayOutsOfOtherKinds) {
  auto& list = Make<Legacy::WrapContentListComponent>();
  auto& wrap = list.object.Add<UIWrapContent>();
  wrap.itemSize = 100;
  list.SetDataList(Numbers(1, 8));
  Frame(3);
  std::string places;
  for (const ItemDataPtr& row : list.ItemList())
    places += std::to_string(int(row->Obj()->LocalPosition().y)) + " ";
  EXPECT_EQ(places, "0 -100 -200 -300 -400 -500 -600 -700 ");
  auto& ring = Make<Legacy::LayoutListComponent<UICircle>>();
  ring.container = &ring.object.Add<UICircle>();
  ring.SetDataList(Numbers(1, 4));
  Frame(3);
  EXPECT_NEAR(ring.GetItemData(1)->Obj()->LocalPosition().y, 200, 0.01);
}

TEST_F(OlderLists, InnerOnesTellTheOuterOne) {
  auto& outer = Make<Legacy::LayoutListComponent<Table>>();
  outer.container = &outer.object.Add<Table>();
  outer.SetDataList(Numbers(1, 1));
  Frame(2);
  Object& row = *outer.GetItemData(0)->Obj();
  // Built by hand inside a row of the outer list, so scroll view, container, template and row
  // factory all have to be set before the data.
  auto& inner = Add<Legacy::LayoutListComponent<Table>>("Inner", row);
  inner.scrollView = &view;
  Table& table = inner.object.Add<Table>();
  table.columns = 1;
  inner.container = &table;
  inner.itemTemplate = &MakeRowTemplate(300, 50);
  inner.ItemFactory = std::make_shared<ItemDataFactory<TextRow>>();
  // Takes what the inner list tells, while the story gets the events of both. The "in " before
  // each outer entry shows that the inner list hears first.
  std::string heard;
  inner.onItemEvent.Add([&](IItemData&, const std::string& name, const std::any&) {
    heard += name + " ";
    story += "in ";
  });
  inner.onSelectItemChanged.Add([&](int32_t from, const Datum&, int32_t to, const Datum&) {
    heard += std::to_string(from) + ">" + std::to_string(to) + " ";
  });
  inner.SetDataList(Numbers(5, 8));
  Frame(2);
  Story();
  heard.clear();
  // The rows are 50 high, so 75 below the top edge at 250 is the middle of the second one, index
  // 1.
  Tap({-150, 250 - 75});
  Frame();
  EXPECT_EQ(heard, "Press Press Click -1>1 ");
  // The index is the one of the inner row, also in what the outer list tells: it has just a single
  // row, index 0.
  EXPECT_EQ(Story(), "in Press1 in Press1 in Click1 ");  // both hear, the inner one selects
  EXPECT_EQ(outer.SelectedIndex(), -1);
  inner.SetSelectedIndex(3);  // told to nobody
  Frame();
  EXPECT_EQ(inner.SelectedIndex(), 3);
  EXPECT_EQ(heard, "Press Press Click -1>1 ");
  inner.SetDataList(Numbers(1, 2));
  Frame();
  // Rows are kept when the data shrinks, so there are still four of them, but just two are in use.
  EXPECT_EQ(inner.ItemList().size(), 4u);
  EXPECT_EQ(Seen(inner.ItemList()), "1 2");  // the fourth is gone, and with it the selection
}
}  // namespace HotFix_Project
