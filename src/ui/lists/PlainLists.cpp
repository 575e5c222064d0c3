/*
 * Builds the objects that carry lists in templates made from parts, one maker for the recycling
 * list and one for the others. The recycling list places its rows in cells, so a helper beside it
 * measures the rows in each LateUpdate and resizes the cells. The others leave the placing to a
 * Flow, which they get as their container.
 */
#include "ui/lists/PlainLists.h"

#include "engine/kit/Bindings.h"
#include "engine/kit/Containers.h"
#include "engine/kit/ScrollView.h"
#include "engine/kit/Style.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/lists/UIReuseGridListComponent.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Keeps a grid's cells as large as its rows, which know their height only when they show something.
class CellsFitRows : public Component {
 public:
  void LateUpdate() override {
    auto* list = object.Get<UIReuseGridListComponent>();
    // The largest width and height among the rows win, each by itself: rows 60 and 90 high with a
    // gap of 10 give cells 95 high.
    Vector2 cell(0);
    for (const ItemDataPtr& item : list->ShowItemList())
      if (const Widget* row = item->Obj() ? item->Obj()->Get<Widget>() : nullptr)
        cell = glm::max(cell, Vector2(row->Width(), row->Height() + Style::Current().distances.gap / 2));
    // Zero means that no row could be measured, and the old size stays. Without the second test
    // the list would be laid out anew in every frame.
    if (cell == Vector2(0) || cell == Vector2(list->cellWidth, list->cellHeight)) return;
    list->cellWidth = cell.x;
    list->cellHeight = cell.y;
    list->ResetItemPos(false);
  }
};

void MakeRecyclingList(Object& object, std::string_view) {
  object.Add<Widget>().SetRawPivot(Pivot::TopLeft);
  object.Add<CellsFitRows>();  // before the list fills its view
  auto& list = object.Add<UIReuseGridListComponent>();
  list.scrollView = object.GetAbove<ScrollView>();
  // One cell in a line, so that the list is a single column.
  list.columnLimit = 1;
}

template <class List>
void MakePlainList(Object& object, std::string_view) {
  object.Add<Widget>().SetRawPivot(Pivot::TopLeft);
  Flow& flow = object.Add<Flow>();
  flow.fillsView = true;
  flow.gap = Vector2(Style::Current().distances.gap / 2);
  List& list = object.Add<List>();
  // The list needs its Flow, so the Flow is added first.
  list.container = &flow;
  list.scrollView = object.GetAbove<ScrollView>();
}

}  // namespace

// Each list class needs its own instance of the template, because the maker adds that very class.
void RegisterPlainLists() {
  RegisterPartMaker(ComponentTypeOf<UIReuseGridListComponent>(), MakeRecyclingList);
  RegisterPartMaker(ComponentTypeOf<UIBaseListComponent>(), MakePlainList<UIBaseListComponent>);
  RegisterPartMaker(ComponentTypeOf<UIGridListComponent>(), MakePlainList<UIGridListComponent>);
  RegisterPartMaker(ComponentTypeOf<UITableListComponent>(), MakePlainList<UITableListComponent>);
}

}  // namespace HotFix_Project
