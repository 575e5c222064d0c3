/*
 * Tests a table list that begins at its last datum and has rows of unequal height. Talk makes
 * texts that carry a number and a height, and Seen measures where the list's rows really stand and
 * sums them up as the first and last index in view. Data and scrolling take effect in a frame, so
 * one has to pass between a change and a call of Seen.
 */
#include "ListScreen.h"
#include "engine/kit/Layout.h"
#include "ui/lists/UIChatReuseTableListComponent.h"

namespace HotFix_Project {

class ChatListTest : public ListScreen {
 protected:
  // "3 80" is the fourth thing said, 80 high.
  static ItemDataList Talk(int32_t from, int32_t to, int32_t height = 0) {
    // Without a given height the rows are 40, 70 and 100 high in turn, 210 for three.
    std::vector<std::string> texts;
    for (int32_t i = from; i <= to; i++)
      texts.push_back(std::to_string(i) + " " + std::to_string(height ? height : 40 + i % 3 * 30));
    return MakeDataList(texts);
  }
  // The first and the last one in view, and whether there are gaps between them or too many rows.
  std::string Seen() const {
    std::string seen;
    float expected = 0;
    for (const ItemDataPtr& item : list.ShowItemList()) {
      const Object& row = *item->Obj();
      // The row's origin counts as its top edge. The next row must begin at this bottom less the
      // padding, to within 0.1.
      float top = SpaceToSpace(row, &root.object)[3].y, bottom = top - row.Get<Widget>()->Height();
      if (item != list.ShowItemList().front() && std::fabs(top - expected) > 0.1f) seen += "gap ";
      expected = bottom - list.padding.y;
      if (top > -250 && bottom < 250) seen += std::to_string(item->Index()) + " ";
    }
    // The string ends in a space, so the search for the space before the last number starts ahead
    // of it: "92 93 " gives "92 to 93".
    size_t first = seen.find(' '), last = seen.rfind(' ', seen.size() - 2);
    if (seen.find("gap") != seen.npos || list.ShowItemList().size() > 14) return "wrong: " + seen;
    return seen.substr(0, first) + " to " + seen.substr(last + 1, seen.size() - last - 2);
  }
  void Scroll(float way) {
    view.MoveRelative({0, way, 0});
    Frame();
  }

