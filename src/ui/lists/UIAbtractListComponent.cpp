/*
 * Holds the part of a list that doesn't depend on how rows are placed: the selection, the making
 * and binding of rows, and the way of touches to scroll views. A derived class calls Begin once;
 * for new data it then calls ProposeForNewData, CommitSelection and TellNewData in this order, and
 * KeepTouch at the end of each update. Row events arrive in OnItemEvent and climb from list to
 * list through ListAround.
 */
#include "ui/lists/UIAbtractListComponent.h"

#include <utility>

#include "Code/Framework/texts/Localization.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// The pointer form of any_cast gives null instead of throwing, and the type must match exactly: an
// int 1 read as float comes out as 0.
template <class T>
T ValueOf(const std::any& param) {
  const T* value = std::any_cast<T>(&param);
  return value ? *value : T{};
}

}  // namespace

void UIAbtractListComponent::Describe(Fields& fields) {
  fields("scrollView", scrollView);
  fields("itemTemplate", itemTemplate);
  fields("title", title);
  fields("emptyHint", emptyHint);
  fields("emptyText", emptyText);
}

Datum UIAbtractListComponent::GetData(int32_t index) const {
  return index >= 0 && index < Count() ? (*dataList)[static_cast<size_t>(index)] : Datum();
}

// The first match wins: a datum that stands at 2 and at 5 is found at 2.
int32_t UIAbtractListComponent::GetDataIndex(const Datum& data) const {
  for (int32_t i = 0; i < Count(); i++)
    if ((*dataList)[static_cast<size_t>(i)] == data) return i;
  return -1;
}

// The selection

Datum UIAbtractListComponent::SelectedDatum() {
  if (Count() == 0) return {};
  // Asking can set the index: a required selection becomes 0 here, without marking a row or
  // telling anyone.
  if (selectedIndex == NONE_SELECT_ITEM && requireSelection) selectedIndex = 0;
  return GetData(selectedIndex);
}

void UIAbtractListComponent::ProposeSelection(int32_t index, bool report) {
  if (preventSelectionChange) return;
  // The last wish counts, also when it is to leave things as they are.
  bool isNew = index != selectedIndex;
  // With 2 selected, proposing 5 and then 2 before the update ends with no proposal and no report.
  proposedIndex = isNew ? index : NONE_COMMIT_ITEM;
  reportProposed = isNew && report;
}

void UIAbtractListComponent::ProposeForNewData() {
  // A proposal that is already waiting wins over the old selection. Otherwise, with 4 selected and
  // only 3 new data, the proposal is 0 if a selection is required, else -1.
  if (proposedIndex == NONE_COMMIT_ITEM) {
    bool stillThere = selectedIndex >= 0 && selectedIndex < Count();
    proposedIndex = stillThere ? selectedIndex : requireSelection ? 0 : NONE_SELECT_ITEM;
  }
  // The old index belongs to the old data, so CommitSelection neither unselects a row by it nor
  // reports it as the one before.
  selectedIndex = NONE_SELECT_ITEM;
}

// Call it only while a proposal waits, since NONE_COMMIT_ITEM would otherwise become the selected
// index. The proposal and its report flag are cleared before listeners are called, so what a
// listener proposes stays for the next commit.
void UIAbtractListComponent::CommitSelection() {
  int32_t before = selectedIndex;
  if (before != NONE_SELECT_ITEM) SelectRow(before, false);
  selectedIndex = std::exchange(proposedIndex, NONE_COMMIT_ITEM);
  if (selectedIndex != NONE_SELECT_ITEM) {
    // A proposal past the end falls on the last datum: 7 among 5 data becomes 4.
    if (Count() > 0) selectedIndex = std::min(selectedIndex, Count() - 1);
    SelectRow(selectedIndex, true);
  }
  if (!std::exchange(reportProposed, false)) return;
  if (before == NONE_SELECT_ITEM && selectedIndex == NONE_SELECT_ITEM) return;
  BeforeSelectionIsTold(selectedIndex);
  OnItemSelectChangeAction(before, GetData(before), selectedIndex, GetData(selectedIndex));
}

void UIAbtractListComponent::ShowFromStart(ItemDataList data) {
  if (keepsPlace) return SetDataList(std::move(data));
  // All of this is set before SetDataList, because a derived class may take the data in at once,
  // as UIBaseListComponent does with a null list.
  beginsAnew = true;
  if (!preventSelectionChange) {
    selectedIndex = NONE_SELECT_ITEM;
    proposedIndex = requireSelection ? 0 : NONE_COMMIT_ITEM;
    reportProposed = requireSelection;
  }
  SetDataList(std::move(data));
}

void UIAbtractListComponent::TellNewData() {
  if (emptyHint) {
    emptyHint->object.SetActive(Count() == 0);
    if (!emptyText.empty()) emptyHint->SetText(LocalizationManager::GetContent(emptyText));
  }
  // The flag is used up here, so later refreshes of the same data leave the view where it is.
  if (std::exchange(beginsAnew, false) && scrollView) {
    scrollView->InvalidateBounds();
    scrollView->ResetPosition();
  }
  OnValidateDataDoneAction();
}

// The rows

