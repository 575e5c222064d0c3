/*
 * Keeps as many rows as the view needs and moves them between the shown ones and a stock of hidden
 * spares; a third list holds each row made, for the end of the list's life. Panel moves only set a
 * flag. Update then works in a fixed order: new data is validated, the view is filled, the scroll
 * view is fitted to the result, the selection is committed and the new data is told. Where the
 * rows stand is left to the overrides.
 */
#include "ui/lists/UIBaseReuseListComponent.h"

#include <utility>

#include "engine/kit/Layout.h"
#include "engine/kit/ScrollView.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// Single precision has steps of 1/128 up to here, too small to be seen.
constexpr float coarseFrom = 65536;

struct Box {
  Vector2 center, half;
  // Strict, so boxes that merely touch do not overlap: centres 10 apart with halves 4 and 6 give
  // 10 < 10, which is false.
  bool Overlaps(const Box& other) const {
    Vector2 way = glm::abs(center - other.center), room = half + other.half;
    return way.x < room.x && way.y < room.y;
  }
  bool Contains(const Box& other) const {
    Vector2 way = glm::abs(center - other.center), room = half - other.half;
    return way.x <= room.x && way.y <= room.y;
  }
};

Box ViewOf(const DrawPanel& panel) {
  Corners corners = panel.WorldCorners();
  return {Vector2(corners[0] + corners[2]) / 2.0f, Vector2(corners[2] - corners[0]) / 2.0f};
}
Box BoxOf(const Object& row) {
  Bounds bounds = AbsoluteWidgetBounds(row);
  return {Vector2(bounds.center), Vector2(bounds.extents)};
}

template <class Rows, class Test>
IItemData* FindRow(const Rows& rows, Test test) {
  auto found = std::ranges::find_if(rows, [&](const ItemDataPtr& item) { return test(*item); });
  return found == rows.end() ? nullptr : found->get();
}

}  // namespace

void UIBaseReuseListComponent::Describe(Fields& fields) {
  UIAbtractListComponent::Describe(fields);
  fields("draggableArea", draggableArea);
  fields("requireSelection", requireSelection);
  fields("preventSelectionChange", preventSelectionChange);
}

void UIBaseReuseListComponent::OnStart() {
  if (!initDone) Init();
}

void UIBaseReuseListComponent::Init() {
  panel = scrollView ? scrollView->Panel() : DrawPanel::Find(object);
  if (!panel) {
    // Switched off before the throw, because Update calls Init again as long as initDone is false.
    SetEnabled(false);
    throw std::logic_error("The list " + object.Path() + " must lie inside a panel");
  }
  panel->UpdateAnchors();
  Begin(object, draggableArea ? &draggableArea->object : nullptr);
  panel->ClipMoved.Add({this, &UIBaseReuseListComponent::OnClipMove});
  if (scrollView)
    scrollView->beforeRestrictWithinBounds.Add({this, &UIBaseReuseListComponent::BeforeRestrict});
  if (ItemFactory) spare.push_back(TakeSpare());
}

void UIBaseReuseListComponent::StopFilling() {
  StopListening();
  if (panel) panel->ClipMoved.Remove({this, &UIBaseReuseListComponent::OnClipMove});
  if (scrollView)
    scrollView->beforeRestrictWithinBounds.Remove({this, &UIBaseReuseListComponent::BeforeRestrict});
}

void UIBaseReuseListComponent::OnDestroy() {
  StopFilling();
  // Other holders of a row's pointer may keep it longer than the list lives, so it must not go on
  // naming the list as its host.
  for (const ItemDataPtr& item : created) item->SetItemHost(nullptr);
}

void UIBaseReuseListComponent::Dispose() {
  StopFilling();
  shown.clear();
  spare.clear();
  // The member is emptied before the first row is destroyed, so whatever that sets off finds no
  // half-destroyed rows in it.
  for (const ItemDataPtr& item : std::exchange(created, {})) DestroyRow(item);
  initDone = false;
  KeepTouch();
}

// A row may change the list while it is told something.
template <class Call>
void UIBaseReuseListComponent::ForShownRows(Call call) {
  // An index and a copied pointer instead of iterators: the deque may change during the call, and
  // the copy keeps the row alive until the call returns.
  for (size_t i = 0; i < shown.size(); i++) call(*ItemDataPtr(shown[i]));
}

