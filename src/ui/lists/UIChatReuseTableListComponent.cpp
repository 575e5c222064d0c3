/*
 * Stacks rows of differing size in one line, with consecutive data indices from head to tail. A
 * row gets its datum, is measured and is then set against its neighbour, so places are known for
 * the shown rows only. New data leaves the head row where it is if its datum still exists, and
 * otherwise starts from the last datum. Filling adds rows at both ends until the end row lies
 * beyond the view or the data ends. Scrolling to an end makes the rows there first, since the
 * glide needs a place to aim at.
 */
#include "ui/lists/UIChatReuseTableListComponent.h"

#include <utility>

#include "engine/base/Text.h"
#include "engine/kit/DrawPanel.h"
#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr int32_t SCROLL_COUNT = 5;  // rows: what is further away is shown anew instead of row by row
constexpr float springStrength = 13;

Vector2 SizeInWorld(const Object& content) { return Vector2(AbsoluteWidgetBounds(content).extents) * 2.0f; }

}  // namespace

void UIChatReuseTableListComponent::Describe(Fields& fields) {
  UIBaseReuseListComponent::Describe(fields);
  fields("direction", direction, {"Down", "Up"});
  fields("TableHorizontal", TableHorizontal);
  fields("pivot", pivot, pivotNames);
  fields("cellAlignment", cellAlignment, pivotNames);
  fields("hideInactive", hideInactive);
  fields("padding", padding);
}

// Data

void UIChatReuseTableListComponent::ValidateData() {
  if (Count() == 0) {
    RecyleAllShowItemData();
    return;
  }
  // The head row is the anchor. If it showed index 3 and five data were put before it, its datum
  // is found at 8: the rows become 8, 9 and so on without moving, and a selected index 2 becomes
  // 7.
  const IItemData* head = GetHeadShowItemData();
  int32_t index = head ? GetDataIndex(head->Data()) : -1;
  if (index < 0) {
    ShowItemsToDataTail();
    OnOverrideDataValidateComplete();
    return;
  }
  if (int32_t way = index - head->Index()) {
    ReSetItemIndex(index, 1);
    if (selectedIndex >= 0) selectedIndex += way;
  }
  FitToData();
}

// The rows behind the first one may have other data now, or none.
void UIChatReuseTableListComponent::FitToData() {
  const IItemData* before = nullptr;
  bool moved = false;
  // A copy, because recycling takes rows out of the line that this walks through.
  for (const ItemDataPtr& item : std::vector<ItemDataPtr>(ShowItemList().begin(), ShowItemList().end())) {
    int32_t index = item->Index();
    if (index >= Count()) {
      RecyleShowItemData(*item);
      continue;
    }
    // From the first changed datum on, later rows are set again even if their own is the same,
    // since their places depend on the sizes before them.
    moved = moved || item->Data() != GetData(index);
    if (moved) {
      SetItemDataInfo(*item, before, index, -1);
    } else if (item->Selected() != (index == selectedIndex)) {
      item->SetSelected(index == selectedIndex);
    }
    before = item.get();
  }
  // Rows may be needed that the view, still beyond the new end, does not ask for.
  const int along = TableHorizontal ? 0 : 1;
  // If 20 data shrink to 12 while 10 to 19 are shown, only 10 and 11 are left, and 9, 8 and so on
  // come in before them. The head index falls with each turn, so this ends at 0 at the latest.
  while (GetHeadShowItemData() && GetHeadShowItemData()->Index() > 0 &&
         SizeInWorld(object)[along] < ViewSize()[along])
    ShowPrevItem();
}