void UIAbtractListComponent::Begin(Object& parent, Object* area) {
  initDone = true;
  rowParent = &parent;
  // Goes through a copy of the children, since destroying one may change the parent's own list.
  for (Object* child : std::vector<Object*>(parent.Children())) {
    if (child == itemTemplate) continue;
    child->SetActive(false);
    Destroy(child);
  }
  // A proposal made before the list began is taken as the starting index if a selection is
  // required. It stays pending, so the first commit still marks its row.
  int32_t first = proposedIndex == NONE_COMMIT_ITEM ? 0 : proposedIndex;
  selectedIndex = requireSelection ? first : NONE_SELECT_ITEM;
  if (itemTemplate && itemTemplate->Parent()) itemTemplate->SetActive(false);
  touchArea = area;
  if (area) {
    TouchEvents::Of(*area).Press.Add({this, &UIAbtractListComponent::OnAreaPress});
    TouchEvents::Of(*area).Drag.Add({this, &UIAbtractListComponent::OnAreaDrag});
  }
  // The search starts at the parent, so a list can't find itself as the one around it.
  if (!parentComponent && object.Parent())
    parentComponent = object.Parent()->GetAbove<UIAbtractListComponent>();
}

void UIAbtractListComponent::StopListening() {
  TouchEvents* events = touchArea ? touchArea->Get<TouchEvents>() : nullptr;
  // Forgetting the area makes a second call do nothing.
  touchArea = nullptr;
  if (!events) return;
  events->Press.Remove({this, &UIAbtractListComponent::OnAreaPress});
  events->Drag.Remove({this, &UIAbtractListComponent::OnAreaDrag});
}

void UIAbtractListComponent::OnAreaPress(Object&, bool pressed) {
  if (!TouchAreaIsOn() || !scrollView) return;
  scrollView->Press(pressed);
  OnScrollViewPressAction(pressed);
}

void UIAbtractListComponent::OnAreaDrag(Object&, Vector2 way) {
  if (!TouchAreaIsOn() || !scrollView) return;
  scrollView->Drag();
  OnScrollViewDragAction(way);
}

// Returns a row or throws, so callers needn't test for null.
ItemDataPtr UIAbtractListComponent::CreateRow() {
  ItemDataPtr item = ItemFactory && itemTemplate ? ItemFactory->CreateItem(itemTemplate) : nullptr;
  if (item) return item;
  SetEnabled(false);  // once is enough
  throw std::logic_error("The list " + object.Path() + " has no factory or template for its rows");
}

// Host and index are set before the data, because a row may show itself within SetData, as RowOf
// does. A reused row may still be marked, so it starts unselected and CommitSelection marks the
// right one afterwards.
void UIAbtractListComponent::BindRow(IItemData& item, int32_t index) {
  item.SetItemHost(this);
  item.SetIndex(index);
  item.SetData(GetData(index));
  item.ResetItemSize();
  item.SetSelected(false);
}

void UIAbtractListComponent::HideRow(IItemData& item) {
  // Only noted here; KeepTouch acts on it once the update is through.
  if (heldRow && heldRow == item.Obj()) heldRowIsGone = true;
  if (item.Obj()) item.Obj()->SetActive(false);
}

void UIAbtractListComponent::DestroyRow(const ItemDataPtr& item) {
  HideRow(*item);
  item->SetItemHost(nullptr);
  if (ItemFactory) ItemFactory->DestroyItem(item);
}

void UIAbtractListComponent::OnItemEvent(IItemData& item, int32_t eventType, const std::any& param) {
  switch (eventType) {
    case ItemDataConst::ITEM_EVENT_PRESS: {
      bool pressed = ValueOf<bool>(param);
      heldRow = pressed ? item.Obj() : nullptr;
      ScrollView* view = MovedView();
      if (!view) break;
      view->Press(pressed);
      OnScrollViewPressAction(pressed);
      break;
    }
    case ItemDataConst::ITEM_EVENT_DRAG:
      if (ScrollView* view = MovedView()) {
        view->Drag();
        OnScrollViewDragAction(ValueOf<Vector2>(param));
      }
      break;
    case ItemDataConst::ITEM_EVENT_SCROLL:
      // Only the row's own list turns the wheel, since TurnWheel climbs to the lists around by
      // itself.
      if (item.ItemHost() == this) TurnWheel(ValueOf<float>(param));
      break;
    case ItemDataConst::ITEM_EVENT_CLICK:
      if (item.ItemHost() == this && item.Data()) OnRowClick(item);
      break;
  }
  OnItemEventAction(item, eventType, param);
  if (UIAbtractListComponent* around = ListAround()) around->OnItemEvent(item, eventType, param);
}

// A list without a view that reports to another returns null, because that other list moves its
// own view when the event reaches it. Only one that reports to nobody looks for a view above
// itself.
ScrollView* UIAbtractListComponent::MovedView() const {
  return scrollView || ListAround() ? scrollView.Get() : object.GetAbove<ScrollView>();
}

// For the nearest view that has more to show.
void UIAbtractListComponent::TurnWheel(float way) {
  for (UIAbtractListComponent* list = this; list; list = list->ListAround()) {
    ScrollView* view = list->MovedView();
    if (!view) continue;
    view->InvalidateBounds();
    if (view->ShouldMove()) return view->Scroll(way);
  }
}

void UIAbtractListComponent::KeepTouch() {
  if (!std::exchange(heldRowIsGone, false)) return;
  Ref<Object> row = std::exchange(heldRow, nullptr);
  const HeldTouch& touch = CurrentTouch();
  // The touch is handed on only if the current one began on this row and its finger is still down.
  bool isDown = row && touch.pick.object == row && FindHeldTouch(touch.finger);
  for (UIAbtractListComponent* list = this; list; list = list->ListAround()) {
    ScrollView* view = list->MovedView();
    if (!view) continue;
    // The first scroll view takes the touch; the others let go.
    if (std::exchange(isDown, false)) {
      TakeTouch(view->object);
    } else {
      view->Press(false);
    }
    list->OnScrollViewPressAction(false);
  }
}

}  // namespace HotFix_Project
