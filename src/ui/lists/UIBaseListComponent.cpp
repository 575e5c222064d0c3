/*
 * Shows a data list with one row per datum and keeps surplus rows hidden for reuse. Setting or
 * invalidating data mostly just marks it; ValidateData, run from Update or LateUpdate, then builds
 * rows in portions over several frames, places them, commits the selection and tells the
 * listeners. Focus is the row nearest to a point in the view: it is followed while the clip moves,
 * and settled by TriggerFocusEvent when gliding or a spring ends. With a centring component,
 * clicks move the view and the selection comes back through OnCenterChild.
 */
#include "ui/lists/UIBaseListComponent.h"

#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/kit/Containers.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"
#include "ui/lists/RowLayout.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr int32_t creationBudget = 33;  // milliseconds in a frame
constexpr float focusSpring = 5;
constexpr float restingShare = 0.3f;  // of a row: less left to glide than this counts as rest

// Cuts towards zero: 2.9 gives 2 and -2.9 gives -2.
int32_t Truncated(float value) { return static_cast<int32_t>(value); }

// The one that a scroll view moves along. The point of focus makes sense for one axis only.
int AxisOf(const ScrollView& view) {
  // The result is used as an index into vectors: 0 for x, 1 for y.
  if (view.movement == ScrollView::Movement::Horizontal) return 0;
  if (view.movement == ScrollView::Movement::Vertical) return 1;
  throw std::logic_error("Focus is not implemented for a scroll view that moves freely");
}

}  // namespace

void UIBaseListComponent::Describe(Fields& fields) {
  UIAbtractListComponent::Describe(fields);
  fields("container", container);
  fields("dragArea", dragArea);
  fields("requireSeletion", requireSelection);
  fields("focusWhenDragDone", focusWhenDragDone);
  fields("raiseEventToParentCpt", raiseEventToParentCpt);
  fields("center", center);
  fields("customCenter", customCenter);
}

void UIBaseListComponent::OnStart() {
  // ValidateData may have begun the list already; a second Init would clear the rows and add the
  // handlers twice.
  if (!initDone) Init();
}

void UIBaseListComponent::Init() {
  if (!container) container = object.Get<WidgetContainer>();
  // Must come before Begin, which reads requireSelection to choose the starting index.
  if (center) requireSelection = true;
  Begin(container ? container->object : object, dragArea);
  if (center) {
    // Recentres before the handler is added, so this first centring proposes no selection.
    center->Recenter();
    center->onCenter.Add({this, &UIBaseListComponent::OnCenterChild});
  }
  focusIndex = NONE_SELECT_ITEM;
  if (!scrollView) return;
  if (DrawPanel* panel = scrollView->Panel()) panel->ClipMoved.Add({this, &UIBaseListComponent::OnClipMove});
  scrollView->onMomentumMove.Add({this, &UIBaseListComponent::OnMomentumMove});
}

void UIBaseListComponent::OnDestroy() {
  UIAbtractListComponent::OnDestroy();
  // Rows are held by shared pointers and may outlive the list, so they must not keep pointing to
  // it.
  for (const ItemDataPtr& item : itemList) item->SetItemHost(nullptr);
  if (center) center->onCenter.Remove({this, &UIBaseListComponent::OnCenterChild});
  if (!scrollView) return;
  if (DrawPanel* panel = scrollView->Panel())
    panel->ClipMoved.Remove({this, &UIBaseListComponent::OnClipMove});
  scrollView->onMomentumMove.Remove({this, &UIBaseListComponent::OnMomentumMove});
  if (SpringPanel* spring = scrollView->object.Get<SpringPanel>())
    spring->onFinished.Remove({this, &UIBaseListComponent::TriggerFocusEvent});
}

void UIBaseListComponent::Dispose() {
  // The list is emptied before the rows are destroyed, so code that runs meanwhile finds no
  // half-destroyed rows in it.
  for (const ItemDataPtr& item : std::exchange(itemList, {})) DestroyRow(item);
  nextItemIndex = lastActiveItemNum = 0;
  KeepTouch();
}

// Data

void UIBaseListComponent::SetDataList(ItemDataList data) {
  dataList = std::move(data);
  // Lets the next focus event fire even if the same index is in focus, since another datum may
  // stand there.
  forceFocus = true;
  InvalidateData();
  // A null list is taken in without waiting for an update, so its rows vanish at once if the list
  // has begun or is active.
  if (!dataList) ValidateData();
}

void UIBaseListComponent::InvalidateData() {
  dataInvalid = true;
  // Binding starts over from the first row, also when an earlier build was only half done.
  nextItemIndex = 0;
}