void UIBaseReuseListComponent::Update() {
  if (!initDone) Init();
  // Read now, since ValidateData may show or free rows and FitView must know whether there were
  // some before.
  const bool hasNewData = dataInvalid, hadRows = !shown.empty();
  if (hasNewData) {
    shouldFillContent = true;
    ValidateData();
    dataInvalid = false;
  }
  // A layout around the list may have moved it below the panel.
  if (Matrix place = SpaceToSpace(object, &panel->object); std::exchange(placeOnPanel, place) != place)
    shouldFillContent = true;
  // Before the filling, so that new rows are placed from the smaller coordinates.
  if (shouldFillContent) StayNearOrigin();
  FillViewContent();
  if (hasNewData) FitView(!hadRows);
  if (proposedIndex != NONE_COMMIT_ITEM) CommitSelection();
  if (hasNewData) TellNewData();
  ForShownRows([](IItemData& item) { item.ItemUpdate(); });
  KeepTouch();
}

// A scroll view glides in its late update. What comes into view with that is there in the same frame, and so
// are the rows of a window that comes after the frame's updates.
void UIBaseReuseListComponent::LateUpdate() {
  if (dataInvalid) return Update();
  if (!initDone) return;
  FillViewContent();
  KeepTouch();
}

// Data

void UIBaseReuseListComponent::SetDataList(ItemDataList data) {
  dataList = std::move(data);
  InvalidateData();
}

void UIBaseReuseListComponent::RefreshShowItem() {
  // Until the next update the rows still belong to the previous data, and ValidateData sees to
  // them then.
  if (dataInvalid) return;
  ForShownRows([](IItemData& item) { item.ItemRefresh(); });
  shouldFillContent = true;
}

void UIBaseReuseListComponent::RefreshShowItem(const Datum& data) {
  if (dataInvalid) return;
  ForShownRows([&](IItemData& item) {
    if (item.Data() == data) item.ItemRefresh();
  });
}

void UIBaseReuseListComponent::ForceFillOnce() {
  shouldFillContent = true;
  FillViewContent();
}

void UIBaseReuseListComponent::SelectRow(int32_t index, bool selected) {
  if (index >= Count()) return;
  for (const ItemDataPtr& item : shown)
    if (item->Index() == index) item->SetSelected(selected);
}

bool UIBaseReuseListComponent::TouchAreaIsOn() const { return draggableArea && draggableArea->IsLive(); }

// Rows

IItemData* UIBaseReuseListComponent::GetShowItemData(int32_t index) const {
  return FindRow(shown, [&](const IItemData& item) { return item.Index() == index; });
}
IItemData* UIBaseReuseListComponent::GetShowItemDataByData(const Datum& data) const {
  return FindRow(shown, [&](const IItemData& item) { return item.Data() == data; });
}
IItemData* UIBaseReuseListComponent::GetShowItemDataBySceneObject(const Object* row) const {
  return FindRow(shown, [&](const IItemData& item) { return item.Obj() == row; });
}
IItemData* UIBaseReuseListComponent::GetItemData(int32_t index) const {
  return index >= 0 && static_cast<size_t>(index) < created.size() ? created[static_cast<size_t>(index)].get()
                                                                   : nullptr;
}

// Hands out the spare freed last, or makes a row. Either way it is hidden, at index -1 and not yet
// among the shown, so the caller has to add it there and switch it on.
ItemDataPtr UIBaseReuseListComponent::TakeSpare() {
  if (!spare.empty()) {
    ItemDataPtr item = std::move(spare.back());
    spare.pop_back();
    return item;
  }
  ItemDataPtr item = CreateRow();
  if (item->Obj()) {
    AttachChild(*rowParent, *item->Obj());
    item->Obj()->SetActive(false);
  }
  item->SetIndex(-1);
  created.push_back(item);
  return item;
}

IItemData& UIBaseReuseListComponent::AddShowItemData() { return *shown.emplace_back(TakeSpare()); }

// Reuses the head only when the row behind it is out of view too. If a visible row became the
// head, that end would at once need another row before it.
IItemData& UIBaseReuseListComponent::AddShowItemDataAfterTail() {
  bool farEndIsFree =
      shown.size() > 1 && !IsItemDataInView(shown[0].get()) && !IsItemDataInView(shown[1].get());
  if (!farEndIsFree) return AddShowItemData();
  // Indices 3, 4, 5, 6 become 4, 5, 6, 3: the old head stands last and still shows datum 3 until
  // the caller sets it.
  std::ranges::rotate(shown, shown.begin() + 1);
  return *shown.back();
}