void UIChatReuseTableListComponent::FillViewContent() {
  if (!ShouldFill() || !panel || dataInvalid) return;
  // Cleared before the work, so that a request made during it stands for the next fill.
  shouldFillContent = false;
  if (Count() == 0) return;
  // Before growing, because CanGrow goes by where the end rows stand.
  if (std::exchange(shouldStack, false)) StackAgain();
  bool grown = false;
  for (; CanGrow(false); grown = true) ShowPrevItem();
  for (; CanGrow(true); grown = true) ShowNextItem();
  if (grown && scrollView) scrollView->InvalidateBounds();

  std::vector<const IItemData*> before = std::exchange(visible, {});
  bool changed = false;
  for (const ItemDataPtr& item : ShowItemList()) {
    bool isVisible = IsItemDataInView(item.get());
    if (isVisible) visible.push_back(item.get());
    changed = changed || isVisible != (std::ranges::find(before, item.get()) != before.end());
  }
  noShowItemDataInView = visible.empty();
  if (changed) OnViewContentChanged();
}

void UIChatReuseTableListComponent::ResetItemPos(bool) { shouldStack = shouldFillContent = true; }

// What a person reads stays: the others make room for it.
void UIChatReuseTableListComponent::StackAgain() {
  const auto& rows = ShowItemList();
  auto place = [&](size_t row, size_t base, int32_t dir) {
    Object& moved = *rows[row]->Obj();
    moved.SetLocalPosition(CalculateNextPosition(moved, rows[base]->Obj(), CalculateDirretction(dir)));
  };
  // The first row in view stays fixed, or the last row if none is in view. With row 2 fixed, 1 is
  // set against 2 and 0 against 1, then 3 against 2 and 4 against 3, so each base is already in
  // place.
  size_t read = 0;
  while (read + 1 < rows.size() && !IsItemDataInView(rows[read].get())) read++;
  for (size_t i = read; i-- > 0;) place(i, i + 1, 1);
  for (size_t i = read + 1; i < rows.size(); i++) place(i, i - 1, -1);
  if (scrollView) scrollView->InvalidateBounds();
}

// Until the row at that end lies beyond the view. After a long leap all rows may still lie before it.
bool UIChatReuseTableListComponent::CanGrow(bool atTail) const {
  IItemData* end = atTail ? GetTailShowItemData() : GetHeadShowItemData();
  if (!end || !panel || end->Index() == (atTail ? Count() - 1 : 0)) return false;
  if (IsItemDataInView(end)) return true;
  const int along = TableHorizontal ? 0 : 1;
  Corners corners = panel->WorldCorners();
  // Tells on which side of the view the hidden end row lies. A tail of a list going down that is
  // 300 above the middle has been passed, and more rows are needed; one below the middle closes
  // the view off.
  float ahead = end->ItemCenter()[along] - (corners[0][along] + corners[2][along]) / 2;
  return GrowsUpwards(atTail ? direction : CalculateDirretction(1)) ? ahead < 0 : ahead > 0;
}

void UIChatReuseTableListComponent::ShowPrevItem() {
  const IItemData* base = GetHeadShowItemData();
  if (!base || base->Index() <= 0) return;
  int32_t index = base->Index() - 1;
  // The base was read beforehand: once the row is added, the head is the new one.
  SetItemDataInfo(AddShowItemDataBeforeHead(), base, index, 1);
}

void UIChatReuseTableListComponent::ShowNextItem() {
  const IItemData* base = GetTailShowItemData();
  if (!base || base->Index() >= Count() - 1) return;
  int32_t index = base->Index() + 1;
  SetItemDataInfo(AddShowItemDataAfterTail(), base, index, -1);
}

void UIChatReuseTableListComponent::ShowItemsToDataTail() {
  RecyleAllShowItemData();
  if (Count() == 0) return;
  SetItemDataInfo(AddShowItemData(), nullptr, Count() - 1, 1);
  // CanGrow asks whether the end row is in view, so the view goes to this single row first. It is
  // reset again afterwards because the content has become longer.
  ResetScrollView(EndOf(true));
  while (CanGrow(false)) ShowPrevItem();
  AutoResetScrollView(EndOf(true));
}