void UIBaseListComponent::Update() {
  ValidateData();
  // A row may change the list.
  for (size_t i = 0; i < itemList.size(); i++) {
    // The copy keeps the row alive if its own update takes it out of itemList, as Dispose would.
    ItemDataPtr item = itemList[i];
    if (item->Data()) item->ItemUpdate();
  }
  KeepTouch();
}

// A window that comes after the frame's updates has its rows all the same.
void UIBaseListComponent::LateUpdate() {
  // Only for a build that hasn't started: one that is under way waits for the next Update, so a
  // frame doesn't create two portions.
  if (dataInvalid && nextItemIndex == 0) ValidateData();
}

void UIBaseListComponent::ValidateData() {
  if (!initDone) {
    // The data stays marked as invalid and is tried again in a later update, once the object is
    // active.
    if (!object.IsActiveInScene()) return;
    Init();
  }
  bool hasNewData = dataInvalid;
  if (hasNewData) {
    // While rows are still to come, dataInvalid stays set, and neither the selection nor the
    // listeners are touched.
    if (CreateItemData()) return;
    dataInvalid = false;
    if (Count() == 0) focusIndex = NONE_SELECT_ITEM;
    ProposeForNewData();
    // Told even when the index is the same, because the datum behind it may be another.
    reportProposed = true;
  } else if (proposedIndex == NONE_COMMIT_ITEM) {
    return;
  }
  CommitSelection();
  if (hasNewData) TellNewData();
}

// Returns true while rows are missing. With 25 data and 10 rows a frame, the first call creates
// rows 0 to 9, the second binds 9 again and creates 10 to 19, and the third binds 19 again,
// creates 20 to 24 and returns false. Binding existing rows doesn't count towards the portion.
bool UIBaseListComponent::CreateItemData() {
  const int32_t count = Count(), had = ItemCount();
  int32_t created = 0;
  for (; nextItemIndex < count; nextItemIndex++) {
    if (nextItemIndex < ItemCount()) {
      IItemData& item = *itemList[static_cast<size_t>(nextItemIndex)];
      if (item.Obj()) item.Obj()->SetActive(true);
      BindRow(item, nextItemIndex);
      continue;
    }
    double start = Time().RealTime();
    ItemDataPtr item = CreateRow();
    BindRow(*item, nextItemIndex);
    // The first row created is timed, and the portion follows from it: 4 ms gives 33 / 4 = 8 rows,
    // less than 1 ms counts as 1 and gives 33, and 40 ms still gives 1.
    if (createItemNumFrame < 0) {
      auto taken = static_cast<int32_t>((Time().RealTime() - start) * 1000 + 1e-6);
      createItemNumFrame = std::max(creationBudget / std::max(taken, 1), 1);
    }
    if (item->Obj()) AttachChild(*rowParent, *item->Obj());
    itemList.push_back(std::move(item));
    // The last one is bound once more when the next frame goes on.
    if (++created == createItemNumFrame) break;
  }
  // Surplus rows lose their datum, which is how the other methods tell them from rows in use, and
  // wait hidden for longer data.
  for (int32_t i = count; i < had; i++) {
    IItemData& item = *itemList[static_cast<size_t>(i)];
    item.SetData(nullptr);
    item.SetSelected(false);
    HideRow(item);
  }
  const int32_t before = std::exchange(lastActiveItemNum, nextItemIndex);
  const bool isDone = nextItemIndex >= count;
  // As many rows as before may differ in size.
  if (isDone || before != nextItemIndex) ResetItemPos(false);
  // Measured only when the last row is in place; the bounds of a portion would look like shrunken
  // content.
  if (isDone) KeepInView();
  return !isDone;
}

// The view may be where no row is any more, when they are fewer or smaller or had all been gone.
void UIBaseListComponent::KeepInView() {
  if (!scrollView) return;
  scrollView->InvalidateBounds();
  const Vector2 now(scrollView->ContentBounds().extents), before = std::exchange(contentExtents, now);
  const bool hasLess = now.x < before.x || now.y < before.y;
  // Extents going from 300 to 180, or from nothing to 200, bring the view back in; growth from 180
  // to 300 leaves it alone, and so does empty content.
  if (now == Vector2(0) || !(hasLess || before == Vector2(0))) return;
  if (scrollView->restrictWithinPanel) scrollView->KeepInView();
}

IItemData* UIBaseListComponent::GetItemData(int32_t index) const {
  return index >= 0 && index < ItemCount() ? itemList[static_cast<size_t>(index)].get() : nullptr;
}

// An index without a row, such as -1, refreshes all rows. Nothing happens while new data waits,
// since each row in use is bound again then.
void UIBaseListComponent::Refresh(int32_t index) {
  if (dataInvalid) return;
  if (IItemData* item = GetItemData(index)) {
    item->ItemRefresh();
    return;
  }
  for (size_t i = 0; i < itemList.size(); i++) ItemDataPtr(itemList[i])->ItemRefresh();
}

