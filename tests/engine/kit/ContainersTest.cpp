/*
 * Lays out children in containers and compares the places and sizes they end up with. Each test
 * fills a container with boxes of known size, runs the layout by a direct call or by a frame, and
 * checks exact numbers. Places turns the children's places into one string, so a whole arrangement
 * is compared at once. Settings mostly change on the same container from one check to the next, so
 * later numbers build on earlier steps.
 */
#include "engine/kit/Containers.h"

#include "KitScreen.h"
#include "engine/base/Text.h"

namespace Engine {

class ContainersTest : public KitScreen {
 protected:
  // "0,0 100,0": the children's places.
  static std::string Places(const Object& container) {
    // The order is that of the children, not of the layout, so sorting shows in which child gets
    // which place.
    std::string places;
    for (const Object* child : container.Children())
      places += (places.empty() ? "" : " ") + ToText(child->LocalPosition().x) + "," +
                ToText(child->LocalPosition().y);
    return places;
  }
};

TEST_F(ContainersTest, AGridStandsAroundItsPivot) {
  Grid& grid = Add<Grid>("Grid");
  for (int i = 0; i < 5; i++) AddBox("Cell", {0, 0}, 10, 10, &grid.object);
  grid.cellWidth = 100;
  grid.cellHeight = 50;
  using Arrangement = Grid::Arrangement;
  struct {
    Arrangement arrangement;
    int32_t perLine;
    Pivot pivot;
    const char* places;
  } cases[] = {
      {Arrangement::Horizontal, 0, Pivot::TopLeft, "0,0 100,0 200,0 300,0 400,0"},
      {Arrangement::Horizontal, 2, Pivot::TopLeft, "0,0 100,0 0,-50 100,-50 0,-100"},
      {Arrangement::Vertical, 2, Pivot::TopLeft, "0,0 0,-50 100,0 100,-50 200,0"},
      {Arrangement::Horizontal, 2, Pivot::Center, "-50,50 50,50 -50,0 50,0 -50,-50"},
      {Arrangement::Horizontal, 2, Pivot::BottomRight, "-100,100 0,100 -100,50 0,50 -100,0"},
  };
  // With two to a line, five cells make 2 columns and 3 lines, so the outer places lie 100 apart
  // both ways. Center shifts everything by half of that, to -50,50, and BottomRight by all of it,
  // to -100,100. A maxPerLine of 0 keeps all five on one line.
  for (auto& each : cases) {
    grid.arrangement = each.arrangement;
    grid.maxPerLine = each.perLine;
    grid.pivot = each.pivot;
    grid.Reposition();
    EXPECT_EQ(Places(grid.object), each.places);
  }
}

TEST_F(ContainersTest, AGridLaysOutOnceWhenAskedWithoutWhatIsHidden) {
  Grid& grid = Add<Grid>("Grid");
  grid.cellWidth = 100;
  for (const char* name : {"c", "a", "b"}) AddBox(name, {0, 0}, 10, 10, &grid.object);
  int32_t rounds = 0;
  grid.onReposition.Add([&] { rounds++; });
  // The first frame lays the grid out without being asked.
  Frame();
  EXPECT_EQ(rounds, 1);
  grid.object.Child(0)->SetActive(false);
  grid.sorting = WidgetContainer::Sorting::Alphabetic;
  // The request is used up by one layout: three frames bring one more round, not three.
  grid.repositionNow = true;
  Frame(3);
  EXPECT_EQ(rounds, 2);
  // The children still stand as c, a, b. Hidden c gets no cell and stays at its old 0,0, while a
  // and b take the first two.
  EXPECT_EQ(Places(grid.object), "0,0 0,0 100,0");
  grid.hideInactive = false;
  // Now c counts again and sorts last, behind a and b, so it goes to 200.
  grid.Reposition();
  EXPECT_EQ(Places(grid.object), "200,0 0,0 100,0");
}

TEST_F(ContainersTest, ATableFitsItsCellsToTheirContent) {
  Table& table = Add<Table>("Table");
  table.columns = 2;
  table.padding = {5, 10};
  for (Vector2Int size : {Vector2Int(50, 20), {100, 40}, {80, 60}, {10, 10}})
    AddBox("Cell", {0, 0}, size.x, size.y, &table.object);
  // Padding lies on both sides of a cell: the widest box of the first column is 80, and 80 + 2 * 5
  // = 90. The second box then stands at 90 + 5 + 100 / 2 = 145.
  table.Reposition();
  // Columns of 90 and 110, rows of 60 and 80; boxes are held in their middle.
  EXPECT_EQ(Places(table.object), "30,-20 145,-30 45,-100 100,-75");
  table.cellAlignment = Pivot::Center;
  table.direction = Table::Direction::Up;
  table.pivot = Pivot::BottomLeft;
  table.Reposition();
  // Boxes stand in the middle of their cells, at 90 / 2 = 45 and 90 + 110 / 2 = 145, and the first
  // row is now the lowest.
  EXPECT_EQ(Places(table.object), "45,30 145,30 45,100 145,100");
}

TEST_F(ContainersTest, AFlowWrapsAndGrowsWithWhatIsInIt) {
  Flow& flow = Add<Flow>("Flow");
  Widget& frame = flow.object.Add<Widget>();
  frame.SetRawPivot(Pivot::TopLeft);
  frame.SetWidth(220);
  flow.gap = {10, 10};
  flow.padding = {5, 5};
  flow.alignment = Pivot::TopLeft;
  for (int i = 0; i < 3; i++) AddBox("Part", {0, 0}, 100, 50, &flow.object);
  // Padding leaves 210 of the 220, just enough for 100 + 10 + 100, so the third box wraps. The
  // height becomes 5 + 50 + 10 + 50 + 5 = 120.
  Frame();
  EXPECT_EQ(Places(flow.object), "55,-30 165,-30 55,-90");
  EXPECT_EQ(frame.Height(), 120);
  flow.object.Child(0)->Get<Widget>()->SetHeight(80);
  frame.SetWidth(400);
  // All three fit on one line, which is as high as its highest box: 80 + 2 * 5 = 90. The lower
  // ones keep to its top.
  Frame();
  EXPECT_EQ(Places(flow.object), "55,-45 165,-30 275,-30");
  EXPECT_EQ(frame.Height(), 90);
  flow.object.Child(0)->SetActive(false);
  Frame();
  EXPECT_EQ(frame.Height(), 60);
  flow.object.Child(0)->SetActive(true);
  flow.alignment = Pivot::Top;
  flow.alignsAsOne = true;  // in the middle, but the last line doesn't stand below a gap
  frame.SetWidth(260);
  // A line of 210 in a room of 250 moves 20 to the right, from 55 to 75. The last box takes the
  // same shift instead of being centred alone.
  Frame();
  EXPECT_EQ(Places(flow.object), "75,-45 185,-30 75,-120");
}

TEST_F(ContainersTest, AViewIsAsHighAsWhatItShowsWithinItsLimits) {
  auto& height = Add<HeightOfContent>("View");
  Widget& view = height.object.Add<Widget>();
  height.content = &Add<Widget>("Letter");
  height.more = 20;
  height.least = 100;
  height.most = 500;
  // The extra 20 is added before the limits apply: 300 gives 320, 40 gives 60 and is raised to
  // 100, 900 gives 920 and is cut to 500.
  for (auto [content, expected] : {std::pair(300, 320), {40, 100}, {900, 500}}) {
    height.content->SetHeight(content);
    Frame();
    EXPECT_EQ(view.Height(), expected);
  }
}

TEST_F(ContainersTest, CardsShareColumnsAndTheHeightOfTheirLine) {
  Flow& page = Add<Flow>("Page");
  page.object.Add<Widget>().SetWidth(650);
  page.gap = {10, 10};
  page.columnWidth = 200;
  std::vector<Widget*> cards, contents;
  for (int32_t height : {50, 90, 40, 30}) {
    Flow& card = Add<Flow>("Card", &page.object);
    card.fillsColumns = 1;
    cards.push_back(&card.object.Add<Widget>());
    contents.push_back(&AddBox("Content", {0, 0}, 100, height, &card.object));
  }
  // Three columns of at least 200 fit into 650 and share what is left over: (650 - 2 * 10) / 3 =
  // 210. The first three cards take the height of their highest, 90, and the fourth is alone on
  // its line.
  auto expect = [&](std::initializer_list<int32_t> heights) {
    Frame();
    std::vector<int32_t> actual;
    for (const Widget* card : cards) {
      actual.push_back(card->Height());
      EXPECT_EQ(card->Width(), 210);
    }
    EXPECT_EQ(actual, std::vector<int32_t>(heights));
  };
  expect({90, 90, 90, 30});
  EXPECT_EQ(cards[0]->WorldCorners()[1].y, cards[2]->WorldCorners()[1].y);
  // A line has to shrink again too: the highest content is now 50, and the 90 the cards were
  // stretched to must not count.
  contents[1]->SetHeight(20);
  expect({50, 50, 50, 30});
}

TEST_F(ContainersTest, AnEnvelopeSurroundsItsContent) {
  Object& content = Object::Create("Content", &panel.object);
  AddBox("Left", {-100, 0}, 20, 20, &content);
  AddBox("Right", {50, 30}, 20, 20, &content);
  Widget& back = AddBox("Back", {0, 0}, 500, 500, &content);  // one of them, and not measured itself
  Envelope& envelope = back.object.Add<Envelope>();
  envelope.targetRoot = &content;
  envelope.padLeft = envelope.padTop = 10;
  // The two boxes span -110 to 60 and -10 to 40. Ten more on the left and on top make 180 by 60
  // around -30,20. If Back were measured as well, its own 500 by 500 would decide the size.
  envelope.Execute();
  EXPECT_EQ(Vector2Int(back.Width(), back.Height()), Vector2Int(180, 60));
  EXPECT_EQ(Vector2(back.object.LocalPosition()), Vector2(-30, 20));
}

}  // namespace Engine