void UIChatReuseTableListComponent::ShowItemsFromDataFront() {
  RecyleAllShowItemData();
  if (Count() == 0) return;
  SetItemDataInfo(AddShowItemData(), nullptr, 0, 1);
  ResetScrollView(EndOf(false));
  while (CanGrow(true)) ShowNextItem();
  AutoResetScrollView(EndOf(false));
}

void UIChatReuseTableListComponent::SetItemDataInfo(IItemData& item, const IItemData* baseItem,
                                                    int32_t dataIndex, int32_t dir) {
  Object* row = item.Obj();
  // The row is active and has its datum before it is laid out and measured, as its place depends
  // on its size.
  if (row) row->SetActive(true);
  item.SetItemHost(this);
  item.SetData(GetData(dataIndex));
  // A reused row may bring the selected state of its earlier datum along.
  if (bool selected = dataIndex == selectedIndex; item.Selected() != selected) item.SetSelected(selected);
  if (row) {
    TheLayout().FollowBelow(*row);  // it is as high now as what it has just got
    row->SetLocalPosition(
        CalculateNextPosition(*row, baseItem ? baseItem->Obj() : nullptr, CalculateDirretction(dir)));
  }
  item.SetIndex(dataIndex);
}

// Places

UIChatReuseTableListComponent::Direction UIChatReuseTableListComponent::CalculateDirretction(
    int32_t dir) const {
  // 1 leads towards lower indices, against the direction of the list; other values lead along it.
  if (dir != 1) return direction;
  return direction == Direction::Down ? Direction::Up : Direction::Down;
}

// Down is below, but to the right.
bool UIChatReuseTableListComponent::GrowsUpwards(Direction side) const {
  // Vertical Up and horizontal Down go towards larger coordinates, the other two towards smaller
  // ones.
  return TableHorizontal == (side == Direction::Down);
}

Vector3 UIChatReuseTableListComponent::CalculateNextPosition(const Object& row, const Object* base,
                                                             Direction side) const {
  const Bounds own = WidgetBounds(row, !hideInactive);
  const Vector2 size = Vector2(own.extents) * 2.0f, aligned = PivotOffset(cellAlignment);
  // Without a base the aligned point of the box lies at the origin: top left with 100 by 40 gives
  // the corner (0, -40).
  Vector2 corner = -aligned * size;  // of the row's bottom left
  if (base) {
    const Bounds bounds = WidgetBounds(*base, !hideInactive);
    const Vector2 baseSize = Vector2(bounds.extents) * 2.0f;
    const Vector2 baseCorner = Vector2(base->LocalPosition()) + Vector2(bounds.Minimum());
    const int along = TableHorizontal ? 0 : 1;
    corner = baseCorner + padding + aligned * (baseSize - size);
    // With a base corner at -40, a padding of 10 and a height of 60, a row below gets -110: its
    // top is at -50, 10 under the base.
    corner[along] = baseCorner[along] +
                    (GrowsUpwards(side) ? baseSize[along] + padding[along] : -padding[along] - size[along]);
  }
  // A row's origin need not be the corner of its box, so the offset between them is taken off.
  return {corner - Vector2(own.Minimum()), row.LocalPosition().z};
}

void UIChatReuseTableListComponent::RepositionVariableSize(const std::vector<Object*>& children) {
  const Object* before = nullptr;
  for (Object* child : children) {
    child->SetLocalPosition(CalculateNextPosition(*child, before, direction));
    before = child;
  }
  if (pivot == Pivot::TopLeft || children.empty()) return;
  const Vector2 held = PivotOffset(pivot);
  // Measured once the children stand. A centre pivot and 200 by 100 give a shift of (-100, 50).
  const Vector2 size = Vector2(WidgetBounds(object).extents) * 2.0f;
  const Vector3 way(-held.x * size.x, (1 - held.y) * size.y, 0);
  for (Object* child : children) child->SetLocalPosition(child->LocalPosition() + way);
}

// Scrolling