void UIBaseListComponent::Refresh(const Datum& data) {
  if (!data || dataInvalid) return;
  // A datum that isn't in the list gives -1 and so no row: unlike the overload with an index, this
  // one then refreshes nothing.
  if (IItemData* item = GetItemData(GetDataIndex(data))) item->ItemRefresh();
}

// Selection

void UIBaseListComponent::SetSelectIndex(int32_t index) {
  if (center) {
    IItemData* item = GetItemData(index);
    center->CenterOn(item ? item->Obj() : nullptr, false);
  }
  // Comes after the centring, so a report that OnCenterChild may have asked for meanwhile is taken
  // back.
  ProposeSelection(index, false);
}

void UIBaseListComponent::SelectRow(int32_t index, bool selected) {
  // The test against Count leaves out surplus rows: with 3 data and 5 rows, index 4 selects
  // nothing.
  IItemData* item = index < Count() ? GetItemData(index) : nullptr;
  if (item) item->SetSelected(selected);
}

void UIBaseListComponent::BeforeSelectionIsTold(int32_t index) {
  IItemData* item = index < Count() ? GetItemData(index) : nullptr;
  if (center && item) center->CenterOn(item->Obj(), false);
}

void UIBaseListComponent::OnRowClick(IItemData& item) {
  if (center) {
    // The centring component calls OnCenterChild, which proposes the index of this row.
    center->CenterOn(item.Obj());  // the selection follows
  } else {
    UIAbtractListComponent::OnRowClick(item);
  }
}

void UIBaseListComponent::OnCenterChild(Object* centered) {
  if (!centered) return;
  for (const ItemDataPtr& item : itemList) {
    if (item->Obj() != centered) continue;
    if (item->Data()) ProposeSelection(item->Index(), true);
    return;
  }
}

bool UIBaseListComponent::TouchAreaIsOn() const { return dragArea && dragArea->IsActiveInScene(); }

// Focus

void UIBaseListComponent::ResetScroll() {
  if (scrollView) scrollView->ResetPosition();
}

Vector3 UIBaseListComponent::CalcFocusCenter() const {
  if (customCenter) return customCenter->Position();
  if (!scrollView || !scrollView->Panel()) return Vector3(0);
  Corners corners = scrollView->Panel()->WorldCorners();
  // Corners 0 and 2 lie opposite each other, so (0, 0) and (200, 100) give (100, 50), in world
  // space.
  return (corners[0] + corners[2]) / 2.0f;
}

int32_t UIBaseListComponent::CalcFocusedIndex(float factor) {
  // Rows with a datum stand at the front of itemList, so their number is also the end of the
  // search.
  auto count = static_cast<int32_t>(
      std::ranges::count_if(itemList, [](const ItemDataPtr& item) { return bool(item->Data()); }));
  if (count == 0 || !scrollView) return NONE_SELECT_ITEM;
  const int axis = AxisOf(*scrollView);
  const Object& panel = scrollView->object;
  auto place = [&](Vector3 point) { return panel.PointToLocal(point)[axis]; };
  // Places count the way that the rows run, which is mostly to the right, but down.
  const bool runsBack = place(GetItemData(count - 1)->ItemCenter()) < place(GetItemData(0)->ItemCenter());
  // Turns the sign where needed, so that places grow with the index.
  auto way = [&](Vector3 point) { return Truncated(runsBack ? -place(point) : place(point)); };
  const int32_t focus = way(CalcFocusCenter());
  for (int32_t i = 0; i < count; i++) {
    IItemData& item = *itemList[static_cast<size_t>(i)];
    if (!item.Data()) continue;
    // Each row claims the stretch around its middle, scaled by factor. With rows of 100 whose
    // middles are at 0, 100 and 200, a focus at 130 falls between 50 and 150 and gives row 1.
    // Beyond the ends the first or last row counts: 500 gives row 2. A factor below 1 leaves gaps
    // between rows, and a focus in one of them gives -1.
    int32_t middle = way(item.ItemCenter()), half = Truncated(GetItemDataSize(i)[axis] * 0.5f * factor);
    bool isBeforeEnd = focus < middle + half, isAfterStart = focus >= middle - half;
    if ((isBeforeEnd || i == count - 1) && (isAfterStart || i == 0)) return i;
  }
  return NONE_SELECT_ITEM;
}

void UIBaseListComponent::OnClipMove(DrawPanel&) {
  // Runs on each move of the clip, so the search is skipped when nobody needs its result.
  if (OnFocusItemChangeAction.Empty() && OnItemFocusAction.Empty() && !focusWhenDragDone) return;
  int32_t index = CalcFocusedIndex(1);
  if (index < 0 || index == focusIndex) return;
  focusIndex = index;
  OnFocusItemChangeAction(index, Datum(GetItemData(index)->Data()));
}

