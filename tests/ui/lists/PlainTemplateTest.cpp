#include "ListScreen.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "ui/lists/PlainParts.h"
#include "ui/lists/PropertyLabels.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"
#include "ui/lists/UIToggleGroup.h"

namespace HotFix_Project {

// A screen that nobody has drawn, with rows that nobody has drawn either.
struct TwoLists {
  Ref<UIGridListComponent> few;
  Ref<UIReuseGridListComponent> many;
  static constexpr Binding bindings[] = {Bind<&TwoLists::few>(Place::Side),
                                         Bind<&TwoLists::many>(Place::List)};
};

TEST_F(ListScreen, ListsOfMadeTemplatesShowTheirRows) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Lists", TemplateShape::Screen, TwoLists::bindings, ComponentTypeOf<UIObject>());
  Object& screen = made.Instantiate(&root.object);
  TwoLists lists;
  BindParts(lists, *screen.Get<UIObject>());
  for (UIAbtractListComponent* list : {static_cast<UIAbtractListComponent*>(lists.few.Get()),
                                       static_cast<UIAbtractListComponent*>(lists.many.Get())})
    list->ItemFactory = std::make_shared<ItemDataFactory<TextRow>>();
  lists.few->SetDataList(Numbers(0, 9));
  lists.many->SetDataList(Numbers(0, 9999));
  Frame(5);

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
  EXPECT_LT(lists.many->ShowItemList().size(), 15u);
  Ref<ScrollView> around = lists.many->scrollView;
  around->SetDragAmount(0, 1);
  Frame(3);
  EXPECT_EQ(RowOf(lists.many->ShowItemList().back().get()).shown, "9999");
  expectAColumn(lists.many->ShowItemList(), *around);
}

struct OneList {
  Ref<UIReuseGridListComponent> list;
  static constexpr Binding bindings[] = {Bind<&OneList::list>(Place::List)};
};
class SayingRow : public ItemRow<SayingRow, std::string> {
 public:
  Ref<Label> saying;
  static constexpr Binding bindings[] = {Bind<&SayingRow::saying>()};

 protected:
  void Show(std::string& text) override { saying->SetText(text); }
};

TEST_F(ListScreen, AHighRowComesIntoViewOnce) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Sayings", TemplateShape::Screen, OneList::bindings, ComponentTypeOf<UIObject>());
  OneList screen;
  BindParts(screen, *made.Instantiate(&root.object).Get<UIObject>());
  UIReuseGridListComponent& list = *screen.list;
  list.ItemFactory = std::make_shared<ItemDataFactory<SayingRow>>();
  std::vector<std::string> sayings(30, "short");
  for (int32_t line = 0; line < 10; line++) sayings[12] += "\nlong";
  list.SetDataList(MakeDataList(sayings));
  Frame(5);
  const float low = list.cellHeight;
  auto topRow = [&] {
    return std::ranges::min(list.ShowItemList(), {}, [](const ItemDataPtr& item) { return item->Index(); })
        ->Index();
  };
  int32_t top = 0;
  for (; list.cellHeight == low && top < 12; Frame(3)) {
    top = topRow();
    list.scrollView->MoveRelative({0, 30, 0});
  }
  const float high = list.cellHeight;
  EXPECT_GT(high, low * 2);
  for (int32_t frame = 0; frame < 10; frame++, Frame()) {
    EXPECT_EQ(list.cellHeight, high);
    EXPECT_NEAR(topRow(), top, 1) << "the view has leapt away";
  }
  list.SetDataList(MakeDataList(std::vector<std::string>(30, "short")));
  Frame(5);
  EXPECT_EQ(list.cellHeight, low);
}

struct TabsAndLines {
  Ref<UIToggleGroup> tabs;
  Ref<IconPropertyLabel> gold;
  Ref<ProgressComponent> energy;
  static constexpr Binding bindings[] = {
      Bind<&TabsAndLines::tabs>(Place::Body, "World|Alliance"),
      Bind<&TabsAndLines::gold>(Place::Body, "Gold"),
      Bind<&TabsAndLines::energy>(),
  };
};

TEST_F(ListScreen, TabsAndLinesOfMadeTemplatesWork) {
  RegisterPlainParts();
  Template& made =
      MakeTemplate("Parts", TemplateShape::Screen, TabsAndLines::bindings, ComponentTypeOf<UIObject>());
  Object& screen = made.Instantiate(&root.object);
  EXPECT_TRUE(CheckTemplate(screen, TabsAndLines::bindings).empty());
  TabsAndLines parts;
  BindParts(parts, *screen.Get<UIObject>());
  Frame(2);
  int32_t chosen = -1;
  parts.tabs->onSelect.Add([&](Object&, int32_t index, bool) { chosen = index; });
  Tap(Vector2(parts.tabs->options[1]->object.Position()) * 540.0f);
  EXPECT_EQ(chosen, 1);
  parts.gold->SetContent("gold", "Gold", "12");
  EXPECT_EQ(parts.gold->valueLbl->Text(), "12");
  parts.energy->SetVaule(0.5f, "50/100");
  EXPECT_EQ(parts.energy->progressBar->Value(), 0.5f);
}

}  // namespace HotFix_Project