IItemData& UIBaseReuseListComponent::AddShowItemDataBeforeHead() {
  size_t count = shown.size();
  bool farEndIsFree =
      count > 1 && !IsItemDataInView(shown[count - 1].get()) && !IsItemDataInView(shown[count - 2].get());
  if (!farEndIsFree) return *shown.emplace_front(TakeSpare());
  std::ranges::rotate(shown, shown.end() - 1);
  return *shown.front();
}

void UIBaseReuseListComponent::RecyleShowItemData(IItemData& item) {
  auto place = std::ranges::find(shown, &item, &ItemDataPtr::get);
  // A row that is already spare, or belongs elsewhere, is left alone; it would otherwise enter the
  // stock twice.
  if (place == shown.end()) return;
  ItemDataPtr free = std::move(*place);
  shown.erase(place);
  free->SetData(nullptr);
  free->SetIndex(-1);
  HideRow(*free);
  spare.push_back(std::move(free));
}

void UIBaseReuseListComponent::RecyleAllShowItemData() {
  while (!shown.empty()) RecyleShowItemData(*shown.front());
}

// Changes numbers only, neither data nor places. With three rows, (7, 1) gives 7, 8, 9 from the
// head, and (7, -1) gives the tail 7 and those before it 6 and 5.
void UIBaseReuseListComponent::ReSetItemIndex(int32_t newIndex, int32_t dir) {
  auto renumber = [&](auto&& rows) {
    for (const ItemDataPtr& item : rows) item->SetIndex(std::exchange(newIndex, newIndex + dir));
  };
  if (dir == 1) {
    renumber(shown);
  } else {
    renumber(shown | std::views::reverse);
  }
}

// View

bool UIBaseReuseListComponent::IsItemDataInView(const IItemData* item) const {
  return item && panel && item->Obj() && item->Obj()->IsActive() &&
         ViewOf(*panel).Overlaps(BoxOf(*item->Obj()));
}
bool UIBaseReuseListComponent::IsInShowRect(const Datum& data) const {
  return IsItemDataInView(GetShowItemDataByData(data));
}
bool UIBaseReuseListComponent::IsTotallyInView(const Datum& data) const {
  const IItemData* item = GetShowItemDataByData(data);
  // The first test also makes sure that the row, its object and the panel exist, which the second
  // relies on.
  return IsItemDataInView(item) && ViewOf(*panel).Contains(BoxOf(*item->Obj()));
}

// New data may begin elsewhere, or end before the place that the view has come to.
void UIBaseReuseListComponent::FitView(bool isFirst) {
  if (!scrollView) return;
  scrollView->InvalidateBounds();
  // While the view is dragged it is neither taken to its start nor pushed back inside its bounds.
  const bool isHeld = scrollView->IsDragging();
  if (isFirst && !isHeld) BeginView();
  scrollView->UpdateScrollBars();
  if (scrollView->restrictWithinPanel && !isHeld)
    scrollView->RestrictWithinBounds(isFirst || noShowItemDataInView, scrollView->CanMoveHorizontally(),
                                     scrollView->CanMoveVertically());
}

void UIBaseReuseListComponent::StayNearOrigin() {
  if (!scrollView) return;
  Object& view = scrollView->object;
  Vector2 place(view.LocalPosition());
  if (std::max(std::fabs(place.x), std::fabs(place.y)) < coarseFrom) return;
  // Whole units, so that the fraction stays and nothing shifts on the raster: at y 70000.4 the
  // children go up by 70000 and the view down by as much, which leaves it at 0.4.
  Vector3 way(glm::round(place), 0);
  for (Object* child : view.Children()) {
    // What is anchored follows by itself.
    const UIRect* rect = child->Get<UIRect>();
    Vector3 own = way;
    if (rect && rect->IsAnchoredHorizontally()) own.x = 0;
    if (rect && rect->IsAnchoredVertically()) own.y = 0;
    child->SetLocalPosition(child->LocalPosition() + own);
  }
  SpringPanel* spring = view.Get<SpringPanel>();
  // A glide under way aims at a place of the view, so its target shifts along; it would otherwise
  // run the whole distance back.
  if (spring) spring->target -= way;
  scrollView->InvalidateBounds();
  scrollView->MoveRelative(-way);
}

}  // namespace HotFix_Project
