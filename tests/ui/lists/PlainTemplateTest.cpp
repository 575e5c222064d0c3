/*
 * Makes screen templates from nothing but structs of parts, then uses the copies as if someone had
 * laid them out. The steps keep one order: register the plain parts, make the template,
 * instantiate it, bind the struct to the copy's UIObject, and only then give data. The tests check
 * that rows form a column without gaps, that a list of many data makes few rows, that one very
 * high row doesn't upset the scrolling, and that tabs, lines and progress bars respond.
 */
#include "ListScreen.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/TemplateMaker.h"
#include "ui/lists/PlainParts.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

// A screen that nobody has drawn, with rows that nobody has drawn either.
struct TwoLists {
  RowsOf<TextRow> few;
  RowsOf<TextRow, UIReuseGridListComponent> many;
};

TEST_F(ListScreen, ListsOfMadeTemplatesShowTheirRows) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Lists", TemplateShape::Screen, PartsOf<TwoLists>, ComponentTypeOf<UIObject>());
  Object& screen = made.Instantiate(&root.object);
  TwoLists lists;
  BindParts(lists, *screen.Get<UIObject>());
  lists.few->SetDataList(Numbers(0, 9));
  lists.many->SetDataList(Numbers(0, 9999));
  Frame(5);

  // Expects the items in order from the top down. Corner 1 is the left top one, 0 and 2 are the
  // left bottom and right top ones, so the two sides are compared by 0 and 2. Rows may overlap by
  // less than 0.5 and lie less than 40 apart; the infinite start lets the first row pass.
  auto expectAColumn = [](const auto& items, const ScrollView& around) {
    float above = INFINITY;
    for (const ItemDataPtr& item : items) {
      const Widget& row = *item->Obj()->Get<Widget>();
      float top = around.object.PointToLocal(row.WorldCorners()[1]).y;
      EXPECT_LT(top, above + 0.5f) << "a row lies on the one above";
      EXPECT_TRUE(above == INFINITY || top > above - 40) << "a gap";
      above = top - row.Height();
      for (int32_t side : {0, 2})
        EXPECT_NEAR(row.WorldCorners()[side].x, around.Panel()->WorldCorners()[side].x, 0.03);
    }
  };
  expectAColumn(lists.few->ItemList(), *lists.few->scrollView);
  expectAColumn(lists.many->ShowItemList(), *lists.many->scrollView);
  // Ten thousand data, but only about as many rows as the view needs.
  EXPECT_LT(lists.many->ShowItemList().size(), 15u);
  Ref<ScrollView> around = lists.many->scrollView;
  around->SetDragAmount(0, 1);
  Frame(3);
  EXPECT_EQ(RowAt(lists.many->ShowItemList().back().get()).shown, "9999");
  expectAColumn(lists.many->ShowItemList(), *around);
}

struct SayingParts {
  Ref<Label> saying;
};
class SayingRow : public RowOf<SayingParts, std::string> {
  void Show(std::string& text) override { saying->SetText(text); }
};

struct OneList {
  RowsOf<SayingRow, UIReuseGridListComponent> list;
};

TEST_F(ListScreen, AHighRowComesIntoViewOnce) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Sayings", TemplateShape::Screen, PartsOf<OneList>, ComponentTypeOf<UIObject>());
  OneList screen;
  BindParts(screen, *made.Instantiate(&root.object).Get<UIObject>());
  UIReuseGridListComponent& list = *screen.list;
  std::vector<std::string> sayings(30, "short");
  // Row 12 gets eleven lines where the others have one.
  for (int32_t line = 0; line < 10; line++) sayings[12] += "\nlong";
  list.SetDataList(MakeDataList(sayings));
  Frame(5);
  const float low = list.cellHeight;
  // The shown items needn't be in order, so the top row is the one with the smallest index.
  auto topRow = [&] {
    return std::ranges::min(list.ShowItemList(), {}, [](const ItemDataPtr& item) { return item->Index(); })
        ->Index();
  };
  int32_t top = 0;
  // Scrolls by 30 at a time until the high row is met and the cell height changes. The top index
  // is taken before each step, so it still tells where the view was before the change. The limit
  // of 12 ends the loop if the height never changes.
  for (; list.cellHeight == low && top < 12; Frame(3)) {
    top = topRow();
    list.scrollView->MoveRelative({0, 30, 0});
  }
  const float high = list.cellHeight;
  EXPECT_GT(high, low * 2);
  // The cell height may change only once; if it went back and forth, the rows would jump under the
  // reader.
  for (int32_t frame = 0; frame < 10; frame++, Frame()) {
    EXPECT_EQ(list.cellHeight, high);
    EXPECT_NEAR(topRow(), top, 1) << "the view has leapt away";
  }
  // Short data bring the height down again, so it isn't kept from the data before.
  list.SetDataList(MakeDataList(std::vector<std::string>(30, "short")));
  Frame(5);
  EXPECT_EQ(list.cellHeight, low);
}

struct TabsAndLines {
  Ref<UIToggleGroup> tabs;
  Ref<IconPropertyLabel> gold;
  Ref<ProgressComponent> energy;
};

TEST_F(ListScreen, TabsAndLinesOfMadeTemplatesWork) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Parts", TemplateShape::Screen, PartsOf<TabsAndLines>, ComponentTypeOf<UIObject>());
  Object& screen = made.Instantiate(&root.object);
  // An empty answer means that the copy has what the struct asks for.
  EXPECT_TRUE(CheckTemplate(screen, PartsOf<TabsAndLines>).empty());
  TabsAndLines parts;
  BindParts(parts, *screen.Get<UIObject>());
  Frame(2);
  int32_t chosen = -1;
  parts.tabs->onSelect.Add([&](Object&, int32_t index, bool) { chosen = index; });
  // Position is in world space; times 540 it is in the units that Tap takes.
  Tap(Vector2(parts.tabs->options[1]->object.Position()) * 540.0f);
  EXPECT_EQ(chosen, 1);
  parts.gold->SetContent("gold", "Gold", "12");
  EXPECT_EQ(parts.gold->valueLbl->Text(), "12");
  parts.energy->SetVaule(0.5f, "50/100");
  EXPECT_EQ(parts.energy->progressBar->Value(), 0.5f);
}

}  // namespace HotFix_Project