void UIBaseListComponent::OnMomentumMove() {
  // Views that move otherwise are left out, since AxisOf throws for them.
  if (!focusWhenDragDone || !scrollView || scrollView->movement > ScrollView::Movement::Vertical) return;
  Vector3 momentum = scrollView->CurrentMomentum();
  // Works on a copy of the momentum, so the view's own glide isn't slowed.
  Vector3 way = SpringDampen(momentum, scrollView->dampenStrength, Time().unscaledDelta);
  const int axis = AxisOf(*scrollView);
  float step = TransformDirection(scrollView->object.ToLocal(), way)[axis];
  // A row 100 long sets the limit at 30.
  if (step < restingShare * GetItemDataSize(focusIndex)[axis]) TriggerFocusEvent();
}

void UIBaseListComponent::TriggerFocusEvent() {
  int32_t before = std::exchange(focusIndex, CalcFocusedIndex(1));
  IItemData* item = GetItemData(focusIndex);
  if (item && !OnItemFocusAction.Empty() && (focusIndex != before || forceFocus)) {
    // Cleared before the listener is called, so one that sets new data can raise it again.
    forceFocus = false;
    OnItemFocusAction(item->Index(), Datum(item->Data()));
  }
  // Draws the focused row exactly to the point of focus. No further focus event is asked for, or
  // each spring would start the next one.
  if (focusWhenDragDone && focusIndex != NONE_SELECT_ITEM) MoveToIndex(focusIndex, true, false, false);
}

void UIBaseListComponent::MoveToIndex(int32_t index, bool selected, bool instant, bool triggerFocus) {
  if (!scrollView) {
    LogError("Calling MoveToIndex need ScrollView component");
    return;
  }
  IItemData* item = GetItemData(index);
  if (!item) return;
  Object& panel = scrollView->object;
  // The way from the row's middle to the point of focus, in the panel's space: a focus at y -100
  // and a row at -250 give +150. An axis that the view can't move along is set to 0 below.
  Vector3 way = panel.PointToLocal(CalcFocusCenter()) - panel.PointToLocal(item->ItemCenter());
  if (!scrollView->CanMoveHorizontally()) way.x = 0;
  if (!scrollView->CanMoveVertically()) way.y = 0;
  if (instant) {
    scrollView->MoveRelative(way);
    focusIndex = index;
    // An instant move can overshoot the content at either end, so the view is held within its
    // bounds before focus is worked out.
    if (scrollView->restrictWithinPanel) scrollView->RestrictWithinBounds(true);
    if (triggerFocus) TriggerFocusEvent();
  } else {
    SpringPanel& spring = SpringPanel::Begin(panel, panel.LocalPosition() + way, focusSpring);
    if (triggerFocus) spring.onFinished.Add({this, &UIBaseListComponent::TriggerFocusEvent});
  }
  // Proposed at once, even if the spring is still under way; the next update commits and reports
  // it.
  if (selected) ProposeSelection(index, true);
}

// Grids and tables

namespace {

// Of an object that is shown, or has been hidden itself and not with one above it.
template <class Layout>
void FollowContent(const Ref<Layout>& layout, bool changed) {
  if (layout && changed) layout->repositionNow = true;
}

}  // namespace

// Cells of a grid are all of one size, so the index doesn't matter.
Vector2 UIGridListComponent::GetItemDataSize(int32_t) { return RowSize<Grid>(container, nullptr); }
// With false the rows are placed before the call returns, which CreateItemData needs because it
// measures the content right after; with true only a flag is set.
void UIGridListComponent::ResetItemPos(bool asyncMode) { LayOut<Grid>(container, asyncMode); }

// An index without a row has size 0.
Vector2 UITableListComponent::GetItemDataSize(int32_t index) {
  return RowSize<Table>(container, GetItemData(index));
}
void UITableListComponent::ResetItemPos(bool asyncMode) { LayOut<Table>(container, asyncMode); }

void UIGridLayoutContentComponent::Describe(Fields& fields) { fields("grid", grid); }
void UIGridLayoutContentComponent::OnEnable() { FollowContent(grid, object.IsActive()); }
// If only an object above is hidden, this one's own flag stays true and no new layout is asked
// for.
void UIGridLayoutContentComponent::OnDisable() { FollowContent(grid, !object.IsActive()); }
void UITableLayoutContentComponent::Describe(Fields& fields) { fields("table", table); }
void UITableLayoutContentComponent::OnEnable() { FollowContent(table, object.IsActive()); }
void UITableLayoutContentComponent::OnDisable() { FollowContent(table, !object.IsActive()); }

void UIBaseComponent::Describe(Fields& fields) { fields("rect", rect); }

}  // namespace HotFix_Project