  UIChatReuseTableListComponent& list = MakeList<UIChatReuseTableListComponent>(400, 50);
};

TEST_F(ChatListTest, BeginsWithWhatWasSaidLast) {
  list.SetDataList(Talk(0, 99));
  Frame();
  EXPECT_EQ(Seen(), "92 to 99");
  int32_t changes = 0;
  list.OnViewContentChanged.Add([&] { changes++; });
  // Rows 92 to 99 are 560 high in a view of 500, so one unit uncovers no new row, but 90 in all
  // bring up row 91.
  Scroll(-1);
  EXPECT_EQ(changes, 0);
  Scroll(-89);
  EXPECT_EQ(changes, 1);
  for (int32_t i = 0; i < 19; i++) Scroll(-90);
  // The view is now 20 * 90 = 1800 above the end. Rows 76 to 99 take 1680 of that and 75 another
  // 40, so 74 is the last one in view.
  EXPECT_EQ(Seen(), "67 to 74");
  for (int32_t i = 0; i < 10; i++) Scroll(90);
  EXPECT_EQ(Seen(), "80 to 86");
  // All of it fits: it stands at the top.
  list.SetDataList(Talk(200, 202));
  Frame();
  EXPECT_EQ(Seen(), "0 to 2");
  EXPECT_NEAR(SpaceToSpace(*list.GetShowItemData(0)->Obj(), &root.object)[3].y, 250, 0.1);
}

TEST_F(ChatListTest, StaysWhereItIsWhenMoreIsSaid) {
  int32_t begunAnew = 0;
  list.OnOverrideDataValidateComplete.Add([&] { begunAnew++; });
  ItemDataList talk = Talk(0, 99, 50);
  list.SetDataList(talk);
  Frame();
  EXPECT_EQ(begunAnew, 1);
  Scroll(-1000);
  EXPECT_EQ(Seen(), "70 to 79");
  list.SetSelectedIndex(75);
  Frame();
  const Object* row = list.GetShowItemData(75)->Obj();

  // Older messages arrive, and new ones.
  ItemDataList older = Talk(200, 219, 50);
  // The list holds this same data, so after a change in place InvalidateData has to tell it.
  // Twenty more in front move index 75 to 95, while row, selection and view stay with the datum.
  talk->insert(talk->begin(), older->begin(), older->end());
  talk->push_back(Datum::Of<std::string>("new 50"));
  list.InvalidateData();
  Frame();
  EXPECT_EQ(Seen(), "90 to 99");
  EXPECT_EQ(list.GetShowItemData(95)->Obj(), row);
  EXPECT_TRUE(list.GetShowItemData(95)->Selected());
  EXPECT_EQ(list.SelectedIndex(), 95);
  EXPECT_EQ(begunAnew, 1);

  // One in view is deleted, then all after it.
  talk->erase(talk->begin() + 95);
  list.InvalidateData();
  Frame();
  EXPECT_EQ(Seen(), "90 to 99");
  EXPECT_EQ(RowAt(list.GetShowItemData(95)).shown, "76 50");
  // Nothing is left below 95, so the view has to move up until it ends there; the 100 frames give
  // it time.
  talk->resize(96);
  list.InvalidateData();
  Frame(100);
  EXPECT_EQ(Seen(), "86 to 95");

  list.SetDataList(Talk(0, 49, 50));
  Frame();
  EXPECT_EQ(Seen(), "40 to 49");
  EXPECT_EQ(begunAnew, 2);
}

TEST_F(ChatListTest, RowsMakeRoomForOneThatGrows) {
  list.SetDataList(Talk(0, 99, 50));
  Frame();
  Scroll(-500);
  EXPECT_EQ(Seen(), "80 to 89");
  // The upper row stays where it is: 80 to 84 now take 330, three more rows make 480, and 88 shows
  // in the last 20. Row 78 grows above them without pushing them down.
  for (size_t index : {78, 80, 84}) {  // one of them out of view
    const Datum& said = (*list.DataList())[index];
    *said.As<std::string>() = std::to_string(index) + " 90";
    list.RefreshShowItem(said);
  }
  list.ResetItemPos(true);
  Frame();
  EXPECT_EQ(Seen(), "80 to 88");
}

TEST_F(ChatListTest, GlidesToEitherEnd) {
  list.SetDataList(Talk(0, 99));
  Frame();
  for (bool farAway : {true, false}) {
    SCOPED_TRACE(farAway ? "far away" : "a few rows");
    if (!farAway) Scroll(-250);
    list.ScrollToFront();
    Frame(150);
    EXPECT_EQ(Seen(), "0 to 7");
    if (!farAway) Scroll(150);
    list.ScrollToTail();
    Frame(150);
    EXPECT_EQ(Seen(), "92 to 99");
  }
  // What fits stands at the top, however broad it is.
  list.SetDataList(Talk(200, 202));
  Frame();
  for (const ItemDataPtr& item : list.ShowItemList()) item->Obj()->Get<Widget>()->SetWidth(410);
  list.ScrollToTail();
  Frame(150);
  EXPECT_NEAR(SpaceToSpace(*list.GetShowItemData(0)->Obj(), &root.object)[3].y, 250, 0.1);
}

TEST_F(ChatListTest, PlacesARowBesideItsNeighbour) {
  using enum Table::Direction;
  Widget& base = Add<Widget>("Base", view.object);
  // The base spans 10 to 110 across and 20 to -20 in height. Below it the row's top is -20 - 10 =
  // -30 and its left side 10 + 1 = 11.
  base.SetRawPivot(Pivot::TopLeft);
  base.SetSize(100, 40);
  base.object.SetLocalPosition({10, 20, 0});
  Widget& row = Add<Widget>("Row", view.object);  // held at its middle
  row.SetSize(60, 30);
  list.padding = {1, 10};
  const struct {
    const char* name;
    bool horizontal;
    Pivot alignment;
    Table::Direction side;
    Vector2 place;  // of its left top corner
  } cases[] = {
      {"below", false, Pivot::TopLeft, Down, {11, -30}},
      {"above", false, Pivot::TopLeft, Up, {11, 60}},
      {"below at the right", false, Pivot::Right, Down, {51, -30}},
      {"to the right", true, Pivot::BottomLeft, Down, {111, 20}},
      {"to the left in the middle", true, Pivot::Center, Up, {-51, 25}},
  };
  for (const auto& one : cases) {
    list.TableHorizontal = one.horizontal;
    list.cellAlignment = one.alignment;
    Vector3 middle = list.CalculateNextPosition(row.object, &base.object, one.side);
    EXPECT_EQ(Vector2(middle) + Vector2(-30, 15), one.place) << one.name;
  }
  list.cellAlignment = Pivot::TopLeft;
  // Without a neighbour the row's left top corner lies at the origin and no padding is added.
  EXPECT_EQ(list.CalculateNextPosition(row.object, nullptr, Down), Vector3(30, -15, 0));
}

}  // namespace HotFix_Project
