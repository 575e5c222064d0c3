/*
 * Finds which cells of the grid the panel overlaps and gives just those a row. ValidateData sizes
 * the widget and then fills; FillViewContent compares the touched cells with lastRange, recycles
 * rows that have left and sets up those that are new. GridCells does the arithmetic between index,
 * cell and place, while the widget's size and pivot decide where the grid lies around this object.
 * So the widget must have its size before cells are looked up or rows are placed.
 */
#include "ui/lists/UIReuseGridListComponent.h"

#include "engine/base/Text.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// A part of the interface as a rectangle in another one's space.
Rect RectIn(const Object& space, const UIRect& rect) {
  Corners corners = rect.LocalCorners();
  Matrix toSpace = SpaceToSpace(rect.object, &space);
  Vector2 low(TransformPoint(toSpace, corners[0])), high(TransformPoint(toSpace, corners[2]));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace

void UIReuseGridListComponent::Describe(Fields& fields) {
  UIBaseReuseListComponent::Describe(fields);
  fields("arrangement", arrangement, {"Horizontal", "Vertical"});
  fields("pivot", pivot, pivotNames);
  fields("columnLimit", columnLimit);
  fields("cellWidth", cellWidth);
  fields("cellHeight", cellHeight);
}

void UIReuseGridListComponent::Init() {
  UIBaseReuseListComponent::Init();
  widget = &object.GetOrAdd<Widget>();
  widget->SetSize(0, 0);
  widget->SetRawPivot(pivot);
  lastRange = {};
}

GridCells UIReuseGridListComponent::Cells() const {
  return {arrangement, std::max(columnLimit, 1), Count(), {cellWidth, cellHeight}};
}

void UIReuseGridListComponent::SizeWidget() {
  GridCells::Cell extent = Cells().Extent();
  auto length = [](float pitch, int64_t cells) {
    // Multiplied as double and then limited, so a huge grid ends at the largest int32 instead of
    // overflowing. The pitch loses its fraction first: three cells of 200.7 make 600.
    return SaturateToInt32(std::trunc(pitch) * static_cast<double>(cells));
  };
  widget->SetSize(length(cellWidth, extent.column), length(cellHeight, extent.row));
}

void UIReuseGridListComponent::ValidateData() {
  if (columnLimit == 0) columnLimit = INT32_MAX;
  // Comes before the fill, which reads the grid's rectangle from the widget.
  SizeWidget();
  ProposeForNewData();
  if (proposedIndex != NONE_SELECT_ITEM && !preventSelectionChange) reportProposed = true;
  if (Count() == 0) {
    RecyleAllShowItemData();
  } else {
    FillViewContent();
  }
}

void UIReuseGridListComponent::FillViewContent() {
  if (!ShouldFill()) return;
  shouldFillContent = false;
  if (!initDone) Init();
  ShowItemDataInOverlapRect();
}

void UIReuseGridListComponent::ShowItemDataInOverlapRect() {
  const GridCells cells = Cells();
  Rect grid = RectIn(object, *widget);
  Rect part = OverlopRect(grid, RectIn(object, *panel));
  part.x -= grid.x;
  part.y -= grid.y;
  GridCells::Range range = cells.Touched(part, {grid.width, grid.height});
  // While the same cells are touched, scrolling costs no more than this check; invalid data goes
  // on, because rows that stay need their new data too.
  if (!dataInvalid && range == lastRange) return;
  lastRange = range;
  noShowItemDataInView = true;

  // Gathered first, since recycling may change the list being walked. An index past the count
  // leaves too, which happens when the data has shrunk.
  std::vector<IItemData*> leaving;
  for (const ItemDataPtr& item : ShowItemList())
    if (item->Index() >= cells.count || !range.Contains(cells.CellOf(item->Index())))
      leaving.push_back(item.get());
  for (IItemData* item : leaving) RecyleShowItemData(*item);

  for (int64_t row = range.first.row; row <= range.last.row; row++) {
    for (int64_t column = range.first.column; column <= range.last.column; column++) {
      int64_t index = cells.IndexOf({column, row});
      // Ends this row of cells only; the next one is still tried. With 10 data in lines of 4
      // filled one after another, the third line stops after two.
      if (index >= cells.count) break;
      auto dataIndex = static_cast<int32_t>(index);
      IItemData* item = GetShowItemData(dataIndex);
      if (!item || dataInvalid) SetShowItemInfo(item ? *item : AddShowItemData(), dataIndex);
      noShowItemDataInView = false;
    }
  }
}

void UIReuseGridListComponent::SetShowItemInfo(IItemData& item, int32_t dataIndex) {
  if (item.Obj()) item.Obj()->SetActive(true);
  item.SetItemHost(this);
  item.SetIndex(dataIndex);
  item.SetData(GetData(dataIndex));
  if (bool selected = dataIndex == selectedIndex; item.Selected() != selected) item.SetSelected(selected);
  // Obj() is asked again, as the item may have got its object in the calls above.
  if (item.Obj()) item.Obj()->SetLocalPosition(CalculatePosition(dataIndex));
}

Vector3 UIReuseGridListComponent::CalculatePosition(int32_t index) {
  if (columnLimit == 0) columnLimit = 1;
  Vector2 place = Cells().Place(index);
  // Place counts from the top left corner, so another pivot moves the cells by its distance from
  // there. A centred grid of 800 by 600 shifts them by -400 and +300.
  if (pivot != Pivot::TopLeft && widget) {
    Vector2 held = PivotOffset(pivot), size(widget->Width(), widget->Height());
    place += Vector2(-held.x, 1 - held.y) * size;
  }
  return Vector3(place, 0);
}

IItemData* UIReuseGridListComponent::ForceGetItemData(int32_t index) {
  if (IItemData* item = GetShowItemData(index)) return item;
  // Before Init there is no row to be had, and the caller gets null just as for an index outside
  // the data.
  if (index < 0 || index >= Count() || !initDone) return nullptr;
  IItemData& item = AddShowItemData();
  SetShowItemInfo(item, index);
  return &item;
}

// The row leaves again with the next cells that do.
void UIReuseGridListComponent::MoveToIndex(int32_t index, Pivot end) {
  // The spring needs a real object to aim at, so a datum out of view gets its row first.
  IItemData* item = scrollView ? ForceGetItemData(index) : nullptr;
  if (item && item->Obj()) UIUtil::SpringInView(*scrollView, *item->Obj(), end, false, {});
}
void UIReuseGridListComponent::MoveToIndex(int32_t index) {
  IItemData* item = scrollView ? ForceGetItemData(index) : nullptr;
  if (item && item->Obj()) UIUtil::SpringInView(*scrollView, *item->Obj());
}

// Other things on the same scroll view stay where they are.
void UIReuseGridListComponent::BeginView() {
  if (object.Parent() == &scrollView->object && scrollView->object.ChildCount() == 1) ResetScrollView();
}

void UIReuseGridListComponent::ResetScrollView() {
  if (scrollView) scrollView->ResetPosition();
}

std::vector<Object*> UIReuseGridListComponent::GetChildList() const {
  std::vector<Object*> children;
  for (Object* child : object.Children())
    if (child->IsActive() && !child->IsBeingDestroyed()) children.push_back(child);
  return children;
}

void UIReuseGridListComponent::ResetItemPos(bool) {
  if (!initDone || dataInvalid) return;
  SizeWidget();
  // What a person reads stays: the view goes with the first row in it.
  const IItemData* read = GetShowItemData(static_cast<int32_t>(Cells().IndexOf(lastRange.first)));
  const Object* row = read ? read->Obj() : nullptr;
  const Vector3 before = row ? row->LocalPosition() : Vector3(0);
  for (const ItemDataPtr& item : ShowItemList())
    if (item->Obj()) item->Obj()->SetLocalPosition(CalculatePosition(item->Index()));
  lastRange = {};
  shouldFillContent = true;
  if (!scrollView) return;
  scrollView->InvalidateBounds();
  // Moves the content by as much as the row has shifted, the other way. If cells grow from 100 to
  // 150, row 10 goes from -1000 to -1500, and +500 puts it back where it was on screen.
  if (row) scrollView->MoveRelative(before - row->LocalPosition());
  // Comes after the move, which may have gone past an end of the smaller or larger grid.
  if (scrollView->restrictWithinPanel) scrollView->KeepInView();
}

// Places by position in the list, not by data index, so objects left out of it leave no gap.
void UIReuseGridListComponent::ResetItemPos(const std::vector<Object*>& list) {
  for (size_t i = 0; i < list.size(); i++)
    list[i]->SetLocalPosition(CalculatePosition(static_cast<int32_t>(i)));
}

}  // namespace HotFix_Project