Pivot UIChatReuseTableListComponent::EndOf(bool last) const {
  // Going Down, the last datum is at the bottom or right; going Up, at the top or left.
  bool isFar = last == (direction == Direction::Down);
  if (TableHorizontal) return isFar ? Pivot::Right : Pivot::Left;
  return isFar ? Pivot::Bottom : Pivot::Top;
}

Vector2 UIChatReuseTableListComponent::ViewSize() const {
  Corners corners = panel->WorldCorners();
  return Vector2(corners[2] - corners[0]);
}

void UIChatReuseTableListComponent::ResetScrollView(Pivot end) {
  if (!scrollView) return;
  scrollView->InvalidateBounds();
  Vector2 place = PivotOffset(end);
  // Drag amounts count from the top, pivot offsets from the bottom: Bottom has 0 and asks for 1.
  scrollView->SetDragAmount(place.x, 1 - place.y, false);
}

// Rows that do not fill the view stand at its start.
Pivot UIChatReuseTableListComponent::EndToShow(Pivot end) const {
  const int along = TableHorizontal ? 0 : 1;
  if (panel && ViewSize()[along] < SizeInWorld(object)[along]) return end;
  return TableHorizontal ? Pivot::Left : Pivot::Top;
}

void UIChatReuseTableListComponent::AutoResetScrollView(Pivot end) { ResetScrollView(EndToShow(end)); }

bool UIChatReuseTableListComponent::CanContentFillView() const {
  if (!panel || !scrollView) return false;
  Vector2 view = ViewSize(), content = SizeInWorld(scrollView->object);
  // One axis is enough, and content exactly as large as the view does not count.
  return view.y < content.y || view.x < content.x;
}

void UIChatReuseTableListComponent::ScrollToFront() {
  if (!initDone || dataInvalid || !scrollView || !GetHeadShowItemData()) return;
  // A head at index 5 gets its five rows one by one; at 6 the rows are made anew from datum 0.
  if (GetHeadShowItemData()->Index() > SCROLL_COUNT) {
    ShowItemsFromDataFront();
    ResetScrollView(EndOf(true));  // to come from there
  } else {
    while (GetHeadShowItemData()->Index() > 0) ShowPrevItem();
  }
  SpringScrollView(EndToShow(EndOf(false)));
}

void UIChatReuseTableListComponent::ScrollToTail() {
  if (!initDone || dataInvalid || !scrollView || !GetTailShowItemData()) return;
  // With 20 data, a tail at 15 gives 5 and adds rows 16 to 19; a tail at 14 gives 6 and starts
  // anew from the last datum.
  if (Count() - GetTailShowItemData()->Index() > SCROLL_COUNT) {
    ShowItemsToDataTail();
    ResetScrollView(EndOf(false));
  } else {
    while (GetTailShowItemData()->Index() < Count() - 1) ShowNextItem();
  }
  SpringScrollView(EndToShow(EndOf(true)));
}

void UIChatReuseTableListComponent::SpringScrollView(Pivot end) {
  if (!scrollView || !panel) return;
  const Bounds content = WidgetBounds(panel->object, object);
  const Vector2 low(content.Minimum()), size = Vector2(content.extents) * 2.0f;
  const Vector4 region = panel->FinalClipRegion();
  const Vector2 half = Vector2(region.z, region.w) / 2.0f;
  bool isLow = end == Pivot::Bottom || end == Pivot::Left;
  // Lines up the low edges or the high ones. For a view from -200 to 200 and content from -900 to
  // 100, Bottom gives 700 and Top gives 100.
  const Vector2 way = (isLow ? Vector2(region) - half : Vector2(region) + half - size) - low;
  const int along = TableHorizontal ? 0 : 1;
  Vector3 target = scrollView->object.LocalPosition();
  target[along] = static_cast<float>(RoundHalfToEven(target[along] + way[along]));
  SpringPanel::Begin(scrollView->object, target, springStrength);
}

}  // namespace HotFix_Project
